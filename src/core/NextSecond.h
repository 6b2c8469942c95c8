#pragma once
#include "core/GameClock.h"
#include "engine/scene/Routine.h"

// Waits until the game's clock reaches another second, so that all countdowns change in the same frame. If the clock
// stands still, it waits little more than a second.
struct NextSecond : engine::Until {
    NextSecond()
        : Until([since = GameClock::Seconds(), latest = engine::Time::Unscaled() + 1.1] {
              return GameClock::Seconds() != since || engine::Time::Unscaled() > latest;
          }) {}
};
