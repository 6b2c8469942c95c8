#pragma once
#include <string>

#include "engine/base/Ref.h"

class PluginsManager;

// Where the framework keeps its files, and the component on which it runs its routines.
class QVZuvioManager {
public:
    static Ref<PluginsManager> zuvioManager;
    static void Initialize(PluginsManager* manager);

    static std::string GetQVPluginsDataFolderPath();  // below the player's data folder
};
