#include "fight/hud/PanelGamePlayerAbilityObject.h"

#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityKinds.h"

LAYOUT_CLASS(PanelGamePlayerAbilityObject);

std::string PanelGamePlayerAbilityObject::GetAbilitySprite(eAbilityCategoryType category) {
    std::string icon = AbilityKind::Of(category).icon;
    return icon.empty() ? "" : "Ability" + icon;
}
Color PanelGamePlayerAbilityObject::GetAbilityFrameColor(eAbilityCategoryType category) {
    return AbilityKind::Of(category).look.frame;
}
Color PanelGamePlayerAbilityObject::GetAbilityFillColor(eAbilityCategoryType category) {
    return AbilityKind::Of(category).look.fill;
}

eCharacterAbility PanelGamePlayerAbilityObject::Ability() const {
    auto ability = _ability.lock();
    return ability ? ability->m_eAbility : eCharacterAbility::NONE;
}
float PanelGamePlayerAbilityObject::Timer() const {
    auto ability = _ability.lock();
    return ability ? ability->Timer() : 0;
}

void PanelGamePlayerAbilityObject::EnableAbility(AbilityBase* ability, int num, bool positive, bool enhanced,
                                                 bool vfx) {
    _ability = ability->weak_from_this(), _num = num, _active = true, _enhanced = enhanced;
    Color fill = GetAbilityFillColor(ability->m_eAbilityType);
    spriteCenter->SetColor(GetAbilityFrameColor(ability->m_eAbilityType));
    spriteIcon->SetSprite(GetAbilitySprite(ability->m_eAbilityType));
    spriteIcon->SizeToSprite();
    vfxEnhance->SetColor(fill);
    spriteHoldGlow->SetColor(fill), spriteHoldFill->SetColor(fill), spriteFill->SetColor(fill);
    widgetHolding->SetAlpha(0);
    SetCount(ability->PowerCount());
    Object().SetActive(true);
    if (vfx) (positive ? vfxActivePositive : vfxActiveNegative)->PlayParticle();
    if (vfx && enhanced) vfxEnhance->PlayParticle();
    RestartRoutine("DelayedUpdateAbility", DelayedUpdateAbility());
}

bool PanelGamePlayerAbilityObject::ShowTime() {
    auto ability = _ability.lock();
    if (!ability || !ability->IsActive()) return false;
    widgetHolding->SetAlpha(ability->IsHolding() ? 1.0f : 0.0f);
    spriteFill->SetFill(ability->TimerFactor());
    return true;
}

Routine PanelGamePlayerAbilityObject::DelayedUpdateAbility() {
    while (ShowTime()) co_await NextFrame();
    DisableAbility();
}

void PanelGamePlayerAbilityObject::DisableAbility() {
    _ability.reset();
    _active = false;
    if (_enhanced) vfxEnhance->StopParticle(true);
    Object().SetActive(false);
    PanelGamePlayerEvents::OnAbilityRefreshEvent(_num);
}

void PanelGamePlayerAbilityObject::SetCount(int c) {
    objCount->SetActive(c > 1);
    labelCount->SetText("x" + std::to_string(c));
}

void PanelGamePlayerAbilityObject::ToggleVFX(bool toggle) {
    if (!_enhanced) return;
    if (toggle) vfxEnhance->PlayParticle();
    else vfxEnhance->StopParticle(false);
}
