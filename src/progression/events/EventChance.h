#pragma once
#include <cstdint>
#include <utility>

#include "engine/base/Random.h"
#include "online/records/QV_League.h"
#include "progression/events/EventData.h"

// While this object exists, the game's random numbers depend only on the event. So the random rewards on its map are
// the same after each start, and for all players of the same level.
class EventChance {
public:
    explicit EventChance(const EventData& event)
        : before_(std::exchange(Random::Game, Random(std::uint32_t(event.league ? event.league->startTimeStamp : 0)))) {
    }
    ~EventChance() { Random::Game = before_; }
    EventChance(const EventChance&) = delete;

private:
    Random before_;
};
