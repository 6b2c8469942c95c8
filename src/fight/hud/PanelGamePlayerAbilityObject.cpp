#include "fight/hud/PanelGamePlayerAbilityObject.h"

#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/AbilityBase.h"

LAYOUT_CLASS(PanelGamePlayerAbilityObject);

namespace {

// By the category's number, from 1.
constexpr const char* Icons[] = {"Damage",
                                 "DamageT2Tn",
                                 "DamageCharge",
                                 "DamageSpecial",
                                 "DamageSignature",
                                 "EnergyGainUp",
                                 "EnergyGainDown",
                                 "EnergySteal",
                                 "HealthBleed",
                                 "HealthRegen",
                                 "HealthSteal",
                                 "ReduceDamage",
                                 "ReduceCriticalRate",
                                 "ReduceCriticalDamage",
                                 "ReduceCriticalAll",
                                 "ReduceBlock",
                                 "CriticalRate",
                                 "CriticalDamage",
                                 "CriticalAll",
                                 "RandomBuff",
                                 "RandomDebuff",
                                 "ChargeUnblock",
                                 "Stun",
                                 "NoStun",
                                 "NoReduceDamage",
                                 "NoEnergyBleed",
                                 "NoHealthBleed",
                                 "NoDebuff",
                                 "NoBuff",
                                 "PinEarly",
                                 "PinEasy",
                                 "Pin2LastChance",
                                 "PinNoLastChance",
                                 "NoReverseAll",
                                 "NoReverseCharge",
                                 "NoReverseSpecial",
                                 "NoReverseSignature",
                                 "AutoReverse",
                                 "HotTag",
                                 "NoDQ",
                                 "Submission",
                                 "NoSuper",
                                 "NoSignature",
                                 "NoSpecial",
                                 "ReduceCost",
                                 "IncreaseCost",
                                 "CriticalAll",
                                 "CriticalNextCharge",
                                 "CriticalNextSpecial",
                                 "CriticalNextSignature",
                                 "RandomDamage",
                                 "RandomEnergy",
                                 "RandomHealth",
                                 "RandomCharge",
                                 "RandomSpecial",
                                 "RandomSignature",
                                 "RandomNoReverse",
                                 "RandomCriticalNext"};

struct Tint {
    int frame[3], fill[3];
};

const Tint& TintOf(eAbilityCategoryType category) {
    static constexpr Tint damage{{255, 128, 0}, {255, 153, 0}}, energy{{0, 158, 255}, {88, 172, 255}},
        good{{0, 255, 0}, {64, 255, 128}}, critical{{136, 0, 255}, {175, 84, 255}},
        random{{255, 255, 0}, {255, 255, 94}}, bad{{255, 0, 0}, {255, 71, 71}};
    int n = Number(category);
    auto between = [n](int first, int last) { return n >= first && n <= last; };
    if (between(1, 5) || n == 51) return damage;
    if (n == 6) return energy;
    if (n == 10 || between(24, 28) || n == 32 || n == 38 || n == 40 || n == 41 || n == 45) return good;
    if (between(17, 19) || between(47, 50) || n == 58) return critical;
    if (n == 20 || n == 22 || n == 39 || between(52, 56)) return random;
    return bad;
}

Color Bytes(const int (&part)[3]) { return {float(part[0]) / 255, float(part[1]) / 255, float(part[2]) / 255, 1}; }

}  // namespace

std::string PanelGamePlayerAbilityObject::GetAbilitySprite(eAbilityCategoryType category) {
    int n = Number(category);
    return n >= 1 && n <= int(std::size(Icons)) ? std::string("Ability") + Icons[n - 1] : "";
}
Color PanelGamePlayerAbilityObject::GetAbilityFrameColor(eAbilityCategoryType category) {
    return Bytes(TintOf(category).frame);
}
Color PanelGamePlayerAbilityObject::GetAbilityFillColor(eAbilityCategoryType category) {
    return Bytes(TintOf(category).fill);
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
