#include "fight/fighter/EnhancementData.h"

#include <algorithm>
#include <vector>

#include "core/AbilityTypes.h"
#include "fight/fighter/AbilityBase.h"

namespace {

using E = eEnhancementType;
using C = eAbilityCategoryType;

// The numbers of an ability that an enhancement can change.
enum Part { Duration = 1, Chance = 2, Strength = 4, All = 7 };
struct Row {
    E type;
    int parts;
    std::vector<C> categories;
};

const std::vector<Row>& Rows() {
    static const std::vector<Row> rows = {
        {E::ENHANCE_ABIL_HEALTH_REGEN, Chance | Strength, {C::HEALTH_REGEN}},
        {E::ENHANCE_ABIL_HEALTH_BLEED, Chance | Strength, {C::HEALTH_BLEED}},
        {E::ENHANCE_ABIL_ENERGY_GAIN, Chance | Strength, {C::ENERGY_GAIN}},
        {E::ENHANCE_ABIL_ENERGY_BLEED, Chance | Strength, {C::ENERGY_BLEED}},
        {E::ENHANCE_ABIL_CRITICAL_RATE, All, {C::CRITICAL_RATE}},
        {E::ENHANCE_ABIL_CRITICAL_DAMAGE, All, {C::CRITICAL_DAMAGE}},
        {E::ENHANCE_ABIL_DAMAGE_ALL,
         All,
         {C::DAMAGE, C::DAMAGE_T2T, C::DAMAGE_CHARGE, C::DAMAGE_SPECIAL, C::DAMAGE_SIGNATURE}},
        {E::ENHANCE_ABIL_DAMAGE_T2T, All, {C::DAMAGE_T2T}},
        {E::ENHANCE_ABIL_DAMAGE_CHARGE, All, {C::DAMAGE_CHARGE}},
        {E::ENHANCE_ABIL_DAMAGE_SPECIAL, All, {C::DAMAGE_SPECIAL}},
        {E::ENHANCE_ABIL_DAMAGE_SIGNATURE, All, {C::DAMAGE_SIGNATURE}},
        {E::ENHANCE_ABIL_HEALTH_ALL, Chance | Strength, {C::HEALTH_BLEED, C::HEALTH_REGEN, C::HEALTH_STEAL}},
        {E::ENHANCE_ABIL_ENERGY_ALL, Chance | Strength, {C::ENERGY_GAIN, C::ENERGY_BLEED, C::ENERGY_STEAL}},
        {E::ENHANCE_ABIL_CRITICAL_ALL, All, {C::CRITICAL_RATE, C::CRITICAL_DAMAGE, C::CRITICAL_ALL}},
        {E::ENHANCE_ABIL_T2T_ALL, All, {C::DAMAGE_T2T}},
        {E::ENHANCE_ABIL_T2T_ALL, Duration | Chance, {C::REDUCE_BLOCK}},
        {E::ENHANCE_ABIL_CHARGE_ALL, All, {C::DAMAGE_CHARGE}},
        {E::ENHANCE_ABIL_CHARGE_ALL, Duration | Chance, {C::CHARGE_UNBLOCKABLE, C::NO_REVERSE_CHARGE}},
        {E::ENHANCE_ABIL_SPECIAL_ALL, All, {C::DAMAGE_SPECIAL}},
        {E::ENHANCE_ABIL_SPECIAL_ALL, Duration | Chance, {C::NO_REVERSE_SPECIAL}},
        {E::ENHANCE_ABIL_SIGNATURE_ALL, All, {C::DAMAGE_SIGNATURE}},
        {E::ENHANCE_ABIL_SIGNATURE_ALL, Duration | Chance, {C::NO_REVERSE_SIGNATURE}},
    };
    return rows;
}

float Factor(const EnhancementData& data, Part part, C category) {
    bool applies = std::ranges::any_of(Rows(), [&](const Row& row) {
        return row.type == data.enhancementType && (row.parts & part) && std::ranges::count(row.categories, category);
    });
    return applies ? data.value : 1;
}

}  // namespace

float EnhancementData::GetAbilityDuration(eAbilityCategoryType category) const {
    bool applies = enhancementType == E::ENHANCE_ABIL_DURATION ||
                   (enhancementType == E::ENHANCE_ABIL_BUFF_DURATION && AbilityBase::GetIsBuff(category)) ||
                   (enhancementType == E::ENHANCE_ABIL_DEBUFF_DURATION && AbilityBase::GetIsDeBuff(category));
    return applies ? value : Factor(*this, Duration, category);
}

float EnhancementData::GetAbilityProbability(eAbilityCategoryType category) const {
    return enhancementType == E::ENHANCE_ABIL_PROB ? value : Factor(*this, Chance, category);
}

float EnhancementData::GetAbilityParam(eAbilityCategoryType category) const {
    return enhancementType == E::ENHANCE_ABIL_PARAM ? value : Factor(*this, Strength, category);
}
