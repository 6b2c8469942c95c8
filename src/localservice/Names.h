#pragma once
#include <string>
#include <string_view>

#include "engine/base/Random.h"

// What players are called.
namespace localservice {

std::string NewName(Random& chance);  // for one of the service's own; somebody else may have it
// By which players tell a name from others: "spanner" of "Spanner 9", "ada" of "Ada S.".
std::string CoreOf(std::string name);
// A user name is what the game lets people type, or what it calls guests itself. The chat would cut others, or take
// them for another player's second device.
bool CanBeUserName(std::string_view name);
std::string AsSeen(std::string_view name);  // the same for two names that nobody could tell apart by a look at them

}  // namespace localservice
