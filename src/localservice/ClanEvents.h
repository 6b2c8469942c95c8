#pragma once
#include <string>

namespace localservice {

struct State;

// Simulates everything that an alliance fights up to now: events, duels and wars.
void PlayEvents(State& state, const std::string& clan);

}  // namespace localservice
