#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Fields.h"

// What a developer may change without a build: flags, and services to test against. Read once, from the file
// "QVPluginsConfig.txt" in the folder for files from outside. Developers have no build of their own, so every one reads
// it: the folder is the player's, and nobody else writes there.
struct QVDebugConfigData {
    std::vector<std::string> debugFlags;
    std::string stagingPricingToolUrl, stagingPricingToolUrl_v2, stagingGameVariableApiUrl, stagingInboxSystemUrl;
    std::string stagingCountryUrl, stagingNewsFeedPluginUrl, stagingCurrencyUrl, stagingTickerSystemUrl;
    FIELDS(debugFlags, stagingPricingToolUrl, stagingPricingToolUrl_v2, stagingGameVariableApiUrl,
           stagingInboxSystemUrl, stagingCountryUrl, stagingNewsFeedPluginUrl, stagingCurrencyUrl,
           stagingTickerSystemUrl)

    static const QVDebugConfigData* ParseJsonData(const std::string& json);  // the first one of the run, or none
    bool IsDebugFlagExist(std::string_view flag) const;
    bool IsLogEnabled() const { return IsDebugFlagExist("qvpluginslogs"); }
    bool ShouldBackupQVPluginsPrefData() const { return IsDebugFlagExist("qvpluginsdatabackup"); }
    void SetStagingUrls() const;
};
