#pragma once
#include <cstdint>

#include "engine/base/Enum.h"

class QV_League;

// The phases of a war. BYE_CONDITION: the alliance has no rival or hasn't enlisted, and waits for the next war.
ENUM(eAllianceWarStates, NONE = -1, ENLISTING, MATCHMAKING, DEFENSE, BATTLE, BYE_CONDITION, RESULT, END, MAX)

// When the phases of a war end, in seconds since 1970.
struct AllianceWarProgressionData {
    std::int64_t enlist_end_ts = 0, match_end_ts = 0, defense_end_ts = 0, war_end_ts = 0, reward_end_ts = 0;

    AllianceWarProgressionData() = default;
    explicit AllianceWarProgressionData(const QV_League& league);
    eAllianceWarStates StatusAt(std::int64_t now) const;  // a phase lasts up to and including its last second
    std::int64_t EndOf(eAllianceWarStates status) const;
};
