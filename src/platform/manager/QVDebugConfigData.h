#pragma once
#include <string>
#include <vector>

#include "engine/base/Fields.h"

// Settings for developers, from "QVPluginsConfig.txt" in the player's data folder or in its folder "external".
struct QVDebugConfigData {
    std::vector<std::string> debugFlags;
    std::string stagingPricingToolUrl, stagingPricingToolUrl_v2, stagingGameVariableApiUrl, stagingInboxSystemUrl;
    std::string stagingCountryUrl, stagingNewsFeedPluginUrl, stagingCurrencyUrl, stagingTickerSystemUrl;
    FIELDS(debugFlags, stagingPricingToolUrl, stagingPricingToolUrl_v2, stagingGameVariableApiUrl,
           stagingInboxSystemUrl, stagingCountryUrl, stagingNewsFeedPluginUrl, stagingCurrencyUrl,
           stagingTickerSystemUrl)

    // Returns the first configuration that could be read since the game's start, or null if there was none yet.
    static const QVDebugConfigData* ParseJsonData(const std::string& json);
    bool IsDebugFlagExist(std::string_view flag) const;
    bool IsLogEnabled() const { return IsDebugFlagExist("qvpluginslogs"); }
    bool ShouldBackupQVPluginsPrefData() const { return IsDebugFlagExist("qvpluginsdatabackup"); }
    void SetStagingUrls() const;
};
