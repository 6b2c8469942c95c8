#pragma once
#include <set>
#include <string>
#include <vector>

// Finds texts in front with too little contrast. Finds nothing if no window is open. `seen` contains the places of
// texts that were checked before, and gets the new ones.
std::vector<std::string> FindPaleTexts(std::set<std::string>& seen);
