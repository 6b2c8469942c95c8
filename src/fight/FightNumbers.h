#pragma once
#include <string>

// Reads a number. Any other text gives 0 and a warning in the log.
float ConvertToFloat(const std::string& text);
