#include "platform/manager/ProjectManager.h"

#include <cstdlib>
#include <optional>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/resources/Resources.h"

namespace {

std::string serviceAddress;
std::optional<ProjectManager> instance;

ProjectManager ReadJsonData() {
    ProjectManager project;
    std::string name;  // the configuration file; if there are several, the last one counts
    for (const std::string& path : Resources::List<Resources::TextAsset>("QuorvelGamesData/qv_plugins_config_info/"))
        if (path.find("qv_game_info") != path.npos) name = path;
    const std::string& text = Resources::Text(name);
    if (text.empty()) {
        Log::Error("ProjectManager", "the file with the game's id and addresses is missing");
        return project;
    }
    Result<void> read = ReadJson(text, project);
    if (read) Log::Debug("ProjectManager", "{}: game {}", name, project.GameId());
    else Log::Error("ProjectManager", "{}: {}", name, read.Error());
    return project;
}

}  // namespace

ProjectManager& ProjectManager::GetInstance() {
    if (!instance) instance = ReadJsonData();
    return *instance;
}
void ProjectManager::Reload() { instance.reset(); }

void ProjectManager::SetServiceAddress(const std::string& address) { serviceAddress = address; }
bool ProjectManager::IsServiceShared() { return std::getenv("GAME_SERVICE"); }
std::string ProjectManager::ServiceAddress() {
    const char* given = std::getenv("GAME_SERVICE");
    std::string address = given ? given : serviceAddress;
    while (address.ends_with('/')) address.pop_back();
    return address;
}
std::string ProjectManager::Full(const std::string& address) {
    if (!address.starts_with('/')) return address;
    std::string service = ServiceAddress();
    return service.empty() ? std::string() : service + address;
}
