#include "characters/CatalogueFile.h"

#include "config/GameVariableAPI.h"
#include "engine/base/Files.h"
#include "engine/resources/Resources.h"

std::string CatalogueText(const std::string& name, const std::string& asset) {
    std::string copy = GameVariableAPI::GetFilePath(name);
    std::string sent = !copy.empty() && Files::Exists(copy) ? GameVariableAPI::GetFileData(name) : "";
    return sent.empty() ? Resources::Text(asset) : sent;
}
