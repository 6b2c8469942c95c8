#pragma once
#include <string>
#include <vector>

#include "localservice/Calendar.h"

// Duels: live events in which each alliance has one other alliance as its rival.
namespace localservice {

// Both, or none; only itself when the other one was dissolved at the end, or since. Who was missed, because nobody
// looked at him while it ran, gets his rival now.
std::vector<std::string> DuelOf(State& state, const Turn& turn, const std::string& clan, bool wasMissed = false);

}  // namespace localservice
