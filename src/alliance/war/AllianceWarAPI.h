#pragma once
#include <cstdint>
#include <string>

#include "alliance/war/WarRecords.h"
#include "engine/base/Json.h"
#include "online/backend/ServiceCall.h"

class QV_Clan;

// What the league service, which knows which alliances are at war with each other, can be asked by a member.
struct AllianceWarAPI {
    AllianceWarAPI(const QV_Clan& clan, std::string leagueId);
    std::string gameId, leagueId, userName, clanId;
    FIELDS(gameId, leagueId, userName, clanId)
};

// His alliance takes part, or no longer. The answer is what all members keep.
struct UpdateParticipation : AllianceWarAPI {
    static constexpr ServiceCall Way{POST, "userParticipate/update", "data"};
    using Reply = engine::Json;
    using AllianceWarAPI::AllianceWarAPI;
    std::string status = "0";  // "1": it does
    FIELDS_OF(AllianceWarAPI, status)
    std::string Address() const;
    std::string Body() const { return engine::PrintJson(*this); }
};

// The rival, as far as he is known.
struct RivalTold : RivalInfo {
    bool isOver = false;         // the war
    std::string otherSide;       // the alliance, not his own, for which the asking player has won places in it
    std::int64_t timestamp = 0;  // of what is told
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};
struct GetMatchMakeInfo : AllianceWarAPI {
    static constexpr ServiceCall Way{POST, "fetchOpponentInfo", "data"};
    static constexpr int NoOpponent = 1012;  // the code of a refusal: this alliance has no rival in that war
    using Reply = RivalTold;
    using AllianceWarAPI::AllianceWarAPI;
    FIELDS_OF(AllianceWarAPI)
    std::string Address() const;
    std::string Body() const { return engine::PrintJson(*this); }
};
