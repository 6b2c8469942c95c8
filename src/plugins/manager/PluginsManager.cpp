/*
 * Passes the game's questions about variables, files and folders on to the classes that answer
 * them, and turns the running object's pause and quit into events. It also compares the saved
 * build version with the present one and clears downloaded data when they differ. A JSON
 * configuration controls logging, staging addresses and a backup for developers.
 */
#include "plugins/manager/PluginsManager.h"

#include <filesystem>

#include "config/GameVariableAPI.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "plugins/manager/ProjectManager.h"
#include "plugins/manager/QVDebugConfigData.h"
#include "plugins/manager/QVPluginsManager.h"
#include "plugins/manager/QVZuvioManager.h"
#include "plugins/native/AndroidNativeManager.h"
#include "plugins/native/DeviceInfoManager.h"
#include "plugins/prefs/PluginsCloudPref.h"
#include "plugins/prefs/QVPlayerPref.h"

bool PluginsManager::hasInitilized = false;
std::string PluginsManager::gameId;
bool PluginsManager::IsApplicationQuit = false;
bool PluginsManager::isBuildVersionChanged = false;
engine::Event<bool> PluginsManager::OnApplicationPaused;
engine::Event<> PluginsManager::onBuildVersionChanged;
engine::Event<const std::string&> PluginsManager::onDeepLinkActivated;

// ---- what the rest of the game asks ----

std::string PluginsManager::GetVariableValue(const std::string& variableName) {
    return GameVariableAPI::GetVariableValue(variableName);
}
std::int64_t PluginsManager::GetVariableNumber(const std::string& variableName, std::int64_t fallback) {
    return ParseLong(GetVariableValue(variableName), fallback);
}
std::string PluginsManager::GetFileData(const std::string& fileName) { return GameVariableAPI::GetFileData(fileName); }

const std::string& PluginsManager::GetGameId() {
    // Asked anew at each call and kept in the static member, so that a reference can be returned.
    // A later call may change what an earlier reference shows.
    gameId = ProjectManager::GetInstance().GameId();
    return gameId;
}
std::string PluginsManager::GetQVPluginsDataFolderPath() { return QVZuvioManager::GetQVPluginsDataFolderPath(); }

// ---- another build ----

bool PluginsManager::CheckIfBuildVersionChanged() {
    constexpr const char* key = "qv_plugin_build_version";
    // Without a saved version "-1" is compared, so a first start also counts as another build.
    std::string current = DeviceInfoManager::GetBuildVersion(), saved = QVPlayerPref::GetString(key, "-1");
    if (current == saved) return false;
    Log::Info("Plugins", "version {}; the last start was that of {}", current, saved);
    // Listeners run before the new version is saved and the data deleted, so they can still use
    // what the earlier build left.
    onBuildVersionChanged();
    QVPlayerPref::SetString(key, current);
    DeleteQVPluginsData();
    PluginsCloudPref::Save();  // a gift taken before the update stays taken
    return true;
}

void PluginsManager::DeleteQVPluginsData() {
    // Resets single entries and not the whole store: the build version just saved there has to
    // survive, or the next start would count as another build again.
    QVPlayerPref::SetFloat("local_game_variable_version", 0);
    QVPlayerPref::SetString("QV_PRICING_DATA_VERSION", "0.0.0");
    for (const char* folder : {"/CDN_Files", "/News_Feeds_Images"})
        Files::Remove(GetQVPluginsDataFolderPath() + folder);
    PluginsCloudPref::DeleteAll();
}

// ---- for developers ----

std::string PluginsManager::BackupQVPluginsData() {
    std::string to = AndroidNativeManager::GetExternalStoragePath() + "/QVPluginsBackupData";
    FileWriter::Flush();
    // The earlier copy has to go first, because copying without an overwrite option fails on files
    // that already exist.
    Files::Remove(to);
    Files::MakeFolder(to);
    std::error_code error;
    // With the error code a failure is logged and doesn't throw. The path is returned even then,
    // and the copy may be incomplete.
    std::filesystem::copy(GetQVPluginsDataFolderPath(), to + "/game", std::filesystem::copy_options::recursive, error);
    if (error) Log::Warn("Plugins", "the copy for developers: {}", error.message());
    return to;
}

void PluginsManager::ManageQVPluginsDebugger(const std::string& json) {
    // Logging is off unless a configuration turns it on, so JSON that gives none also ends logging
    // enabled earlier.
    Log::isDebugOn = false;
    if (const QVDebugConfigData* config = QVDebugConfigData::ParseJsonData(json)) {
        // The backup is made while the argument of the log call is evaluated; without that line
        // there would be no copy.
        if (config->ShouldBackupQVPluginsPrefData())
            Log::Info("Plugins", "a copy for developers lies in {}", BackupQVPluginsData());
        Log::isDebugOn = config->IsLogEnabled();
        config->SetStagingUrls();
    }
}

// ---- the running object ----

void PluginsManager::Paused(bool paused) { OnApplicationPaused(paused); }
void PluginsManager::Quitting() {
    // Listeners hear of quitting as a pause, so what they do for a pause is done here too.
    // IsApplicationQuit is still false while they run.
    OnApplicationPaused(true);
    IsApplicationQuit = true;
}
// The flag is static and outlives the object, so it has to be cleared by hand.
void PluginsManager::Destroyed() { hasInitilized = false; }
