#include "fight/hud/PanelGamePlayerObject.h"

#include "characters/CharacterDetails.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"

LAYOUT_CLASS(PanelGamePlayerObject);

void PanelGamePlayerObject::InitMatchType(eMatchType type) {
    matchType = type;
    isDangerValid = type != eMatchType::MELEE && type != eMatchType::LADDER && type != eMatchType::SPECIAL_8 &&
                    type != eMatchType::SPECIAL_9;
    if (!isDangerValid) SetActive(labelDanger, false);
}

void PanelGamePlayerObject::SetBoth(float health) {
    StopRoutine("DelayedDamagePlayer");
    StopRoutine("DelayedDamageShine");
    SetActive(transThumbGlow, false);
    healthCurrent = healthTarget = health;
    barHealth->SetValue(health);
    barHealthDamage->SetValue(health);
}

void PanelGamePlayerObject::InitPlayer(const Ptr<CharacterDetails>& charDetails, float health, int currentHealth) {
    if (flagIcon) flagIcon->SetSprite(ToLower(charDetails->m_nameLast));
    labelName->SetText(ToUpper(charDetails->NameDisplay()));
    SetBoth(health);
    healthValue->SetNumber(currentHealth);
    UpdateLabelDanger(health);
}

void PanelGamePlayerObject::DamagePlayer(float health, float currentHealth) {
    StopAllRoutines();
    barHealth->SetValue(health);
    if (Object().IsActiveInScene()) {
        StartRoutine("DelayedDamagePlayer", DelayedDamagePlayer(health));
        StartRoutine("DelayedDamageShine", DelayedDamageShine());
    } else {
        healthCurrent = health;
        barHealthDamage->SetValue(health);
    }
    healthValue->SetNumber(currentHealth > 0 && currentHealth < 1 ? 1 : int(currentHealth));  // alive is not 0
    UpdateLabelDanger(health);
}

Routine PanelGamePlayerObject::DelayedDamagePlayer(float health) {
    float rate = (health - healthCurrent) * 2;
    co_await Seconds(0.5);
    for (float left = 0.5f; left > 0; left -= Time::Delta()) {
        healthCurrent += rate * Time::Delta();
        barHealthDamage->SetValue(healthCurrent);
        co_await NextFrame();
    }
    healthCurrent = health;
    barHealthDamage->SetValue(health);
}

Routine PanelGamePlayerObject::DelayedDamageShine() {
    if (transThumbGlow) {  // where the bar ends now
        SceneObject& space = *transThumbGlow->Parent();
        UIRect bar = barHealth->RectIn(space), left = barHealth->Foreground()->RectIn(space);
        bool endsRight = left.left - bar.left < bar.right - left.right;
        transThumbGlow->transform.SetLocalPosition({endsRight ? left.right : left.left, left.Center().y, 0});
    }
    SetActive(transThumbGlow, barHealth->Value() > 0);
    co_await Seconds(0.75);
    SetActive(transThumbGlow, false);
}

void PanelGamePlayerObject::ReInitHealthBarValueOnTag(float health) { SetBoth(health); }

void PanelGamePlayerObject::setPinAdjustMultiplier(float value) {
    pinAdjustMultiplier = value;
    UpdateLabelDanger(value);
}

void PanelGamePlayerObject::UpdateLabelDanger(float) { SetActive(labelDanger, false); }
