#include "fight/fighter/AbilityKinds.h"

#include "robots/CharacterFactors.h"

namespace ability_kinds {

using Kind = AbilityKind;
using C = eAbilityCategoryType;
using Team = CharacterSynergyFactors;
using Boost = Kind::Boost;
constexpr int Buff = Kind::Buff, Debuff = Kind::Debuff, OnOther = Kind::OnOther, Held = Kind::Held, Rate = Kind::Rate,
              Leaves = Kind::Leaves;

constexpr Color Bytes(int r, int g, int b) { return {float(r) / 255, float(g) / 255, float(b) / 255, 1}; }
constexpr Kind::Look red{Bytes(255, 0, 0), Bytes(255, 71, 71)}, orange{Bytes(255, 128, 0), Bytes(255, 153, 0)},
    yellow{Bytes(255, 255, 0), Bytes(255, 255, 94)}, green{Bytes(0, 255, 0), Bytes(64, 255, 128)},
    blue{Bytes(0, 158, 255), Bytes(88, 172, 255)}, violet{Bytes(136, 0, 255), Bytes(175, 84, 255)};

constexpr Boost damage = &Team::m_DamageAbilityBoostSynergy;
constexpr Boost strike = &Team::m_StrikeAbilityBoostSynergy;
constexpr Boost charge = &Team::m_ChargeAbilityBoostSynergy;
constexpr Boost special = &Team::m_SpecialMoveAbilityBoostSynergy;
constexpr Boost signature = &Team::m_SignatureMoveAbilityBoostSynergy;
constexpr Boost energy = &Team::m_EnergyAbilityBoostSynergy;
constexpr Boost bleed = &Team::m_BleedAbilityBoostSynergy;
constexpr Boost health = &Team::m_HealthAbilityBoostSynergy;
constexpr Boost weakening = &Team::m_ReduceOppStatAbilityBoostSynergy;
constexpr Boost critical = &Team::m_CriticalAbilityBoostSynergy;
constexpr Boost luck = &Team::m_RandomAbilityBoostSynergy;
constexpr Boost noReverse = &Team::m_NoReverseBoostSynergy;
constexpr Boost nextCritical = &Team::m_CriticalNextBoostSynergy;

// clang-format off
constexpr Kind all[] = {
    {C::NONE, "", red, 0},
    {C::DAMAGE, "Damage", orange, Buff | Held, damage, damage},
    {C::DAMAGE_T2T, "DamageT2Tn", orange, Buff | Held, strike, strike, damage},
    {C::DAMAGE_CHARGE, "DamageCharge", orange, Buff | Held, charge, charge, damage},
    {C::DAMAGE_SPECIAL, "DamageSpecial", orange, Buff | Held, special, special, damage},
    {C::DAMAGE_SIGNATURE, "DamageSignature", orange, Buff | Held, signature, signature, damage},
    {C::ENERGY_GAIN, "EnergyGainUp", blue, Buff | Rate, energy},
    {C::ENERGY_BLEED, "EnergyGainDown", red, Debuff | OnOther | Rate, energy, bleed},
    {C::ENERGY_STEAL, "EnergySteal", red, Debuff | OnOther | Rate, energy},
    {C::HEALTH_BLEED, "HealthBleed", red, Debuff | OnOther | Rate, bleed, bleed},
    {C::HEALTH_REGEN, "HealthRegen", green, Buff | Rate, health},
    {C::HEALTH_STEAL, "HealthSteal", red, Debuff | OnOther | Rate, health},
    {C::REDUCE_DAMAGE, "ReduceDamage", red, Debuff | OnOther | Held, weakening, weakening},
    {C::REDUCE_CRITICAL_RATE, "ReduceCriticalRate", red, Debuff | OnOther | Held, weakening, weakening},
    {C::REDUCE_CRITICAL_DAMAGE, "ReduceCriticalDamage", red, Debuff | OnOther | Held, weakening, weakening},
    {C::REDUCE_CRITICAL_ALL, "ReduceCriticalAll", red, Debuff | OnOther | Held | Leaves, weakening, weakening, critical},
    {C::REDUCE_BLOCK, "ReduceBlock", red, Debuff | OnOther | Leaves, weakening, weakening, strike},
    {C::CRITICAL_RATE, "CriticalRate", violet, Buff | Held, critical, critical},
    {C::CRITICAL_DAMAGE, "CriticalDamage", violet, Buff | Held, critical, critical},
    {C::CRITICAL_ALL, "CriticalAll", violet, Buff | Held, critical},
    {C::RANDOM_BUFF, "RandomBuff", yellow, Buff, luck, luck},
    {C::RANDOM_DEBUFF, "RandomDebuff", red, Debuff, luck, luck},
    {C::CHARGE_UNBLOCKABLE, "ChargeUnblock", yellow, Buff, nullptr, charge},
    {C::STUN, "Stun", red, Debuff | OnOther},
    {C::NO_STUN, "NoStun", green, 0},
    {C::NO_REDUCE_DAMAGE, "NoReduceDamage", green, Held},
    {C::NO_ENERGY_BLEED, "NoEnergyBleed", green, 0},
    {C::NO_HEALTH_BLEED, "NoHealthBleed", green, 0},
    {C::NO_DEBUFFS, "NoDebuff", green, 0},
    {C::NO_oBUFFS, "NoBuff", red, OnOther},
    {C::PIN_EARLY, "PinEarly", red, Debuff | OnOther | Held},
    {C::PIN_EASY, "PinEasy", red, 0},
    {C::PIN_2_LAST_CHANCE, "Pin2LastChance", green, 0},
    {C::PIN_NO_LAST_CHANCE, "PinNoLastChance", red, Debuff | OnOther | Held},
    {C::NO_REVERSE_ALL, "NoReverseAll", red, Debuff | OnOther | Held, noReverse, noReverse},
    {C::NO_REVERSE_CHARGE, "NoReverseCharge", red, Debuff | OnOther | Held, noReverse, noReverse, charge},
    {C::NO_REVERSE_SPECIAL, "NoReverseSpecial", red, Debuff | OnOther | Held, noReverse, noReverse, special},
    {C::NO_REVERSE_SIGNATURE, "NoReverseSignature", red, Debuff | OnOther | Held, noReverse, noReverse, signature},
    {C::AUTO_REVERSE_ALL, "AutoReverse", green, Buff},
    {C::HOT_TAG, "HotTag", yellow, 0},
    {C::DECK_NODQ, "NoDQ", green, 0},
    {C::DECK_SUBMISSION, "Submission", green, 0},
    {C::DECK_NO_SUPER, "NoSuper", red, OnOther},
    {C::DECK_NO_SIGNATURE, "NoSignature", red, OnOther},
    {C::DECK_NO_SPECIAL, "NoSpecial", red, OnOther},
    {C::DECK_REDUCE_COST, "ReduceCost", green, 0},
    {C::DECK_INCREASE_COST, "IncreaseCost", red, OnOther},
    {C::CRITICAL_NEXT_ALL, "CriticalAll", violet, Held, nextCritical, nextCritical},
    {C::CRITICAL_NEXT_CHARGE, "CriticalNextCharge", violet, Held, nextCritical, nextCritical, charge},
    {C::CRITICAL_NEXT_SPECIAL, "CriticalNextSpecial", violet, Held, nextCritical, nextCritical, special},
    {C::CRITICAL_NEXT_SIGNATURE, "CriticalNextSignature", violet, Held, nextCritical, nextCritical, signature},
    {C::RANDOM_DAMAGE, "RandomDamage", orange, Buff, luck, luck, damage},
    {C::RANDOM_ENERGY, "RandomEnergy", yellow, 0, luck, luck},
    {C::RANDOM_HEALTH, "RandomHealth", yellow, 0, luck, luck},
    {C::RANDOM_CHARGE, "RandomCharge", yellow, Buff, luck, luck, charge},
    {C::RANDOM_SPECIAL, "RandomSpecial", yellow, Buff, luck, luck, special},
    {C::RANDOM_SIGNATURE, "RandomSignature", yellow, Buff, luck, luck, signature},
    {C::RANDOM_NO_REVERSE, "RandomNoReverse", red, Debuff, luck, luck, noReverse},
    {C::RANDOM_CRITICAL_NEXT, "RandomCriticalNext", violet, Buff, luck, luck, nextCritical},
};
// clang-format on

constexpr bool InOrder() {
    for (int i = 0; i < int(std::size(all)); ++i)
        if (int(all[i].category) != i) return false;
    return std::size(all) == std::size_t(C::MAX);
}
static_assert(InOrder(), "each kind of ability has one row, in the order of eAbilityCategoryType");

}  // namespace ability_kinds

