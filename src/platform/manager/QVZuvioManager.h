#pragma once
#include <string>

struct QVZuvioManager {
    static std::string GetQVPluginsDataFolderPath();
};
