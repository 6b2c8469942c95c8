#pragma once
#include <string>

#include "online/backend/ServiceCall.h"

class EventData;

// What the league service is told about a sponsored versus event. How the sponsor reaches the player goes to that
// service alone, and into no log.
struct SignUpWithSponsor {
    static constexpr ServiceCall Way{.type = POST, .path = "leaguePromo", .attempts = 1, .patience = 20};
    using Reply = Done;
    explicit SignUpWithSponsor(const EventData& event);
    std::string gameId, obLeagueId, obUserName, deviceId;
    std::string name, email, mob;  // how the sponsor reaches him
    FIELDS(gameId, obLeagueId, email, mob, obUserName, name, deviceId)
    std::string Address() const;
    std::string Body() const;
};
// After each fight.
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
