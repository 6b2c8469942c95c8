#pragma once
#include <string>

namespace localservice {

struct State;

// Simulates everything that an alliance fights up to now, even if nobody has looked for a long time: sets of events,
// duels and wars. Bots open sets if they lead the alliance, join battle groups and fight.
void PlayEvents(State& state, const std::string& clan);

}  // namespace localservice
