#pragma once
#include "engine/base/Ptr.h"
#include "ui/PopUpBase.h"

class CharacterDetails;
struct RobotStats;
enum class eGameMode : int;

// A small card about one robot: portrait, rating, health and power.
class PanelPopupTeamInfo : public PopUpBase {
public:
    // `inTeam`: the stats that the robot has in its team; `now`: its stats in a fight against a certain opponent.
    void ShowPopup(const Ptr<CharacterDetails>& details, const RobotStats& inTeam, const RobotStats& now);
    void ShowPopup(eGameMode mode, const Ptr<CharacterDetails>& details, bool teamSelect);

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UISprite, spriteFrame);
    WIDGET(UISprite, spriteFrameOverlay, Optional);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UIGrid, gridStars);
    WIDGETS(UISprite, spriteStars);
    WIDGET(UISprite, spriteHero);
    WIDGET(UISprite, spriteClass);
    WIDGET(UILabel, labelRating);
    WIDGET(UILabel, labelHealthOf, Optional);
    WIDGET(UIProgressBar, barHealth, Optional);
    WIDGET(UILabel, labelHealth);
    WIDGET(UILabel, labelPower);
    WIDGET(UIGrid, gridButtons);
    WIDGET(SceneObject, buttonHeal, Optional);
    WIDGET(SceneObject, buttonSwap, Optional);

    void LoadCharacter(const CharacterDetails& details, const RobotStats& inTeam, const RobotStats& now);
};
