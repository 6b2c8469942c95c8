#pragma once
#include <cstdlib>
#include <string>

#include "engine/base/Files.h"

// The folder with the game's data, as a text to show. If it is in the home folder, the text starts with "~".
inline std::string PlayerFolder() {
    const char* set = std::getenv("HOME");
    std::string folder = engine::Files::DataFolder(), home = set ? set : "";
    bool isBelow = !home.empty() && folder.starts_with(home + "/");
    return isBelow ? "~" + folder.substr(home.size()) : folder;
}
