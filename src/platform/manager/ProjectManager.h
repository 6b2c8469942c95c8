#pragma once
#include <string>

#include "engine/base/Fields.h"

// The project's names and addresses. An address that begins with "/" belongs to the service at `ServiceAddress`.
class ProjectManager {
public:
    static ProjectManager& GetInstance();
    static void Reload();

    std::string gameName, gameIdAndroid;
    std::string pricingToolUrl, pricingToolUrl_v2, gameVariableApiUrl, inboxSystemUrl, countryUrl, newsFeedPluginUrl;
    std::string currencyUrl, tickerSystemUrl, leaderboardUrl, internetCheckUrl;
    std::string deactivateAccountUrl;   // the web page on which players delete their account
    std::string contentKey, contentIV;  // key and initialisation vector for encrypted content, 32 and 16 characters
    FIELDS(gameName, gameIdAndroid, pricingToolUrl, pricingToolUrl_v2, gameVariableApiUrl, inboxSystemUrl, countryUrl,
           newsFeedPluginUrl, currencyUrl, tickerSystemUrl, leaderboardUrl, internetCheckUrl, deactivateAccountUrl,
           contentKey, contentIV)

    // The desktop version has the same id as the one for Android.
    const std::string& GameId() const { return gameIdAndroid; }

    // Empty if there is no service. The environment variable GAME_SERVICE overrides the address.
    static void SetServiceAddress(const std::string& address);
    static std::string ServiceAddress();
    static bool IsServiceShared();  // several players may use this service
    // Puts the service's address in front of an address that begins with "/", or returns an empty text for it if there
    // is no service. Other addresses stay as they are.
    static std::string Full(const std::string& address);
};
