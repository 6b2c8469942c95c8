#include <algorithm>

#include "config/GameVariables.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityCollection.h"
#include "robots/CharacterDetails.h"
#include "types/AbilityTypes.h"

using Category = eAbilityCategoryType;

// --- An ability that is another one each time it starts

namespace {

struct RandomKind {
    Category category;
    eCharacterAbility (*draw)(const Contender*);
    bool takesSound, isPassing;  // isPassing: the drawn one never lasts the whole fight
};
const RandomKind kinds[] = {
    {Category::RANDOM_BUFF, GameVariables::GetGameplayAbilityRandomBuff, true, true},
    {Category::RANDOM_DEBUFF, GameVariables::GetGameplayAbilityRandomDebuff, true, true},
    {Category::HOT_TAG, GameVariables::GetGameplayAbilityRandomTagBuff, false, false},
    {Category::RANDOM_DAMAGE, GameVariables::GetGameplayAbilityRandomDamage, true, true},
    {Category::RANDOM_ENERGY, GameVariables::GetGameplayAbilityRandomEnergy, true, true},
    {Category::RANDOM_HEALTH, GameVariables::GetGameplayAbilityRandomHealth, true, true},
    {Category::RANDOM_CHARGE, GameVariables::GetGameplayAbilityRandomCharge, false, true},
    {Category::RANDOM_SPECIAL, GameVariables::GetGameplayAbilityRandomSpecial, true, true},
    {Category::RANDOM_SIGNATURE, GameVariables::GetGameplayAbilityRandomSignature, false, true},
    {Category::RANDOM_NO_REVERSE, GameVariables::GetGameplayAbilityRandomNoReverse, false, true},
    {Category::RANDOM_CRITICAL_NEXT, GameVariables::GetGameplayAbilityRandomCriticalNext, true, true},
};

}  // namespace

void AbilityBase::SetRandomVariables() {
    for (const RandomKind& kind : kinds) {
        if (kind.category != m_eAbilityType) continue;
        randomType = m_eAbility;
        randomCategory = m_eAbilityType;
        eCharacterAbility drawn = kind.draw(m_owner);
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
