#include "config/PluginsManager.h"

#include <filesystem>

#include "config/GameVariableAPI.h"
#include "config/QVCountryUtil.h"
#include "config/inbox/PluginsCloudPref.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "platform/manager/QVDebugConfigData.h"
#include "platform/manager/QVPluginsCPPManager.h"
#include "platform/manager/QVZuvioManager.h"
#include "platform/native/DeviceInfoManager.h"
#include "platform/prefs/QVPlayerPref.h"
#include "platform/util/QVImageUtil.h"

std::string PluginsManager::GetVariableValue(const std::string& variableName) {
    return GameVariableAPI::GetVariableValue(variableName);
}
std::int64_t PluginsManager::GetVariableNumber(const std::string& variableName, std::int64_t fallback) {
    const std::string value = GetVariableValue(variableName);
    const std::optional<std::int64_t> number = engine::ReadLong(value);
    if (!value.empty() && !number) Log::Info("Plugins", "{} is no number: {}", variableName, value);
    return number.value_or(fallback);
}
int PluginsManager::GetVariableInt(const std::string& variableName, int fallback) {
    const std::int64_t number = GetVariableNumber(variableName, fallback);
    if (number == int(number)) return int(number);
    Log::Info("Plugins", "{} is out of range: {}", variableName, number);
    return fallback;
}
std::string PluginsManager::GetFileData(const std::string& fileName) { return GameVariableAPI::GetFileData(fileName); }

void PluginsManager::DeleteQVPluginsData() {
    QVPlayerPref::SetFloat("local_game_variable_version", 0);
    QVPlayerPref::SetString("QV_PRICING_DATA_VERSION", "0.0.0");
    Files::Remove(QVZuvioManager::GetQVPluginsDataFolderPath() + "/CDN_Files");
    QVPlugins::NewsFeed::DeleteSavedImages();
    PluginsCloudPref::DeleteAll();
}

static void CheckIfBuildVersionChanged() {
    constexpr const char* key = "qv_plugin_build_version";
    std::string current = DeviceInfoManager::GetBuildVersion(), saved = QVPlayerPref::GetString(key, "-1");
    Log::Info("Plugins", "version {}; the last start was that of {}", current, saved);
    if (current == saved) return;
    QVPlayerPref::SetString(key, current);
    PluginsManager::DeleteQVPluginsData();
    PluginsCloudPref::Save();  // so that gifts collected before the update stay collected
}

static void BackupQVPluginsData(const std::string& to) {
    FileWriter::Flush();
    Files::Remove(to);
    Files::MakeFolder(to);
    std::error_code error;
    std::filesystem::copy(QVZuvioManager::GetQVPluginsDataFolderPath(), to + "/game",
                          std::filesystem::copy_options::recursive, error);
    if (error) Log::Warn("Plugins", "the copy for developers: {}", error.message());
    else Log::Info("Plugins", "a copy for developers lies in {}", to);
}

static void ManageQVPluginsDebugger() {
    const std::string folder = Files::DataFolder() + "/external";
    std::string json;
    for (const std::string& path : {Files::DataFolder() + "/QVPluginsConfig.txt", folder + "/QVPluginsConfig.txt"}) {
        Result<std::string> text = Files::Read(path);
        if (text && !text->empty()) json = *text;
        if (!text && Files::Exists(path)) Log::Warn("Plugins", "{}", text.Error());
    }
    const QVDebugConfigData* config = QVDebugConfigData::ParseJsonData(json);
    Log::isDebugOn = false;
    if (!config) return;
    if (config->ShouldBackupQVPluginsPrefData()) BackupQVPluginsData(folder + "/QVPluginsBackupData");
    Log::isDebugOn = config->IsLogEnabled();
    config->SetStagingUrls();
}

static void DeleteOldImages() {
    const int days = PluginsManager::GetVariableInt("QV_IMAGE_DAYS_DIFF_TO_DELETE");
    QVImageUtil::DeleteOldImages(days > 0 ? days : 15);
}
[[maybe_unused]] static const bool sweeps = (GameVariableAPI::OnInitialized.Add(&DeleteOldImages), true);

PluginsManager& PluginsManager::Initialize() {
    static Ref<PluginsManager> current;
    if (current) return *current;
    QVPlayerPref::CreateInstance();
    ManageQVPluginsDebugger();
    PluginsCloudPref::Initialize();
    SceneObject* object = SceneObject::New("QVPluginManager");
    object->KeepAcrossScenes();
    current = object->Add<PluginsManager>();
    QVCountryUtil::Instance().Initialize();
    CheckIfBuildVersionChanged();
    QVPluginsCPPManager::SetSavedOBUserId();
    current->StartRoutine(current->SendQVAEventForCountry());
    return *current;
}

Routine PluginsManager::SendQVAEventForCountry() {
    co_await RealSeconds(5);
    // The report has 26 values, and the first one is empty.
    const std::string place = ";" + QVCountryUtil::GetCountry() + ";" + QVCountryUtil::GetCountryCode();
    QVPluginsCPPManager::SendQVAEvent("Player_Data", place + std::string(23, ';'));
}
