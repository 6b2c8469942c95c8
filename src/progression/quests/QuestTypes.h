#pragma once
#include "engine/base/Enum.h"

// What kind of quest a live event carries.
ENUM(eQuestType, NONE, SEASON_PASS_QUEST, SINGLE_OBJ_QUEST, MAX)
