#include "config/GameBalancingPlugin.h"

#include <algorithm>

#include "config/GameVariableAPI.h"
#include "engine/scene/Loop.h"
#include "plugins/native/DeviceInfoManager.h"
#include "plugins/prefs/QVPlayerPref.h"

engine::Event<> GameBalancingPlugin::OnGameBalancingInitializeComplete;
engine::Event<> GameBalancingPlugin::OnAllRequiredFilesDownloadComplete;
engine::Event<const std::string&> GameBalancingPlugin::OnFileDownloadComplete;

namespace {
constexpr const char* buildKey = "qv_plugin_game_balancing_build_version";
bool isInitialized = false;
[[maybe_unused]] const bool resets = (engine::OnReset(&GameBalancingPlugin::Reset), true);
}  // namespace

void GameBalancingPlugin::Initialize(const std::string& language, bool shouldDownloadNewsFeedImages,
                                     engine::Callback<> callback, bool isNewsFeedsEnabled) {
    DeviceInfoManager::language = language;
    GameVariableAPI::Initialize(
        shouldDownloadNewsFeedImages, [callback] { OnInitialized(callback); }, isNewsFeedsEnabled);
    QVPlayerPref::SetString(buildKey, DeviceInfoManager::GetBuildVersion());
}
void GameBalancingPlugin::OnInitialized(const engine::Callback<>& callback) {
    isInitialized = true;
    OnGameBalancingInitializeComplete();
    if (callback) callback();
}
void GameBalancingPlugin::Reset() {
    isInitialized = false;
    GameVariableAPI::Reset();
}

bool GameBalancingPlugin::IsInitialized() { return isInitialized; }
bool GameBalancingPlugin::IsBuildVersionChanged() {
    return QVPlayerPref::GetString(buildKey, "-1") != DeviceInfoManager::GetBuildVersion();
}

// ---- files ----

bool GameBalancingPlugin::IsAllRequiredFilesDownload() {
    JsonSchema* schema = GameVariableAPI::Current();
    return schema && schema->IsAllRequiredFilesDownloadComplete();
}
bool GameBalancingPlugin::IsAllFilesDownloaded() {
    JsonSchema* schema = GameVariableAPI::Current();
    return !schema || std::all_of(schema->files.begin(), schema->files.end(),
                                  [](const CDNFileInfo& file) { return file.isFileDownloaded; });
}
void GameBalancingPlugin::IsAnyRequiredFileChangeOnServer(engine::Callback<bool> callback) {
    if (IsAllFilesDownloaded()) GameVariableAPI::IsAnyRequiredFileChangeOnServer(std::move(callback));
    else callback(false);  // the last change is still on its way
}
