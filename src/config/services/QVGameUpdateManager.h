#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Fields.h"
#include "engine/widgets/RemotePictures.h"

// The version that players should have, and which players that concerns (variable "forceUpdateConfig").
class GameUpdateConfigData {
public:
    std::string NewVersion, AppStoreUrlAndroid, LocalizationFileUrl;
    OrderedMap<std::string, std::string> Images;                 // web addresses of pictures, by name
    bool IsForceUpdate = true;                                   // false lets the player skip this version
    bool IsSDKEnable = false;                                    // false: no player is asked to update
    std::vector<std::string> EligibleCountry, ExcludedVersions;  // empty EligibleCountry means all countries
    FIELDS_SOME(NewVersion, AppStoreUrlAndroid, LocalizationFileUrl, Images, IsForceUpdate, IsSDKEnable,
                EligibleCountry, ExcludedVersions)

    std::string CurrentBuildVersion, DeviceCountry;
    bool IsVersionChanged = false;

    GameUpdateConfigData();
    static GameUpdateConfigData ParseGameUpdateConfigData(const std::string& json);
    bool CheckForVersionChanged() const;
    bool IsAppStoreUrlAssigned() const { return engine::RemotePictures::IsAddress(AppStoreUrlAndroid); }
    static bool IsVersionSkipped(const std::string& version);
    void SetSkipUpdateValue(bool skip) const;

    // `callback` gets false if some texts or pictures are missing.
    void Fetch(engine::Callback<bool /*everything was downloaded*/> callback) const;
    std::string GetLocalizedValueForKey(const std::string& key, const std::string& fallback) const;
    std::string GetImage() const { return Images.empty() ? "" : Images.begin()->second; }
};

class QVGameUpdateManager {
public:
    static GameUpdateConfigData& CheckForGameUpdate();
    static const GameUpdateConfigData& GetConfigData();  // the result of the latest check
    static void OpenAppStore();
};
