#include "screens/squad/PanelMenuSquadCardObject.h"

#include <cmath>

#include "config/Localization.h"
#include "engine/scene/Time.h"
#include "robots/CharacterDetails.h"
#include "screens/squad/RobotHead.h"

LAYOUT_CLASS(PanelMenuSquadCardObject);

void PanelMenuSquadCardObject::RefreshSquad(const Ptr<CharacterDetails>& details) {
    if (!details) return PanelMenuSquadObject::RefreshSquad(details);
    const bool select = State() == eSquadState::SELECT;
    if (State() != eSquadState::PROGRESS && State() != eSquadState::HIDDEN) objInfoSelect->SetActive(select);
    barHealth->SetValue(details->HealthFactor());
    barHeal->SetValue(_heal);
    labelHealth->SetText(details->CurrentHealth() > 0 ? "" : Localize("k_INGAME_KO"));
    if (const RobotStats* stats = Stats(); State() == eSquadState::INFO_TAG && stats) {
        labelHealth->SetText(RobotHead::Health(*details, *stats));
        if (labelPower) labelPower->SetText(RobotHead::Power(*stats, *stats));
    }
    PanelMenuSquadObject::RefreshSquad(details);
}

void PanelMenuSquadCardObject::ShowClassAdvantageOnPreFight(int classBonus) {
    spriteAdvantageUp->SetEnabled(classBonus > 0);
    spriteAdvantageDown->SetEnabled(classBonus < 0);
}

void PanelMenuSquadCardObject::EnableSquadInactive(bool inactive) {
    PanelMenuSquadObject::EnableSquadInactive(inactive);
    Color tint = inactive ? Color{0.5f, 0.5f, 0.5f, 1} : Color::White;
    spriteHealth->SetColor(tint);
    for (auto& part : {barHealth->Foreground(), barHealth->Background()})
        if (part) part->SetColor(tint);
}

Routine PanelMenuSquadCardObject::DelayedFill(float from) {
    constexpr float time = 1.2f;
    for (float passed = 0; passed < time; passed += engine::Time::Delta()) {
        barHealth->SetValue(std::lerp(from, 1.0f, passed / time));
        co_await NextFrame();
    }
    barHealth->SetValue(1);
}

void PanelMenuSquadCardObject::ShowName(bool shown) {
    SetActive(labelName, shown);
    labelRating->transform().SetLocalScale(glm::vec3(shown ? 1 : 1.4f));
    labelRating->SetPlace(shown ? glm::vec2(48, -14) : glm::vec2(36, 10));
}

void PanelMenuSquadCardObject::HideHealth() {
    for (SceneObject* part :
         {&spriteHealth->Object(), &barHealth->Object(), &barHeal->Object(), &labelHealth->Object()})
        part->SetActive(false);
}

void PanelMenuSquadCardObject::UpdateHeal(float share) {
    _heal = share;
    barHeal->SetValue(share, false);
    labelHealth->SetColor(share > 0 ? Color{0, 1, 1, 1} : Color::White);
    labelHealth->SetText(share > 0 || barHealth->Value() > 0 ? "" : Localize("k_INGAME_KO"));
}
