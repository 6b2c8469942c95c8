#pragma once
#include <string>

#include "engine/base/Fields.h"

// The project's configuration, which ships with the game: its names and the addresses of its services. An address that
// begins with "/" belongs to the service at `ServiceAddress`.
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

    const std::string& GameId() const { return gameIdAndroid; }  // the services know the desktop version by this id too

    // The address of the game's main service, such as "http://127.0.0.1:8123". The environment variable GAME_SERVICE
    // overrides it. If it is empty, there is no service.
    static void SetServiceAddress(const std::string& address);
    static std::string ServiceAddress();
    static bool IsServiceShared();  // several players may use this service
    // Returns a configured address. If it begins with "/", the service's address is put in front, or the result is
    // empty if there is no service.
    static std::string Full(const std::string& address);
};
