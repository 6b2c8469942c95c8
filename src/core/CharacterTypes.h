#pragma once
#include "engine/base/Enum.h"

// The numbers aren't sorted by strength.
ENUM(eRarity, NONE = -1, STAR_1, STAR_2, STAR_3, STAR_4, HERO, STAR_5, STAR_6, RISING_STAR, MAX)

// The classes of robots. Each class beats the next one, and UNDERGROUND beats ZADUZOD.
ENUM(eCharacterColors, TRANSPERENT, ZADUZOD, SCRAPYARD, PRECISION, COMBAT, HITECH, UNDERGROUND, MAX)

// The robots that the code mentions. RobotNames.cpp lists all of them.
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
    Platzhalter = 33,  // the placeholder for an unknown robot
    MAX = 68
};
const engine::EnumTable& EnumTableOf(eCharacterNames);

ENUM(eMoveGender, MALE_ONLY, FEMALE_ONLY, COMMON, MAX)
ENUM(eFightGender, MALE, FEMALE, MIX)
ENUM(eRobotSize, FEMALE, LIGHT_WEIGHT, MIDDLE_WEIGHT, HEAVY_WEIGHT)
ENUM(ePreferredMove, NONE, ALL, STRIKE, CHARGE, SPECIAL, SIGNATURE, SUBMISSION, NODQ)
ENUM(eSP_LEVEL, LEVEL_1, LEVEL_2, LEVEL_3)  // special moves by strength
ENUM(eOpponentOverride, NONE, HEALTH, DAMAGE, HEALTH_DAMAGE, MAX)
ENUM(eEnergyMode, DEFAULT, ALLIANCE_EVENTS, ALLIANCE_WAR, MAX)

ENUM(eTierType, NONE, TIER_1, TIER_2, TIER_3, TIER_4, TIER_5, MAX)
ENUM(eTrainingTypes, BASIC, ADVANCED, CHAR_COLOR, LAST)
ENUM(eRankUpMaterialTypes, BASIC, ADVANCED, ZADUZOD, SCRAPYARD, PRECISION, COMBAT, HITECH, UNDERGROUND, LAST)
