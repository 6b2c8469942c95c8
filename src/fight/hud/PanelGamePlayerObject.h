#pragma once
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"
#include "progression/MatchKinds.h"

class CharacterDetails;

// The health of one side's active robot: the bar falls at once, a second one follows half a second later.
class PanelGamePlayerObject : public engine::UIView {
public:
    void InitMatchType(eMatchType type);
    void InitPlayer(const Ptr<CharacterDetails>& charDetails, float health, int currentHealth);
    void DamagePlayer(float health, float currentHealth);  // its share of the full health, and the points
    void ReInitHealthBarValueOnTag(float health);
    void setPinAdjustMultiplier(float value);
    void UpdateLabelDanger(float health);

private:
    WIDGET(UILabel, labelName);
    WIDGET(UIProgressBar, barHealth);
    WIDGET(UIProgressBar, barHealthDamage);
    WIDGET(UILabel, labelDanger, Optional);
    WIDGET(UILabel, healthValue);
    WIDGET(SceneObject, transThumbGlow, Optional);
    WIDGET(UISprite, flagIcon, Optional);

    Routine DelayedDamagePlayer(float health);
    Routine DelayedDamageShine();
    void SetBoth(float health);

    float healthCurrent = 0;  // as the following bar shows it
    float healthTarget = 0;
    eMatchType matchType = eMatchType::NONE;
    bool isDangerValid = true;
    float pinAdjustMultiplier = 1;
};
