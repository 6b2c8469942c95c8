#pragma once
#include <string>

// Returns the text of a localisation key that explains which control to use. Without a touch screen it takes the
// variant KEY_KEYS, and with a gamepad KEY_PAD, if they exist. In those, a key is written in braces by its default
// label, such as "HOLD {K}", and replaced by the one that the player has chosen for fights. A button of the menus,
// which nobody can change, is written as in "{=A}: skip".
std::string ControlText(const std::string& key);
