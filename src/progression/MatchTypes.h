#pragma once
#include "engine/base/Enum.h"

// How many robots face how many. The numbers are stored.
ENUM(eFightType, NONE = -1, FIGHT_1v1, FIGHT_1v1_TITLE, FIGHT_TAG, FIGHT_TAG_TITLE, FIGHT_3v3, FIGHT_1v1_MODIFIED,
     FIGHT_TITLE_MODIFIED, FIGHT_SURPRISE, FIGHT_HANDICAP, FIGHT_3v3_TAG, FIGHT_3v3_TAG_TITLE, FIGHT_1v3_HANDICAP,
     FIGHT_2v3_HANDICAP, FIGHT_2v2_MIX_TAG)

// By which rules. 8 and 9 are kinds of their own.
ENUM(eMatchType, NONE = -1, STANDARD, NoDQ, RANDOM, MELEE, CAGE, LADDER, ELIMINATION, SUBMISSION, SPECIAL_8, SPECIAL_9,
     RoundBaseFights = 100, BestOf3Rounds, BestOf5Rounds)

ENUM(eDifficulty, EASY, MEDIUM, HARD, INSANE, INSANE_1, INSANE_2, INSANE_3, INSANE_4, INSANE_5, INSANE_6, INSANE_7,
     INSANE_8, INSANE_9)

// Where a fight takes place; NONE lets the fight choose. The only list of arenas: CITY_STREET looks and sounds as its
// files of the name CityStreet say. The numbers are stored.
ENUM(eArenaType, NONE = -1, CAVE, CITY, CITY_STREET, CITY_STREET_DAY, HANGAR, INDUSTRIAL, ROOFTOP, ROOFTOP_DAY,
     SHIPYARD, STADIUM, STADIUM_CENTER, THE_PIT, STADIUM_NEW, MAX)

// How an opponent's AI behaves.
ENUM(eAiBalanceInfo, NONE, B1_Normal, B2_Aggro, B3_Defensive, B4_Wild, B5_TEST, B6_FTUE_1, B7_FTUE_2, B8_Perfect,
     BC_Zaduzod, BC_Scrapyard, BC_Precision, BC_Combat, BC_Hitech, BC_Underground, MAX)

// What a live event is about.
ENUM(ePvEEventMode, NONE = -1, CLASS, HEADLINER, UNSTOPPABLE_GIANT, TTL, SPECIAL, PPV, ENDLESS, COOP, SINGLE_DIFFICULTY,
     EVENT_SET, MAX)

// What the fight tells the player in a short line.
ENUM(eGameplayAction, CHARGE_BLOCKED, CHARGE_INTERRUPT, SPECIAL_BLOCKED, SPECIAL_INTERRUPT, TAUNT_INIT, TAUNT_INTERRUPT,
     PARRY, REVERSAL, DODGE, ABILITY_RESIST)
