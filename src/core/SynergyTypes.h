#pragma once
#include "engine/base/Enum.h"

// Why two robots fight better in the same team.
ENUM(eSynergyID, None = -1, Rivals, OldFriends, SameWorkshop, Champions, Outlaws, Showmates, Daredevils, Giants,
     Lightweights, NightShift, Mentor, Pupil, Zaduzod = 29, Scrapyard, Precision, Combat, Hitech, Underground,
     PastPartner = 66, Max)

// What a synergy improves. The names are parts of localisation keys.
ENUM(eCharStatTypeID, None = -1, Health, Damage, CriticalRate, CriticalDamage, Block, EnergyGain, HealthRegen,
     AbilityDuration, AbilityProbability, AbilityPower, AbilityProficiency, BuffDuration, BuffProbability, BuffPower,
     BuffProficiency, DebuffDuration, DebuffProbability, DebuffPower, DebuffProficiency, HealthAbilityBoost,
     EnergyAbilityBoost, CriticalAbilityBoost, DamageAbilityBoost, StrikeAbilityBoost, ChargeAbilityBoost,
     SpecialMoveAbilityBoost, SignatureMoveAbilityBoost, BleedAbilityBoost, NoReverseBoost, CriticalNextBoost,
     RandomAbilityBoost, HeavyAttackBasedAbilityBoost, LightAttackBasedAbilityBoost, CrossAttackBasedAbilityBoost,
     JabAttackBasedAbilityBoost, ReduceOppStatAbilityBoost, AIBlockReduce, AIDifficultyReduce, Max)
