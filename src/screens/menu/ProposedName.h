#pragma once
#include <string>

// While the player uses a gamepad, which can't type: the name of the player's best robot and a number. Else empty.
std::string ProposedName();
