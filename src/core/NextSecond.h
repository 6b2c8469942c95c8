#pragma once
#include "core/GameClock.h"
#include "engine/scene/Routine.h"

// Until the clock has gone on by a second. Countdowns that wait like this all change in the same frame. A clock that
// stands still holds up nothing.
struct NextSecond : engine::Until {
    NextSecond()
        : Until([since = GameClock::Seconds(), latest = engine::Time::Unscaled() + 1.1] {
              return GameClock::Seconds() != since || engine::Time::Unscaled() > latest;
          }) {}
};
