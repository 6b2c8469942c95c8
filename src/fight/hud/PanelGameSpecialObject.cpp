#include "fight/hud/PanelGameSpecialObject.h"

#include <cmath>

#include "engine/scene/Time.h"
#include "fight/moves/Card.h"
#include "progression/MatchTypes.h"

LAYOUT_CLASS(PanelGameSpecialObject);
LAYOUT_CLASS(PanelGameSpecialEnergyObject);

namespace {

constexpr const char* SPRITE_ICON_STOLEN = "SpecialSteal";
constexpr const char* SPRITE_MOD_WEAPON = "SpecialModWeapon";

std::string IconOf(eCardIcon icon) {
    static constexpr const char* names[] = {"",
                                            "SpecialAerial",
                                            "SpecialHold",
                                            "SpecialStrike",
                                            "SpecialThrow",
                                            SPRITE_MOD_WEAPON,
                                            "SpecialSmash",
                                            "SpecialKick",
                                            "SpecialChoke"};
    return std::size_t(icon) < std::size(names) ? names[std::size_t(icon)] : "";
}

}  // namespace

void PanelGameSpecialObject::InitSpecial(int i, eButton m, bool player, eMatchType matchType) {
    float scale = i == 0 ? 0.7f : i == 1 ? 0.6f : 0.5f;
    objScale->transform.SetLocalScale({player ? scale : -scale, scale, 1});
    _map = m, _player = player;
    bool melee = matchType == eMatchType::MELEE || matchType == eMatchType::SPECIAL_8;
    colorButton = melee ? colorButtonMelee : colorButtonDefault;
    colorIcon = melee ? colorIconMelee : colorIconDefault;
    if (player) Paint(colorButton, colorIcon);
    HideButton();
    DisableSpecial();
}

void PanelGameSpecialObject::Paint(const Color& button, const Color& icon) {
    for (auto* sprite : {&spriteGlow, &spriteModifierButton, &spriteButton}) (*sprite)->SetColor(button);
    for (auto* sprite : {&spriteModifierIcon, &spriteIcon}) (*sprite)->SetColor(icon);
}

void PanelGameSpecialObject::EnableSpecial(const Card& card) {
    _cost = card.m_cost;
    if (card.GetIsStolenSignature() != _stolen) {
        _stolen = !_stolen;
        Paint(_stolen ? colorButtonStolen : colorButton, _stolen ? colorIconStolen : colorIcon);
    }
    labelName->SetText(_player ? card.GetLocalizedCardName() : "");
    std::string icon = _stolen ? SPRITE_ICON_STOLEN : IconOf(card.m_icon);
    spriteIcon->SetSprite(icon), spriteReversal->SetSprite(icon);
    objModifier->SetActive(card.m_isModifierActive && !card.m_alwaysModifierOn);
    spriteModifierIcon->SetSprite(SPRITE_MOD_WEAPON);
    Object().SetActive(true);
}

void PanelGameSpecialObject::UpdateSpecial(float energy) {
    if (!stateReversal && (energy >= _cost) != stateReady) objSpecial->SetActive(stateReady = !stateReady);
}

void PanelGameSpecialObject::ReversalSpecial(float time) {
    stateReversal = time > 0;
    timerReversal = time;
    objSpecial->SetActive(!stateReversal && stateReady);
    objReversal->SetActive(stateReversal);
    spriteReversalFill->SetFill(1);
    RefreshSpecial();
}

void PanelGameSpecialObject::RefreshSpecial() {
    if (stateReversal && Object().IsActiveInScene()) RestartRoutine("DelayedReversal", DelayedReversal());
}

Routine PanelGameSpecialObject::DelayedReversal() {
    for (float from = spriteReversalFill->Fill(), left = timerReversal; left > 0; left -= Time::Delta()) {
        spriteReversalFill->SetFill(from * left / timerReversal);
        co_await NextFrame();
    }
    spriteReversalFill->SetFill(0);
}

void PanelGameSpecialObject::OnButton_Select() {
    auto& asked =
        stateReversal ? PanelGameSpecialEvents::OnAttemptReversalEvent : PanelGameSpecialEvents::OnAttemptSpecialEvent;
    asked(_map, &Object());
}
