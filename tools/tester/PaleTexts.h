#pragma once
#include <set>
#include <string>
#include <vector>

// Texts in front that hardly stand out from what is behind them, by the picture: it is drawn once with them, and once
// without. Each place on a screen is looked at once; `seen` are those before. None without a window.
std::vector<std::string> FindPaleTexts(std::set<std::string>& seen);
