#pragma once
#include <algorithm>
#include <cstdint>

#include "core/GameClock.h"

// Seconds until `end`, of a pause that takes so long. 0 also where much more is left: the clock was ahead when it
// began. By some seconds the service may put it right meanwhile.
inline std::int64_t PauseLeft(std::int64_t end, std::int64_t pause) {
    constexpr std::int64_t Correction = 60;
    const std::int64_t left = end - GameClock::Seconds();
    return left > pause + Correction ? 0 : std::clamp<std::int64_t>(left, 0, pause);
}
