#pragma once
#include <cstdlib>
#include <string>

#include "engine/base/Files.h"

// Where the player's own files are, as he reads it: "~/.local/share/..." where that is below his home.
inline std::string PlayerFolder() {
    const char* set = std::getenv("HOME");
    std::string folder = engine::Files::DataFolder(), home = set ? set : "";
    bool isBelow = !home.empty() && folder.starts_with(home + "/");
    return isBelow ? "~" + folder.substr(home.size()) : folder;
}
