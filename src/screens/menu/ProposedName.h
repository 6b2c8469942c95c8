#pragma once
#include <string>

// A name for a field that the player must fill. With a gamepad alone nobody can type, so the field then begins with the
// name of the player's best robot, and a number. Otherwise it is empty.
std::string ProposedName();
