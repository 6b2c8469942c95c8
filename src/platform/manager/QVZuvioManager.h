#pragma once
#include <string>

struct QVZuvioManager {
    static std::string GetQVPluginsDataFolderPath();  // folder for the services' files, inside the player's folder
};
