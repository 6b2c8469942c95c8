#pragma once
#include <algorithm>
#include <cstdint>

#include "core/GameClock.h"

// Returns how many seconds remain of a pause that lasts `pause` seconds and ends at `end`. 0 if the pause seems to
// begin more than a minute from now, because the clock was wrong when it began.
inline std::int64_t PauseLeft(std::int64_t end, std::int64_t pause) {
    return std::max<std::int64_t>(GameClock::Past(end - pause) + pause - GameClock::Seconds(), 0);
}