const AbilityKind& AbilityKind::Of(eAbilityCategoryType category) {
    auto at = std::size_t(category);
    return ability_kinds::all[at < std::size(ability_kinds::all) ? at : 0];
}

AbilityKind::Boost AbilityKind::BoostOf(eAbilityTriggerType trigger) {
    using T = eAbilityTriggerType;
    using Factors = CharacterSynergyFactors;
    switch (trigger) {
        case T::COMBO_NUMBER:
        case T::TAP_SWIPE_SUCCESS:
            return &Factors::m_StrikeAbilityBoostSynergy;
        case T::INIT_CHARGE:
        case T::CHARGE_SUCESS:
            return &Factors::m_ChargeAbilityBoostSynergy;
        case T::INIT_SHARED_SP:
        case T::SHARED_SP_SUCCESS:
            return &Factors::m_SpecialMoveAbilityBoostSynergy;
        case T::INIT_SIGNATURE:
        case T::SIGNATURE_SUCCESS:
        case T::SPECIFIC_MOVE:
            return &Factors::m_SignatureMoveAbilityBoostSynergy;
        case T::HEAVY_ATTACK_MISS:
        case T::HEAVY_ATTACK_SUCCESS:
            return &Factors::m_HeavyAttackBasedAbilityBoostSynergy;
        case T::LIGHT_ATTACK_MISS:
        case T::LIGHT_ATTACK_SUCCESS:
            return &Factors::m_LightAttackBasedAbilityBoostSynergy;
        case T::CROSS_MISS:
        case T::CROSS_SUCCESS:
            return &Factors::m_CrossAttackBasedAbilityBoostSynergy;
        case T::JAB_MISS:
        case T::JAB_SUCCESS:
            return &Factors::m_JabAttackBasedAbilityBoostSynergy;
        default:
            return nullptr;
    }
}
