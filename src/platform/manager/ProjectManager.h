#pragma once
#include <string>

#include "engine/base/Fields.h"

// The project's configuration, which ships with the game: its names and where its services are. An address that begins
// with "/" lies on the service given by ServiceAddress. None is here for pushes from afar, nor for what players do: the
// first a desktop lacks, the second stays on the player's machine.
class ProjectManager {
public:
    static ProjectManager& GetInstance();  // read once
    static void Reload();

    std::string gameName, gameIdAndroid;
    std::string pricingToolUrl, pricingToolUrl_v2, gameVariableApiUrl, inboxSystemUrl, countryUrl, newsFeedPluginUrl;
    std::string currencyUrl, tickerSystemUrl, leaderboardUrl, internetCheckUrl;
    std::string deactivateAccountUrl;   // the page that deletes an account
    std::string contentKey, contentIV;  // 32 and 16 signs, agreed with the services
    FIELDS(gameName, gameIdAndroid, pricingToolUrl, pricingToolUrl_v2, gameVariableApiUrl, inboxSystemUrl, countryUrl,
           newsFeedPluginUrl, currencyUrl, tickerSystemUrl, leaderboardUrl, internetCheckUrl, deactivateAccountUrl,
           contentKey, contentIV)

    const std::string& GameId() const { return gameIdAndroid; }  // the services know the desktop by this one

    // Where the services are: "http://127.0.0.1:8123". The program sets it before the plug-ins start; the environment's
    // GAME_SERVICE goes before it. Empty: there are none, and the game plays with what it ships.
    static void SetServiceAddress(const std::string& address);
    static std::string ServiceAddress();
    static bool IsServiceShared();  // people may meet there; the program's own is for one player
    // A configured address as it is asked for: with the service before it, or empty when there is none.
    static std::string Full(const std::string& address);
};
