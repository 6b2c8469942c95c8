#pragma once
#include <string>
#include <vector>

#include "localservice/Calendar.h"

// Duels: live events in which each alliance has one other alliance as its rival.
namespace localservice {

// Returns both alliances, or none without a duel. Only `clan` itself if its rival was dissolved and the duel is over.
// `wasMissed` also finds a rival for a past duel that nobody has looked at while it ran.
std::vector<std::string> DuelOf(State& state, const Turn& turn, const std::string& clan, bool wasMissed = false);

}  // namespace localservice
