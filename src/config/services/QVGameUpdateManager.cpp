#include "config/services/QVGameUpdateManager.h"

#include <algorithm>

#include "config/Localization.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/render/Window.h"
#include "plugins/manager/PluginsManager.h"
#include "plugins/native/DeviceInfoManager.h"
#include "plugins/prefs/QVCountryUtil.h"
#include "plugins/prefs/QVPlayerPref.h"
#include "plugins/util/CSVFileReader.h"
#include "plugins/util/QVImageUtil.h"

namespace {

constexpr const char* skipKey = "forceUpdateSkipVersion";
GameUpdateConfigData& TheConfigData() {
    static GameUpdateConfigData data;
    return data;
}

bool Holds(const std::vector<std::string>& list, const std::string& text) {
    return std::any_of(list.begin(), list.end(), [&](auto& item) { return engine::EqualsIgnoreCase(item, text); });
}

}  // namespace

GameUpdateConfigData::GameUpdateConfigData()
    : CurrentBuildVersion(DeviceInfoManager::GetBuildVersion()), DeviceCountry(ToLower(QVCountryUtil::GetCountry())) {}

GameUpdateConfigData GameUpdateConfigData::ParseGameUpdateConfigData(const std::string& json) {
    GameUpdateConfigData data;
    if (Result<void> read = ReadJson(json, data); !read) {
        Log::Debug("Updates", "forceUpdateConfig: {}", read.Error());
        return {};
    }
    data.IsVersionChanged = data.CheckForVersionChanged();
    return data;
}

// Any other version counts, higher or lower.
bool GameUpdateConfigData::CheckForVersionChanged() const {
    if (!IsAppStoreUrlAssigned() || !IsSDKEnable || engine::EqualsIgnoreCase(CurrentBuildVersion, NewVersion))
        return false;
    if (IsVersionSkipped(NewVersion) || Holds(ExcludedVersions, CurrentBuildVersion)) return false;
    return EligibleCountry.empty() || Holds(EligibleCountry, DeviceCountry);
}

bool GameUpdateConfigData::IsVersionSkipped(const std::string& version) {
    std::string skipped = QVPlayerPref::GetString(skipKey);
    return !skipped.empty() && engine::EqualsIgnoreCase(skipped, version);
}

GameUpdateConfigData& QVGameUpdateManager::CheckForGameUpdate() {
    std::string text = PluginsManager::GetVariableValue("forceUpdateConfig");
    return TheConfigData() =
               text.empty() ? GameUpdateConfigData() : GameUpdateConfigData::ParseGameUpdateConfigData(text);
}

void QVGameUpdateManager::OpenAppStore() {
    const std::string& page = TheConfigData().AppStoreUrlAndroid;
    if (!Window::OpenAddress(page)) Log::Warn("Updates", "can't open {}", page);
}
