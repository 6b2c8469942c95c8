#pragma once
#include <algorithm>
#include <cstdint>

#include "core/GameClock.h"

// Returns seconds. 0 if much more than `pause` would remain, because the clock was wrong when the pause began.
inline std::int64_t PauseLeft(std::int64_t end, std::int64_t pause) {
    return std::max<std::int64_t>(GameClock::Past(end - pause) + pause - GameClock::Seconds(), 0);
}
