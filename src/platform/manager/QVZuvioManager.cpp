#include "platform/manager/QVZuvioManager.h"

#include "engine/resources/Seats.h"

std::string QVZuvioManager::GetQVPluginsDataFolderPath() { return Seats::Folder() + "/jundogames"; }
