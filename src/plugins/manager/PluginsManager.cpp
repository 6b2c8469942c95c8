#include "plugins/manager/PluginsManager.h"

#include "engine/base/Text.h"
#include "engine/resources/Resources.h"

std::string PluginsManager::GetVariableValue(const std::string&) { return {}; }

std::int64_t PluginsManager::GetVariableNumber(const std::string& variableName, std::int64_t fallback) {
    return ParseLong(GetVariableValue(variableName), fallback);
}

std::string PluginsManager::GetFileData(const std::string& fileName, bool) {
    return Resources::Text("QuorvelGamesData/game_variable_api_files/cdn_files/" +
                           fileName.substr(0, fileName.rfind('.')));
}

std::string PluginsManager::GetFileData_Bytes(const std::string& fileName, bool isLocalFileEncrypted) {
    return GetFileData(fileName, isLocalFileEncrypted);
}
