#pragma once
#include <optional>

#include "online/backend/ServiceCall.h"
#include "online/records/QV_Types.h"
#include "online/records/SoundList.h"

class QV_League;
struct QV_LeagueGroup;

// What can be asked about leagues. The player's record of them follows: QV_Leagues.

// A list that the league service makes for the player, by his scores. It repeats nothing that has not changed.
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
    static constexpr int Unknown = -60001;  // the code of a refusal
    using Reply = Ptr<QV_League>;
    std::string league;
    FIELDS(league)
    std::string Address() const;
    void Keep(const Reply& now) const;
};
// The player, or his alliance, competes with a group of others from then on.
struct JoinLeague {
    static constexpr ServiceCall Way{POST, "leagues/{league}/join"};
    static constexpr int NoMember = -150002;  // the code of a refusal: who joins for an alliance is in none
    struct Reply {
        std::optional<Ptr<QV_LeagueGroup>> segment;
        FIELDS(segment)
    };
    std::string league, mode, id;
    TextObject caller;  // who joins for an alliance
    FIELDS(league, mode, id, caller)
    static JoinLeague Own(const QV_League& league);
    void Keep(const Reply& now) const;
};
