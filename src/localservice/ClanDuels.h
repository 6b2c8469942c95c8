#pragma once
#include <string>
#include <vector>

#include "localservice/Calendar.h"

// Live events in which alliances compete in pairs.
namespace localservice {

// Returns the alliance and its rival, which is chosen now if there is none yet. Without a rival: nothing, or only
// `clan` if its rival was dissolved and the duel is over. `wasMissed` also chooses rivals for past duels.
std::vector<std::string> DuelOf(State& state, const Turn& turn, const std::string& clan, bool wasMissed = false);

}  // namespace localservice
