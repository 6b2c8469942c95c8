#pragma once
#include "engine/base/Enum.h"

// How many robots face how many. The numbers are stored.
ENUM(eFightType, NONE = -1, FIGHT_1v1, FIGHT_1v1_TITLE, FIGHT_TAG, FIGHT_TAG_TITLE, FIGHT_3v3, FIGHT_1v1_MODIFIED,
     FIGHT_TITLE_MODIFIED, FIGHT_SURPRISE, FIGHT_HANDICAP, FIGHT_3v3_TAG, FIGHT_3v3_TAG_TITLE, FIGHT_1v3_HANDICAP,
     FIGHT_2v3_HANDICAP, FIGHT_2v2_MIX_TAG)

// By which rules. 8 and 9 are kinds of their own.
ENUM(eMatchType, NONE = -1, STANDARD, NoDQ, RANDOM, MELEE, CAGE, LADDER, ELIMINATION, SUBMISSION, SPECIAL_8, SPECIAL_9,
     RoundBaseFights = 100, BestOf3Rounds, BestOf5Rounds)
