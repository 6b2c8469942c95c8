#pragma once
#include "engine/base/Enum.h"

ENUM(eGameState, NULL_, LOAD, INTRO, INITIALIZATION, MENU, GAME)

ENUM(eGameMode, NONE, STORY_MODE, PVE_EVENT, PVP_DEFENSE, PVP_EVENT, PVP_RIVAL, QUEST, ALLIANCE_DEFENSE, ALLIANCE_EVENT,
     ALLIANCE_RIVAL, PVP_SEASONS, ALLIANCE_SEASONS, ALLIANCE_WAR, MAX)

inline bool IsForAlliance(eGameMode mode) {
    return mode == eGameMode::ALLIANCE_EVENT || mode == eGameMode::ALLIANCE_WAR;
}
inline bool IsAgainstPlayer(eGameMode mode) { return mode == eGameMode::PVP_EVENT || mode == eGameMode::PVP_RIVAL; }
