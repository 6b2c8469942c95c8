#include "config/services/QVGameUpdateManager.h"

#include <algorithm>

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "config/QVCountryUtil.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/render/Window.h"
#include "platform/native/DeviceInfoManager.h"
#include "platform/prefs/QVPlayerPref.h"
#include "platform/util/CSVFileReader.h"
#include "platform/util/QVImageUtil.h"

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
    Log::Debug("Updates", "{} is offered to {} in \"{}\": {}", data.NewVersion, data.CurrentBuildVersion,
               data.DeviceCountry, data.IsVersionChanged ? "it concerns him" : "not to him");
    return data;
}

// Whether this player should update. Any version but the wanted one is replaced, even a higher one.
bool GameUpdateConfigData::CheckForVersionChanged() const {
    if (IsSDKEnable && !IsAppStoreUrlAssigned())
        Log::Debug("Updates", "no update is asked for: its page has no address");
    if (!IsAppStoreUrlAssigned() || !IsSDKEnable || engine::EqualsIgnoreCase(CurrentBuildVersion, NewVersion))
        return false;
    if ((!IsForceUpdate && IsVersionSkipped(NewVersion)) || Holds(ExcludedVersions, CurrentBuildVersion)) return false;
    return EligibleCountry.empty() || Holds(EligibleCountry, DeviceCountry);
}

bool GameUpdateConfigData::IsVersionSkipped(const std::string& version) {
    std::string skipped = QVPlayerPref::GetString(skipKey);
    return !skipped.empty() && engine::EqualsIgnoreCase(skipped, version);
}

void GameUpdateConfigData::SetSkipUpdateValue(bool skip) const {
    QVPlayerPref::SetString(skipKey, skip ? NewVersion : "");
}

void GameUpdateConfigData::Fetch(engine::Callback<bool> callback) const {
    std::vector<std::string> urls;
    for (auto& [name, url] : Images) urls.push_back(url);
    const int all = int(urls.size());
    QVImageUtil::DownloadImagesFromUrl(std::move(urls), [callback, all, texts = LocalizationFileUrl](int there) {
        if (there < all || texts.empty()) return callback(there == all);
        // Cached like a picture, but renewed each time, because the texts may be corrected.
        QVImageUtil::Renew(texts, callback);
    });
}

// Reads a text from the downloaded table. Its first column has the keys, and the row "Key" names the languages.
std::string GameUpdateConfigData::GetLocalizedValueForKey(const std::string& key, const std::string& fallback) const {
    const std::string file = CSVFileReader::ReadCSVfile(QVImageUtil::GetImagePath(LocalizationFileUrl)).Or({});
    CSVFileReader::Row languages, texts;
    for (CSVFileReader::Row& row : CSVFileReader::ReadCSV(file, ',')) {
        if (!row.empty() && row[0] == "Key") languages = row;
        if (!row.empty() && row[0] == key) texts = row;
    }
    auto in = [&](const std::string& language) {
        auto column = std::size_t(std::ranges::find(languages, language) - languages.begin());
        return column > 0 && column < std::min(languages.size(), texts.size()) ? texts[column] : "";
    };
    const std::string text = in(Localization::CurrentLanguage());
    if (text.empty() && !LocalizationFileUrl.empty())
        Log::Debug("Updates", "the makers' file has no {} in {}", key, Localization::CurrentLanguage());
    return !text.empty() ? text : !fallback.empty() ? fallback : in("English");
}

GameUpdateConfigData& QVGameUpdateManager::CheckForGameUpdate() {
    std::string text = GameSwitches::Now().m_ForceUpdateConfig;
    return TheConfigData() =
               text.empty() ? GameUpdateConfigData() : GameUpdateConfigData::ParseGameUpdateConfigData(text);
}

const GameUpdateConfigData& QVGameUpdateManager::GetConfigData() { return TheConfigData(); }

void QVGameUpdateManager::OpenAppStore() {
    const std::string& page = TheConfigData().AppStoreUrlAndroid;
    if (!Window::OpenAddress(page)) Log::Warn("Updates", "can't open {}", page);
}
