#pragma once
#include <string>

#include "engine/base/Random.h"

// What the service's own players are called.
namespace localservice {

std::string NewName(Random& chance);  // somebody else may have it
// By which players tell a name from others: "spanner" of "Spanner 9", "ada" of "Ada S.".
std::string CoreOf(std::string name);

}  // namespace localservice
