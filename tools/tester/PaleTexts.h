#pragma once
#include <set>
#include <string>
#include <vector>

// Finds texts in front with too little contrast, but nothing without a window. `seen` contains the places that were
// checked before.
std::vector<std::string> FindPaleTexts(std::set<std::string>& seen);
