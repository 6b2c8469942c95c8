#pragma once
#include <vector>

#include "engine/widgets/Widgets.h"

class CharacterDetails;
enum class eGameMode : int;

// Who stands beside a page's cards: his class, name, stars and rating.
class RobotPlate : public engine::UIView {
public:
    // He comes on the stage too, in the place of that mode; who has just been beaten hangs his head. Null: nobody.
    void ShowBeside(const CharacterDetails* robot, eGameMode place, bool isBeaten = false);
    void ShowBest(eGameMode place);            // of the player's that can stand
    void Show(const CharacterDetails& robot);  // who stands there already
    static float Room();                       // what a page leaves free on its left for whoever stands there
    // Who isn't beaten there; if all are, the first.
    static const CharacterDetails* FirstStanding(const std::vector<Ptr<CharacterDetails>>& robots, eGameMode place);

    void Created() override;

private:
    WIDGET(UISprite, spriteClass);
    WIDGET(UILabel, labelName);
    WIDGET(UIGrid, gridStars);
    WIDGETS(UISprite, spriteStars);
    WIDGET(UISprite, spriteHero);
    WIDGET(UILabel, labelRating, Optional);

    void Measure();
};
