#pragma once
#include <string>
#include <vector>

#include "alliance/events/EventSetData.h"

namespace localservice {

struct State;

// The maps of an event, one for each difficulty. `name` is the event's `missionData`. Empty if the map can't be read.
const std::vector<BattleMap>& MapsOf(const State& state, const std::string& name);

// Simulates everything that an alliance fights up to now: events, duels and wars.
void PlayEvents(State& state, const std::string& clan);

}  // namespace localservice
