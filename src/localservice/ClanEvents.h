#pragma once
#include <string>

namespace localservice {

struct State;

// The sets of an alliance's events: its own players open them when they lead it, join battle groups and fight, up to
// now. The real ones find what they have left.
void PlayEvents(State& state, const std::string& clan);

}  // namespace localservice
