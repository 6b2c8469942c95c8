#pragma once
#include <set>
#include <string>
#include <vector>

#include "engine/base/Fields.h"

// How often and whom QVInternet asks. A source that begins with "http" is asked for the date of its reply, any other is
// a time server.
struct QVInternetConfigData {
    int updateIntervalInMillisIfNotReachable = 0, maxUpdateIntervalInMillis = 0, timeoutInMillis = 0;
    std::set<int> invalidHttpCodes;  // these mean that there is no connection
    std::vector<std::string> timeServersList;
    FIELDS(updateIntervalInMillisIfNotReachable, maxUpdateIntervalInMillis, timeoutInMillis, invalidHttpCodes,
           timeServersList)

    static constexpr const char* fileName = "qv_internet_check_config.json";
    static QVInternetConfigData Load();     // from the content files
    static QVInternetConfigData Default();  // asks the game's own service: no stranger hears when somebody plays
};
