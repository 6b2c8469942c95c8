#pragma once
#include <optional>

#include "online/backend/ServiceCall.h"
#include "online/records/QV_Types.h"
#include "online/records/SoundList.h"

class QV_League;
struct QV_LeagueGroup;

// Fetches the leagues with this status. The service may leave out those for which the player's scores don't qualify,
// and those that haven't changed since the last call.
struct GetLeagues {
    static constexpr ServiceCall Way{POST, "leagues"};
    static constexpr int Nothing = -60001;
    static constexpr std::string_view NothingInWords = "E_NO_LEAGUE_DATA_FOUND";
    struct Reply {
        int count = 0;
        SoundList<QV_League> leagues;
        FIELDS(count, leagues)
    };
    QV_LeagueStatus status = QV_LeagueStatus::Started;
    FIELDS_SOME()
    std::string Address() const;
    std::string Body() const;
    void Keep(const Reply& now) const;
};
struct GetLeague {
    static constexpr ServiceCall Way{GET, "leagues/{league}", "league"};
    static constexpr int Unknown = -60001;  // error code: there is no such league
    using Reply = Ptr<QV_League>;
    std::string league;
    FIELDS(league)
    std::string Address() const;
    void Keep(const Reply& now) const;
};
// Joins a league, for a player or for an alliance. The answer has the group, if the league is divided into groups.
struct JoinLeague {
    static constexpr ServiceCall Way{POST, "leagues/{league}/join"};
    static constexpr int NoMember = -150002;  // error code: the player wants to join for an alliance but is in none
    struct Reply {
        std::optional<Ptr<QV_LeagueGroup>> segment;
        FIELDS(segment)
    };
    std::string league, mode, id;
    TextObject caller;  // the player who joins for an alliance
    FIELDS(league, mode, id, caller)
    static JoinLeague Own(const QV_League& league);
    void Keep(const Reply& now) const;
};
