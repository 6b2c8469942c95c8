#pragma once
#include <string>

// Empty, except with a gamepad alone, with which nobody can type: then the name of the player's best robot and a
// number.
std::string ProposedName();
