#include "shop/adverts/AdSDKKeys.h"

#include "config/GameVariableAPI.h"
#include "engine/base/Json.h"

namespace {
struct Rules {
    OrderedMap<std::string, std::string> sdkKeys;
    FIELDS(sdkKeys)
};
}  // namespace

std::string GetConfigKeyForSDK(const std::string& key, const std::string& otherwise) {
    constexpr const char* File = "qv_ad_mediation_config.txt";
    for (const std::string& text : {GameVariableAPI::GetFileData(File), GameVariableAPI::GetLocalFileData(File)}) {
        const Rules rules = FromJson<Rules>(text).Or({});
        if (const std::string* known = rules.sdkKeys.Find(key)) return *known;
    }
    return otherwise;
}
