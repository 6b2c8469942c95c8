#pragma once
#include <string>

// The text of a key that tells what to press. Who has no touch screen is told the keys, where KEY_KEYS has such a text,
// and who uses a game pad its buttons, from KEY_PAD. There, a key stands between braces, by its usual cap: "HOLD {K}".
std::string ControlText(const std::string& key);
