#pragma once
#include <string>

namespace localservice {

struct State;

// Brings all that an alliance fights up to now, however long nobody was there: sets of events, duels and wars. Its own
// players open sets when they lead it, join battle groups and fight. The real ones find what they have left.
void PlayEvents(State& state, const std::string& clan);

}  // namespace localservice
