#pragma once
#include <set>
#include <string>
#include <vector>

// Finds texts in front with too little contrast. It draws the picture once with and once without them. Each place on a
// screen is checked only once; `seen` contains the places so far. Finds nothing without a window.
std::vector<std::string> FindPaleTexts(std::set<std::string>& seen);
