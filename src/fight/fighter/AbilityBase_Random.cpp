#include <algorithm>

#include "core/AbilityTypes.h"
#include "engine/base/Random.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityCollection.h"
#include "fight/fighter/Contender.h"
#include "robots/CharacterDetails.h"

using Category = eAbilityCategoryType;
using enum eCharacterAbility;

namespace {

struct RandomKind {
    Category category;
    std::vector<eCharacterAbility> choices;
    // takesSound: also uses the chosen ability's sound; isPassing: the chosen ability ends when its time is up.
    bool takesSound, isPassing;
};
const RandomKind kinds[] = {
    {Category::RANDOM_BUFF,
     {CRITICAL_DAMAGE, CRITICAL_RATE, DAMAGE, DAMAGE_SIGNATURE, DAMAGE_SPECIAL, DAMAGE_T2T, DAMAGE_T2T_HIGH,
      ENERGY_GAIN, HEALTH_REGEN},
     true,
     true},
    {Category::RANDOM_DEBUFF,
     {ENERGY_BLEED, ENERGY_BLEED_LOW, ENERGY_BLEED_HIGH, HEALTH_BLEED, HEALTH_BLEED_LOW, HEALTH_BLEED_HIGH,
      REDUCE_BLOCK, REDUCE_CRITICAL_ALL, REDUCE_DAMAGE, STUN},
     true,
     true},
    {Category::HOT_TAG, {CRITICAL_RATE, DAMAGE, ENERGY_GAIN}, false, false},
    {Category::RANDOM_DAMAGE, {DAMAGE, DAMAGE_T2T, DAMAGE_T2T_HIGH, DAMAGE_SPECIAL, DAMAGE_SIGNATURE}, true, true},
    {Category::RANDOM_ENERGY,
     {ENERGY_BLEED, ENERGY_BLEED_LOW, ENERGY_BLEED_HIGH, ENERGY_GAIN, ENERGY_GAIN_LOW, ENERGY_STEAL},
     true,
     true},
    {Category::RANDOM_HEALTH, {HEALTH_BLEED, HEALTH_REGEN, HEALTH_STEAL}, true, true},
    {Category::RANDOM_CHARGE, {DAMAGE_CHARGE, NO_REVERSE_CHARGE, CRITICAL_NEXT_CHARGE}, false, true},
    {Category::RANDOM_SPECIAL, {DAMAGE_SPECIAL, CRITICAL_NEXT_SPECIAL}, true, true},
    {Category::RANDOM_SIGNATURE, {DAMAGE_SIGNATURE, CRITICAL_NEXT_SIGNATURE}, false, true},
    {Category::RANDOM_NO_REVERSE,
     {NO_REVERSE_ALL, NO_REVERSE_CHARGE, NO_REVERSE_SPECIAL, NO_REVERSE_SIGNATURE},
     false,
     true},
    {Category::RANDOM_CRITICAL_NEXT, {CRITICAL_NEXT_ALL, CRITICAL_NEXT_SPECIAL, CRITICAL_NEXT_SIGNATURE}, true, true},
};

// Chooses an ability that isn't active yet. NONE if there is none.
eCharacterAbility Draw(const Contender* fighter, std::vector<eCharacterAbility> choices) {
    if (fighter) std::erase_if(choices, [&](eCharacterAbility choice) { return fighter->GetAbilityActive(choice); });
    return choices.empty() ? NONE : Random::Game.Pick(choices);
}

}  // namespace

void AbilityBase::SetRandomVariables() {
    for (const RandomKind& kind : kinds) {
        if (kind.category != m_eAbilityType) continue;
        randomType = m_eAbility;
        randomCategory = m_eAbilityType;
        eCharacterAbility drawn = Draw(m_owner, kind.choices);
        TakeDrawn(AbilityCollection::Instance().GetAbility(drawn, false).Get(), kind.takesSound);
        if (kind.isPassing) isPersistent = false;
        return;
    }
}

void AbilityBase::TakeDrawn(const AbilityBase* drawn, bool takesSound) {
    m_eAbility = drawn ? drawn->m_eAbility : eCharacterAbility::NONE;
    m_eAbilityType = drawn ? drawn->m_eAbilityType : Category::NONE;
    if (!drawn) return;
    if (takesSound) m_eAbilitySoundType = drawn->m_eAbilitySoundType;
    float rank =
        a_charRef && a_charRef->MaxRank() > 0 ? float(a_charRef->m_currentRank) / float(a_charRef->MaxRank()) : 1;
    rank = std::clamp(rank, 0.0f, 1.0f);
    m_durationLerped = drawn->m_duration + (drawn->m_durationMax - drawn->m_duration) * rank;
    m_AbilityParam1Lerped = drawn->m_AbilityParam1 + (drawn->m_AbilityParam1Max - drawn->m_AbilityParam1) * rank;
}

void AbilityBase::ResetRandomVariables() {
    if (randomType == eCharacterAbility::NONE) return;
    m_eAbility = std::exchange(randomType, eCharacterAbility::NONE);
    m_eAbilityType = randomCategory;
}
