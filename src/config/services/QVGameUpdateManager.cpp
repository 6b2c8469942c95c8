#include "config/services/QVGameUpdateManager.h"

#include <algorithm>

#include "config/Localization.h"
#include "engine/base/Json.h"
#include "engine/render/Window.h"
#include "plugins/internet/NetworkUtil.h"
#include "plugins/manager/PluginsManager.h"
#include "plugins/manager/QVPluginsLogs.h"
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
        QVPluginsLogs::Log("GameUpdateConfigData.GameUpdateConfigData()>>{0}", read.Error());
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
void GameUpdateConfigData::SetSkipUpdateValue(bool skip) const {
    QVPlayerPref::SetString(skipKey, skip ? NewVersion : std::string());
}

void GameUpdateConfigData::ParseLocalizationFile(const std::string& csv) {
    localizationDataDict.clear();
    for (auto& row : CSVFileReader::ReadCSV(csv, ','))
        if (!row.empty() && !row[0].empty()) localizationDataDict[row[0]] = row;
}
std::string GameUpdateConfigData::GetLocalizedValueForKey(const std::string& key, const std::string& fallback) const {
    const std::vector<std::string>*row = localizationDataDict.Find(key), *titles = localizationDataDict.Find("Key");
    if (!row || !titles) return fallback;
    for (const std::string& language : {Localization::CurrentLanguage(), std::string("English")})
        for (std::size_t i = 1; i < row->size() && i < titles->size(); ++i)
            if ((*titles)[i] == language && !(*row)[i].empty()) return (*row)[i];
    return fallback;
}
Ptr<engine::Texture> GameUpdateConfigData::GetImage(const std::string& name) const {
    const std::string* url = Images.Find(name);
    return url ? QVImageUtil::GetImageFromUrl(*url) : nullptr;
}

GameUpdateConfigData& QVGameUpdateManager::CheckForGameUpdate() {
    std::string text = PluginsManager::GetVariableValue("forceUpdateConfig");
    return TheConfigData() =
               text.empty() ? GameUpdateConfigData() : GameUpdateConfigData::ParseGameUpdateConfigData(text);
}

void QVGameUpdateManager::CheckForGameUpdate(engine::Callback<const GameUpdateConfigData&> callback) {
    bool wanted = CheckForGameUpdate().IsVersionChanged;
    if (!wanted) return callback(TheConfigData());
    std::vector<std::string> urls;
    for (auto& [name, url] : TheConfigData().Images) urls.push_back(url);
    auto finish = [callback, count = int(urls.size())](int there) {
        TheConfigData().IsVersionChanged = there == count;
        callback(TheConfigData());
    };
    if (TheConfigData().LocalizationFileUrl.empty()) return QVImageUtil::DownloadImagesFromUrl(urls, finish);
    NetworkUtil::DownloadFile(TheConfigData().LocalizationFileUrl,
                              [=](const std::string& text, const std::string&, bool good) {
                                  TheConfigData().ParseLocalizationFile(text);
                                  if (good && !text.empty()) QVImageUtil::DownloadImagesFromUrl(urls, finish);
                                  else finish(-1);
                              });
}

void QVGameUpdateManager::OpenAppStore() {
    const std::string& page = TheConfigData().AppStoreUrlAndroid;
    if (!Window::OpenAddress(page)) QVPluginsLogs::Log("QVGameUpdateManager.OpenAppStore()->>can't open {0}", page);
}
void QVGameUpdateManager::SetSkipUpdateState(bool skip) { TheConfigData().SetSkipUpdateValue(skip); }
std::string QVGameUpdateManager::GetSkipUpdateState() { return QVPlayerPref::GetString(skipKey); }
