#pragma once
#include <string>

// The text of a key that tells what to press. Who has no touch screen is told the keys, where KEY_KEYS has such a text.
std::string ControlText(const std::string& key);
