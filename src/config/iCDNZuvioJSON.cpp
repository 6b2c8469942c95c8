#include "config/iCDNZuvioJSON.h"

#include "config/GameVariableAPI.h"
#include "engine/base/Files.h"
#include "engine/resources/Resources.h"

std::vector<std::string> iCDNZuvioJSON::Copies(const std::string& path, const std::string& asset) {
    std::string sent = GameVariableAPI::GetFilePath(path);
    std::vector<std::string> copies;
    if (!sent.empty() && Files::Exists(sent)) copies.push_back(Files::Read(sent).Or({}));
    copies.push_back(asset.empty() ? GameVariableAPI::GetLocalFileData(path) : Resources::Text(asset));
    std::erase(copies, "");
    return copies;
}
