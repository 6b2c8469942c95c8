#pragma once
#include <string>

struct QVZuvioManager {
    static std::string GetQVPluginsDataFolderPath();  // where the services' files are kept, below the player's folder
};
