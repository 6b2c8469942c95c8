#include "platform/manager/QVDebugConfigData.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "platform/manager/ProjectManager.h"

const QVDebugConfigData* QVDebugConfigData::ParseJsonData(const std::string& json) {
    static std::optional<QVDebugConfigData> parsed;
    if (parsed || json.empty()) return parsed ? &*parsed : nullptr;
    Result<QVDebugConfigData> read = FromJson<QVDebugConfigData>(json);
    if (!read) {
        Log::Warn("Plugins", "QVPluginsConfig.txt: {}", read.Error());
        return nullptr;
    }
    parsed = *std::move(read);
    Log::Info("Plugins", "QVPluginsConfig.txt counts, with {}", engine::Join(parsed->debugFlags, ", "));
    return &*parsed;
}

bool QVDebugConfigData::IsDebugFlagExist(std::string_view flag) const {
    for (const std::string& known : debugFlags)
        if (!flag.empty() && engine::EqualsIgnoreCase(known, flag)) return true;
    return false;
}

void QVDebugConfigData::SetStagingUrls() const {
    ProjectManager& project = ProjectManager::GetInstance();
    int replaced = 0;
    auto replace = [&replaced](std::string& address, const std::string& staging) {
        if (!staging.empty()) address = staging, ++replaced;
    };
    replace(project.pricingToolUrl, stagingPricingToolUrl);
    replace(project.pricingToolUrl_v2, stagingPricingToolUrl_v2);
    replace(project.gameVariableApiUrl, stagingGameVariableApiUrl);
    replace(project.inboxSystemUrl, stagingInboxSystemUrl);
    replace(project.countryUrl, stagingCountryUrl);
    replace(project.newsFeedPluginUrl, stagingNewsFeedPluginUrl);
    replace(project.currencyUrl, stagingCurrencyUrl);
    replace(project.tickerSystemUrl, stagingTickerSystemUrl);
    if (replaced > 0) Log::Info("Plugins", "{} services are asked at other addresses", replaced);
}
