#pragma once
#include <algorithm>
#include <cstdint>

#include "core/GameClock.h"

// Seconds until `end`, of a pause that takes so long. 0 also where much more is left: the clock was ahead when it
// began.
inline std::int64_t PauseLeft(std::int64_t end, std::int64_t pause) {
    return std::max<std::int64_t>(GameClock::Past(end - pause) + pause - GameClock::Seconds(), 0);
}
