#pragma once
#include "engine/base/Enum.h"

// The form of a fight: how many robots each side has, whether they take turns, and whether a title is at stake. The
// numbers are stored in save files.
ENUM(eFightType, NONE = -1, FIGHT_1v1, FIGHT_1v1_TITLE, FIGHT_TAG, FIGHT_TAG_TITLE, FIGHT_3v3, FIGHT_1v1_MODIFIED,
     FIGHT_TITLE_MODIFIED, FIGHT_SURPRISE, FIGHT_HANDICAP, FIGHT_3v3_TAG, FIGHT_3v3_TAG_TITLE, FIGHT_1v3_HANDICAP,
     FIGHT_2v3_HANDICAP, FIGHT_2v2_MIX_TAG)

ENUM(eDifficulty, EASY, MEDIUM, HARD, INSANE, INSANE_1, INSANE_2, INSANE_3, INSANE_4, INSANE_5, INSANE_6, INSANE_7,
     INSANE_8, INSANE_9)

// The fighting style of an opponent's AI.
ENUM(eAiBalanceInfo, NONE, B1_Normal, B2_Aggro, B3_Defensive, B4_Wild, B5_TEST, B6_FTUE_1, B7_FTUE_2, B8_Perfect,
     BC_Zaduzod, BC_Scrapyard, BC_Precision, BC_Combat, BC_Hitech, BC_Underground, MAX)

// What is special about a live event.
ENUM(ePvEEventMode, NONE = -1, CLASS, HEADLINER, UNSTOPPABLE_GIANT, TTL, SPECIAL, PPV, ENDLESS, COOP, SINGLE_DIFFICULTY,
     EVENT_SET, MAX)

// Short messages to the player during a fight.
ENUM(eGameplayAction, CHARGE_BLOCKED, CHARGE_INTERRUPT, SPECIAL_BLOCKED, SPECIAL_INTERRUPT, TAUNT_INIT, TAUNT_INTERRUPT,
     PARRY, REVERSAL, DODGE, ABILITY_RESIST)
