#include "progression/EnhancementData.h"

#include <algorithm>
#include <vector>

#include "fight/fighter/AbilityBase.h"

using C = eAbilityCategoryType;
using T = eEnhancementType;

namespace {

enum Number { Duration = 1, Chance = 2, Strength = 4, All = 7 };

struct Row {
    T type;
    int numbers;  // what it scales
    std::vector<C> categories;
};
const std::vector<Row> rows{
    {T::ENHANCE_ABIL_HEALTH_REGEN, Chance | Strength, {C::HEALTH_REGEN}},
    {T::ENHANCE_ABIL_HEALTH_BLEED, Chance | Strength, {C::HEALTH_BLEED}},
    {T::ENHANCE_ABIL_ENERGY_GAIN, Chance | Strength, {C::ENERGY_GAIN}},
    {T::ENHANCE_ABIL_ENERGY_BLEED, Chance | Strength, {C::ENERGY_BLEED}},
    {T::ENHANCE_ABIL_CRITICAL_RATE, All, {C::CRITICAL_RATE}},
    {T::ENHANCE_ABIL_CRITICAL_DAMAGE, All, {C::CRITICAL_DAMAGE}},
    {T::ENHANCE_ABIL_DAMAGE_ALL,
     All,
     {C::DAMAGE, C::DAMAGE_T2T, C::DAMAGE_CHARGE, C::DAMAGE_SPECIAL, C::DAMAGE_SIGNATURE}},
    {T::ENHANCE_ABIL_DAMAGE_T2T, All, {C::DAMAGE_T2T}},
    {T::ENHANCE_ABIL_DAMAGE_CHARGE, All, {C::DAMAGE_CHARGE}},
    {T::ENHANCE_ABIL_DAMAGE_SPECIAL, All, {C::DAMAGE_SPECIAL}},
    {T::ENHANCE_ABIL_DAMAGE_SIGNATURE, All, {C::DAMAGE_SIGNATURE}},
    {T::ENHANCE_ABIL_HEALTH_ALL, Chance | Strength, {C::HEALTH_BLEED, C::HEALTH_REGEN, C::HEALTH_STEAL}},
    {T::ENHANCE_ABIL_ENERGY_ALL, Chance | Strength, {C::ENERGY_GAIN, C::ENERGY_BLEED, C::ENERGY_STEAL}},
    {T::ENHANCE_ABIL_CRITICAL_ALL, All, {C::CRITICAL_RATE, C::CRITICAL_DAMAGE, C::CRITICAL_ALL}},
    {T::ENHANCE_ABIL_T2T_ALL, All, {C::DAMAGE_T2T}},
    {T::ENHANCE_ABIL_T2T_ALL, Duration | Chance, {C::REDUCE_BLOCK}},
    {T::ENHANCE_ABIL_CHARGE_ALL, All, {C::DAMAGE_CHARGE}},
    {T::ENHANCE_ABIL_CHARGE_ALL, Duration | Chance, {C::CHARGE_UNBLOCKABLE, C::NO_REVERSE_CHARGE}},
    {T::ENHANCE_ABIL_SPECIAL_ALL, All, {C::DAMAGE_SPECIAL}},
    {T::ENHANCE_ABIL_SPECIAL_ALL, Duration | Chance, {C::NO_REVERSE_SPECIAL}},
    {T::ENHANCE_ABIL_SIGNATURE_ALL, All, {C::DAMAGE_SIGNATURE}},
    {T::ENHANCE_ABIL_SIGNATURE_ALL, Duration | Chance, {C::NO_REVERSE_SIGNATURE}},
};

bool Scales(T type, Number number, C category) {
    switch (type) {
        case T::ENHANCE_ABIL_PARAM:
            return number == Strength;
        case T::ENHANCE_ABIL_DURATION:
            return number == Duration;
        case T::ENHANCE_ABIL_PROB:
            return number == Chance;
        case T::ENHANCE_ABIL_BUFF_DURATION:
            return number == Duration && AbilityBase::GetIsBuff(category);
        case T::ENHANCE_ABIL_DEBUFF_DURATION:
            return number == Duration && AbilityBase::GetIsDeBuff(category);
        default:
            break;
    }
    return std::any_of(rows.begin(), rows.end(), [&](const Row& row) {
        return row.type == type && (row.numbers & number) &&
               std::find(row.categories.begin(), row.categories.end(), category) != row.categories.end();
    });
}

}  // namespace

float EnhancementData::GetAbilityDuration(eCharacterAbility, C category) const {
    return Scales(enhancementType, Duration, category) ? value : 1;
}
float EnhancementData::GetAbilityProbability(eCharacterAbility, C category) const {
    return Scales(enhancementType, Chance, category) ? value : 1;
}
float EnhancementData::GetAbilityParam(eCharacterAbility, C category) const {
    return Scales(enhancementType, Strength, category) ? value : 1;
}
