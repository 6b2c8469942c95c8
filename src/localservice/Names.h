#pragma once
#include <string>
#include <string_view>

#include "engine/base/Random.h"

// Rules for players' names.
namespace localservice {

std::string NewName(Random& chance);  // for a bot; the name may be taken already
// The part of a name by which players tell names apart: "spanner" of "Spanner 9", "ada" of "Ada S.".
std::string CoreOf(std::string name);
// Whether the game lets players type this name, or creates it itself for guests. The chat would cut other names, or
// take them for another player's second device.
bool CanBeUserName(std::string_view name);
std::string AsSeen(std::string_view name);  // equal for two names that look the same

}  // namespace localservice
