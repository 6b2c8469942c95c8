#pragma once
#include <string>

// A name for a field that the player must fill. Empty if the player has a keyboard. With a gamepad alone nobody can
// type, so the field then begins with the name of the player's best robot, and a number.
std::string ProposedName();
