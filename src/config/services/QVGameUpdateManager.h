#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Fields.h"
#include "engine/widgets/RemotePictures.h"

// Which version players must have, and whom that concerns. It comes as the remote variable "forceUpdateConfig".
class GameUpdateConfigData {
public:
    std::string NewVersion, AppStoreUrlAndroid, LocalizationFileUrl;
    OrderedMap<std::string, std::string> Images;                 // addresses by name
    bool IsForceUpdate = true;                                   // else the player may skip this version
    bool IsSDKEnable = false;                                    // the requirement counts
    std::vector<std::string> EligibleCountry, ExcludedVersions;  // no country: all
    FIELDS_SOME(NewVersion, AppStoreUrlAndroid, LocalizationFileUrl, Images, IsForceUpdate, IsSDKEnable,
                EligibleCountry, ExcludedVersions)

    std::string CurrentBuildVersion, DeviceCountry;
    bool IsVersionChanged = false;  // this player must update

    GameUpdateConfigData();
    static GameUpdateConfigData ParseGameUpdateConfigData(const std::string& json);
    bool CheckForVersionChanged() const;
    bool IsAppStoreUrlAssigned() const { return engine::RemotePictures::IsAddress(AppStoreUrlAndroid); }
    static bool IsVersionSkipped(const std::string& version);
    void SetSkipUpdateValue(bool skip) const;

    // The question's own texts and pictures, where it has some. Without all of them no update is offered; who must
    // have it is asked all the same.
    void Fetch(engine::Callback<bool /*all are here*/> callback) const;
    std::string GetLocalizedValueForKey(const std::string& key, const std::string& fallback) const;
    std::string GetImage() const { return Images.empty() ? "" : Images.begin()->second; }
};

class QVGameUpdateManager {
public:
    static GameUpdateConfigData& CheckForGameUpdate();
    static const GameUpdateConfigData& GetConfigData();  // of the last check
    static void OpenAppStore();                          // where the new version is, in the browser
};
