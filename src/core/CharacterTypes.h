#pragma once
#include "engine/base/Enum.h"

// Rarities by number; the order of strength is another one: a HERO stands between STAR_4 and STAR_5.
ENUM(eRarity, NONE = -1, STAR_1, STAR_2, STAR_3, STAR_4, HERO, STAR_5, STAR_6, RISING_STAR, MAX)

// A robot's class. Each beats the next one, and UNDERGROUND beats ZADUZOD.
ENUM(eCharacterColors, TRANSPERENT, ZADUZOD, SCRAPYARD, PRECISION, COMBAT, HITECH, UNDERGROUND, MAX)

// A robot, by the number that saves keep. RobotNames.cpp lists them all, so that a new one rebuilds that file only.
// Here stand those that the code itself speaks of.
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
    Synthar_VV = 19,
    Ace55 = 20,
    Krillo = 22,
    Platzhalter = 33,  // stands in for a robot that the catalogue lacks
    MAX = 68
};
const engine::EnumTable& EnumTableOf(eCharacterNames);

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
