#pragma once
#include <algorithm>
#include <cstdint>

#include "core/GameClock.h"

// Returns the remaining seconds of a pause that ends at `end` and lasts `pause` seconds in total. If much more than
// that would remain, the clock was wrong when the pause began, and this returns 0.
inline std::int64_t PauseLeft(std::int64_t end, std::int64_t pause) {
    return std::max<std::int64_t>(GameClock::Past(end - pause) + pause - GameClock::Seconds(), 0);
}
