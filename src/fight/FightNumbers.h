#pragma once
#include <string>

// A number of the makers' files for fights. Any other text is logged, and 0: a fight goes on.
float ConvertToFloat(const std::string& text);
