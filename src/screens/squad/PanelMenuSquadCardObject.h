#pragma once
#include "screens/squad/PanelMenuSquadObject.h"

// The robot card with a health bar, and arrows that show whether the robot's class beats the opponent's.
class PanelMenuSquadCardObject : public PanelMenuSquadObject {
public:
    using PanelMenuSquadObject::RefreshSquad;
    void RefreshSquad(const Ptr<CharacterDetails>& details) override;
    void ShowClassAdvantageOnPreFight(int classBonus) override;
    void EnableSquadInactive(bool inactive) override;
    void UpdateHeal(float share) override;
    void ShowRepair(float from) { StartRoutine("DelayedFill", DelayedFill(from)); }
    void HideHealth();          // for opponents that always begin undamaged
    void ShowName(bool shown);  // on a small card the rating takes the place of the name

private:
    WIDGET(UISprite, spriteAdvantageUp);
    WIDGET(UISprite, spriteAdvantageDown);
    WIDGET(SceneObject, objInfoSelect);
    WIDGET(UISprite, spriteHealth);
    WIDGET(UIProgressBar, barHealth);
    WIDGET(UIProgressBar, barHeal);
    WIDGET(UILabel, labelHealth);
    WIDGET(UILabel, labelPower, Optional);

    Routine DelayedFill(float from);

    float _heal = 0;
};
