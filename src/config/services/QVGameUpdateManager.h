#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Fields.h"

namespace engine {
class Texture;
}

// Which version players must have, and whom that concerns. It comes as the remote variable "forceUpdateConfig".
class GameUpdateConfigData {
public:
    std::string NewVersion, AppStoreUrlAndroid, AppStoreUrlIOS, AppStoreUrlAmazon, LocalizationFileUrl;
    OrderedMap<std::string, std::string> Images;  // addresses by name
    bool IsForceUpdate = false;
    bool IsSDKEnable = false;                                    // the requirement counts
    std::vector<std::string> EligibleCountry, ExcludedVersions;  // no country: all
    FIELDS_SOME(NewVersion, AppStoreUrlAndroid, AppStoreUrlIOS, AppStoreUrlAmazon, LocalizationFileUrl, Images,
                IsForceUpdate, IsSDKEnable, EligibleCountry, ExcludedVersions)

    std::string CurrentBuildVersion, DeviceCountry;
    bool IsVersionChanged = false;  // this player must update

    GameUpdateConfigData();
    static GameUpdateConfigData ParseGameUpdateConfigData(const std::string& json);
    bool CheckForVersionChanged() const;
    bool IsAppStoreUrlAssigned() const { return !AppStoreUrlAndroid.empty(); }
    static bool IsVersionSkipped(const std::string& version);
    void SetSkipUpdateValue(bool skip) const;

    // The update screen's own texts, a table with a column for each language.
    OrderedMap<std::string, std::vector<std::string>> localizationDataDict;
    void ParseLocalizationFile(const std::string& csv);
    std::string GetLocalizedValueForKey(const std::string& key, const std::string& fallback) const;
    Ptr<engine::Texture> GetImage(const std::string& name) const;
};

class QVGameUpdateManager {
public:
    static GameUpdateConfigData& CheckForGameUpdate();
    // The same with the texts and pictures of the update screen fetched before. Without them nobody must update.
    static void CheckForGameUpdate(engine::Callback<const GameUpdateConfigData&> callback);
    static void OpenAppStore();  // where the new version is, in the browser
    static void SetSkipUpdateState(bool skip);
    static std::string GetSkipUpdateState();  // the version that the player chose to skip
};
