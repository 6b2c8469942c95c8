#include "platform/manager/QVZuvioManager.h"

#include "engine/base/Files.h"

std::string QVZuvioManager::GetQVPluginsDataFolderPath() { return Files::DataFolder() + "/jundogames"; }
