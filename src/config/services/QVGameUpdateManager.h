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

    // The update screen's own texts, a table with a column for each language.
    OrderedMap<std::string, std::vector<std::string>> localizationDataDict;
};

class QVGameUpdateManager {
public:
    static GameUpdateConfigData& CheckForGameUpdate();
    static void OpenAppStore();  // where the new version is, in the browser
};
