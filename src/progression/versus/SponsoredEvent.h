#pragma once
#include <string>

#include "online/backend/ServiceCall.h"

class EventData;

// Signs the player up for a sponsored versus event, with the player's contact data.
struct SignUpWithSponsor {
    static constexpr ServiceCall Way{.type = POST, .path = "leaguePromo", .attempts = 1, .patience = 20};
    using Reply = Done;
    explicit SignUpWithSponsor(const EventData& event);
    std::string gameId, obLeagueId, obUserName, deviceId;
    std::string name, email, mob;
    FIELDS(gameId, obLeagueId, email, mob, obUserName, name, deviceId)
    std::string Address() const;
    std::string Body() const;
};
// Sent after each fight of a sponsored event.
struct TellSponsorOfProgress {
    static constexpr ServiceCall Way{
        .type = POST, .path = "setLeaguePromoScore", .inBackground = true, .attempts = 1, .patience = 25};
    using Reply = Done;
    explicit TellSponsorOfProgress(const EventData& event);
    std::string gameId, obLeagueId, obUserName, score, fightWinCount, lbId, totalFightTime;
    FIELDS(gameId, obLeagueId, obUserName, score, fightWinCount, lbId, totalFightTime)
    std::string Address() const;
    std::string Body() const;
};
