#pragma once
#include "engine/base/Enum.h"

// What kind of quest a live event carries. One of no kind gathers points for milestones, as often as its tasks are
// done.
ENUM(eQuestType, NONE, SEASON_PASS_QUEST, SINGLE_OBJ_QUEST, MAX)

// What a task asks for. The numbers stand in the quests' texts.
ENUM(eQuestTaskTypes, NONE = -1, FIGHT_WIN_AGAINST_OPP, FIGHT_WIN_FIGHT_TYPE, CHAR_LVL_UP, CHAR_RANK_UP, OPEN_LOOTCASE,
     USE_ITEM, OVERDRIVE_CHAR, GIFT_ITEM, EPISODE_COMPLETION, PERFORM_SPECIALS, INFLICT_DAMAGE,
     COMPLETE_SP_STORY_EPISODE, MAX)
