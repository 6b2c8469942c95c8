#pragma once
#include <vector>

#include "engine/widgets/Widgets.h"

class CharacterDetails;
enum class eGameMode : int;

// The name plate of the robot that stands beside a page: class, name, stars and rating.
class RobotPlate : public engine::UIView {
public:
    // Shows the robot on the stage beside the page, with its name plate. A defeated robot hangs its head. If `robot` is
    // null, both are hidden.
    void ShowBeside(const CharacterDetails* robot, eGameMode place, bool isBeaten = false);
    void ShowBest(eGameMode place);  // the player's best robot that isn't defeated; if all are defeated, the best one
    void Show(const CharacterDetails& robot);  // fills only the plate, for a robot that is already on the stage
    static float Room();                       // width that a page leaves free on its left for the robot
    // The first robot that isn't defeated in the game mode `place`. If all are defeated, the first one; if there are no
    // robots, null.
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
