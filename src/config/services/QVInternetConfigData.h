#pragma once
#include <set>
#include <string>
#include <vector>

#include "engine/base/Fields.h"

// How often QVInternet checks the connection, and which sources it asks. If a source begins with "http", the date of
// its answer is used. Otherwise it is a time server.
struct QVInternetConfigData {
    int updateIntervalInMillisIfNotReachable = 0, maxUpdateIntervalInMillis = 0, timeoutInMillis = 0;
    std::set<int> invalidHttpCodes;  // these status codes mean that there is no connection
    std::vector<std::string> timeServersList;
    FIELDS(updateIntervalInMillisIfNotReachable, maxUpdateIntervalInMillis, timeoutInMillis, invalidHttpCodes,
           timeServersList)

    static constexpr const char* fileName = "qv_internet_check_config.json";
    static QVInternetConfigData Load();
    // Asks only the game's own service, so that nobody else learns when somebody plays.
    static QVInternetConfigData Default();
};
