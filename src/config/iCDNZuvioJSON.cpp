#include "config/iCDNZuvioJSON.h"

#include "config/CDNFileInfo.h"
#include "config/GameVariableAPI.h"
#include "engine/base/Files.h"
#include "engine/resources/Resources.h"

// Whether the text contains any value, which is always after a colon or at the start of a list.
static bool HoldsValues(std::string_view json) {
    for (std::size_t at = 0; (at = json.find_first_of(":[", at)) != json.npos;) {
        at = json.find_first_not_of(" \t\r\n", at + 1);
        if (at != json.npos && std::string_view("[]{}").find(json[at]) == json.npos) return true;
    }
    return false;
}

std::vector<std::string> iCDNZuvioJSON::Copies(const std::string& path, const std::string& asset, bool mayBeEmpty) {
    std::string sent = GameVariableAPI::GetFilePath(path),
                shipped = asset.empty() ? GameVariableAPI::GetLocalFileData(path) : Resources::Text(asset);
    std::vector<std::string> copies;
    if (!sent.empty() && Files::Exists(sent)) {
        copies.push_back(Files::Read(sent).Or({}));
        if (!mayBeEmpty && !HoldsValues(copies[0]) && HoldsValues(shipped)) {
            Log::Error("Content", "{}: the service's copy holds nothing", path);
            copies.clear();
        }
    }
    copies.push_back(shipped);
    std::erase(copies, "");
    return copies;
}

void iCDNZuvioJSON::DropBroken(const std::string& path, const std::string& why) {
    Log::Warn("Content", "{}: the service's copy is broken, and comes anew at the next start: {}", path, why);
    CDNFileInfo::UpdateLocalMD5(path, "0");
}
