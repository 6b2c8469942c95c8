#include <algorithm>

#include "config/GameVariables.h"
#include "engine/base/Random.h"
#include "fight/fighter/Contender.h"
#include "types/AbilityTypes.h"

using enum eCharacterAbility;

// --- What a random ability may turn into

eCharacterAbility GameVariables::GetGameplayAbilityRandom(const Contender* fighter, Abilities abilities) {
    if (fighter)
        std::erase_if(abilities, [&](eCharacterAbility ability) { return fighter->GetAbilityActive(ability); });
    return abilities.empty() ? NONE : Random::Game.Pick(abilities);
}

#define DRAW(Name, ...)                                                                         \
    eCharacterAbility GameVariables::GetGameplayAbilityRandom##Name(const Contender* fighter) { \
        return GetGameplayAbilityRandom(fighter, {__VA_ARGS__});                                \
    }
DRAW(Buff, CRITICAL_DAMAGE, CRITICAL_RATE, DAMAGE, DAMAGE_SIGNATURE, DAMAGE_SPECIAL, DAMAGE_T2T, DAMAGE_T2T_HIGH,
     ENERGY_GAIN, HEALTH_REGEN)
DRAW(TagBuff, CRITICAL_RATE, DAMAGE, ENERGY_GAIN)
DRAW(Debuff, ENERGY_BLEED, ENERGY_BLEED_LOW, ENERGY_BLEED_HIGH, HEALTH_BLEED, HEALTH_BLEED_LOW, HEALTH_BLEED_HIGH,
     REDUCE_BLOCK, REDUCE_CRITICAL_ALL, REDUCE_DAMAGE, STUN)
DRAW(NoReverse, NO_REVERSE_ALL, NO_REVERSE_CHARGE, NO_REVERSE_SPECIAL, NO_REVERSE_SIGNATURE)
DRAW(Damage, DAMAGE, DAMAGE_T2T, DAMAGE_T2T_HIGH, DAMAGE_SPECIAL, DAMAGE_SIGNATURE)
DRAW(CriticalNext, CRITICAL_NEXT_ALL, CRITICAL_NEXT_SPECIAL, CRITICAL_NEXT_SIGNATURE)
DRAW(Energy, ENERGY_BLEED, ENERGY_BLEED_LOW, ENERGY_BLEED_HIGH, ENERGY_GAIN, ENERGY_GAIN_LOW, ENERGY_STEAL)
DRAW(Health, HEALTH_BLEED, HEALTH_REGEN, HEALTH_STEAL)
DRAW(Charge, DAMAGE_CHARGE, NO_REVERSE_CHARGE, CRITICAL_NEXT_CHARGE)
DRAW(Special, DAMAGE_SPECIAL, CRITICAL_NEXT_SPECIAL)
DRAW(Signature, DAMAGE_SIGNATURE, CRITICAL_NEXT_SIGNATURE)
