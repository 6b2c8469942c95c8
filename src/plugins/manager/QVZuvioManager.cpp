/*
 * Keeps the component last handed to Initialize and builds the framework's folder path; the folder
 * itself is not created here.
 */
#include "plugins/manager/QVZuvioManager.h"

#include "engine/base/Files.h"
#include "plugins/manager/PluginsManager.h"

Ref<PluginsManager> QVZuvioManager::zuvioManager;

void QVZuvioManager::Initialize(PluginsManager* manager) { zuvioManager = manager; }

std::string QVZuvioManager::GetQVPluginsDataFolderPath() { return Files::DataFolder() + "/jundogames"; }
