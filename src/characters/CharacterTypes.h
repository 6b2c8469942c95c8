#pragma once
#include "engine/base/Enum.h"

// Rarities by number; the order of strength is another one: a HERO stands between STAR_4 and STAR_5.
ENUM(eRarity, NONE = -1, STAR_1, STAR_2, STAR_3, STAR_4, HERO, STAR_5, STAR_6, RISING_STAR, MAX)

// A robot's class. Each beats the next one, and UNDERGROUND beats ZADUZOD.
ENUM(eCharacterColors, TRANSPERENT, ZADUZOD, SCRAPYARD, PRECISION, COMBAT, HITECH, UNDERGROUND, MAX)

// A robot, by the number that saves keep. RobotNames.cpp lists them all, so that a new one rebuilds that file only. Here
// stand those that the code itself speaks of.
enum class eCharacterNames : int {
    None = -1,
    Karvanth = 0,
    Gravecaller = 1,
    Zada = 5,
    UNIT_K7R = 6,
    Tavro = 8,
    Ruzude = 9,
    Bulwark = 10,
    Gourd_Helm = 11,
    Kolos90 = 14,
    Hopsy = 16,
    Cudgel = 17,
    Ace55 = 20,
    Krillo = 22,
    Platzhalter = 33,  // stands in for a robot that the catalogue lacks
    MAX = 68
};
const engine::EnumTable& EnumTableOf(eCharacterNames);

// The show or faction that a robot fights for; from 10 on the shows of live events.
ENUM(eShowType, NONE = -1, DUVIZIRUD, VEDEZADUZ, ZURERARIDUZ, FREE_AGENTS, LEGENDS, ANNIVERSARY = 10, SPRING_SPARKS,
     SUMMER_HEAT, HARVEST_BOUT, WINTER_STEEL, NEW_YEARS_RUST, CHAMPIONS_CUP, MASKED_NIGHT, TWIN_TITANS, PUMPKIN_NIGHT,
     IRON_DERBY, SNOW_CUP, CARNIVAL, NIGHT_SHIFT, HARBOUR_BRAWL, DESERT_TOUR, OLD_GUARD, LAST_CALL, MAX)

ENUM(eMoveGender, MALE_ONLY, FEMALE_ONLY, COMMON, MAX)
ENUM(eFightGender, MALE, FEMALE, MIX)
ENUM(eRobotSize, FEMALE, LIGHT_WEIGHT, MIDDLE_WEIGHT, HEAVY_WEIGHT)
ENUM(ePreferredMove, NONE, ALL, STRIKE, CHARGE, SPECIAL, SIGNATURE, SUBMISSION, NODQ)
ENUM(eSP_LEVEL, LEVEL_1, LEVEL_2, LEVEL_3)  // the highest special move that is unlocked
ENUM(eOpponentOverride, NONE, HEALTH, DAMAGE, HEALTH_DAMAGE, MAX)
ENUM(eEnergyMode, DEFAULT, ALLIANCE_EVENTS, ALLIANCE_WAR, MAX)

ENUM(eTierType, NONE, TIER_1, TIER_2, TIER_3, TIER_4, TIER_5, MAX)
ENUM(eTrainingTypes, BASIC, ADVANCED, CHAR_COLOR,
     LAST)  // the material a rank asks for; CHAR_COLOR: of the robot's class
ENUM(eRankUpMaterialTypes, BASIC, ADVANCED, ZADUZOD, SCRAPYARD, PRECISION, COMBAT, HITECH, UNDERGROUND, LAST)

ENUM(eCharOutFitIDs, None, OutFit_1, OutFit_2, OutFit_3, OutFit_4, OutFit_5, OutFit_6, OutFit_7, OutFit_8, OutFit_9,
     OutFit_10, OutFit_11, OutFit_12, OutFit_13, OutFit_14, OutFit_15, OutFit_16, OutFit_17, OutFit_18, OutFit_19,
     OutFit_20, OutFit_21, OutFit_22, OutFit_23, OutFit_24, OutFit_25, OutFit_26, OutFit_27, OutFit_28, OutFit_29,
     OutFit_30, OutFit_31, OutFit_32, Max)

// What a speaker's line is about: numbered lines, general ones, and what he says of an ability.
ENUM(eMessageType, NONE = -1, MESSAGE_1, MESSAGE_2, MESSAGE_3, MESSAGE_4, MESSAGE_5, MESSAGE_6, MESSAGE_7, MESSAGE_8,
     MESSAGE_9, MESSAGE_10, GENERIC_1, GENERIC_2, GENERIC_3, GENERIC_4, GENERIC_5, AN_DAMAGE, AN_DAMAGE_T2T,
     AN_DAMAGE_CHARGE, AN_DAMAGE_SPECIAL, AN_DAMAGE_SIGNATURE, AN_HEALTH_BLEED, AN_HEALTH_REGEN, AN_HEALTH_STEAL,
     AN_REDUCE_DAMAGE, AN_REDUCE_CRITICAL_RATE, AN_REDUCE_CRITICAL_DAMAGE, AN_REDUCE_CRITICAL_ALL, AN_REDUCE_BLOCK,
     AN_CRITICAL_RATE, AN_CRITICAL_DAMAGE, AN_CRITICAL_ALL, AN_CHARGE_UNBLOCKABLE, AN_NO_STUN, AN_NO_REDUCE_DAMAGE,
     AN_NO_ENERGY_BLEED, AN_NO_HEALTH_BLEED, AN_NO_DEBUFFS, AN_NO_oBUFFS, AN_PIN_EARLY, AN_PIN_EASY,
     AN_PIN_2_LAST_CHANCE, AN_PIN_NO_LAST_CHANCE, AN_NO_REVERSE_CHARGE, AN_NO_REVERSE_SPECIAL, AN_NO_REVERSE_SIGNATURE,
     AN_DECK_NODQ, AN_DECK_SUBMISSION, AN_DECK_REDUCE_COST, AN_DECK_NO_SUPER, AN_DECK_NO_SIGNATURE, AN_DECK_NO_SPECIAL,
     AN_DECK_INCREASE_COST, MAX)

// Why two robots fight better in one team. 29 to 34 are the classes' own.
ENUM(eSynergyID, None = -1, Rivals, OldFriends, SameWorkshop, Champions, Outlaws, Showmates, Daredevils, Giants,
     Lightweights, NightShift, Mentor, Pupil, Zaduzod = 29, Scrapyard, Precision, Combat, Hitech, Underground,
     PastPartner = 66, Max)

// What a synergy raises; each name is part of a text key.
ENUM(eCharStatTypeID, None = -1, Health, Damage, CriticalRate, CriticalDamage, Block, EnergyGain, HealthRegen,
     AbilityDuration, AbilityProbability, AbilityPower, AbilityProficiency, BuffDuration, BuffProbability, BuffPower,
     BuffProficiency, DebuffDuration, DebuffProbability, DebuffPower, DebuffProficiency, HealthAbilityBoost,
     EnergyAbilityBoost, CriticalAbilityBoost, DamageAbilityBoost, StrikeAbilityBoost, ChargeAbilityBoost,
     SpecialMoveAbilityBoost, SignatureMoveAbilityBoost, BleedAbilityBoost, NoReverseBoost, CriticalNextBoost,
     RandomAbilityBoost, HeavyAttackBasedAbilityBoost, LightAttackBasedAbilityBoost, CrossAttackBasedAbilityBoost,
     JabAttackBasedAbilityBoost, ReduceOppStatAbilityBoost, AIBlockReduce, AIDifficultyReduce, Max)
