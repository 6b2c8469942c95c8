#pragma once
#include <cstdint>
#include <string>

#include "alliance/war/WarRecords.h"
#include "engine/base/Json.h"
#include "online/backend/ServiceCall.h"

class QV_Clan;
struct OBException;

struct AllianceWarAPI {
    AllianceWarAPI(const QV_Clan& clan, const std::string& leagueId);
    engine::Json asker;
    FIELDS_SOME()
    std::string Body() const { return asker.Print(); }
};

struct GetParticipation : AllianceWarAPI {
    static constexpr ServiceCall Way{POST, "userParticipate/get", "data"};
    using Reply = engine::Json;
    using AllianceWarAPI::AllianceWarAPI;
    std::string Address() const;
    bool IsAnsweredBy(const engine::Json& told) const;  // the answer is about this alliance and this war
    static constexpr int NeverEnlisted = 1003;
};
struct Participate : GetParticipation {
    static constexpr ServiceCall Way{POST, "userParticipate/participate", "data"};
    using GetParticipation::GetParticipation;
    std::string Address() const;
    static constexpr int EnlistedAlready = 1000;
};
struct UpdateParticipation : GetParticipation {
    static constexpr ServiceCall Way{POST, "userParticipate/update", "data"};
    using GetParticipation::GetParticipation;
    std::string status = "0";  // "1": the alliance takes part
    std::string Address() const;
    std::string Body() const;
};

struct RivalTold : RivalInfo {
    bool isOver = false;
    std::string otherSide;  // another alliance, for which the player has won places in this war; or empty
    std::int64_t timestamp = 0;
    FIELDS_OF(RivalInfo, isOver, otherSide, timestamp)
};
struct GetMatchMakeInfo : AllianceWarAPI {
    static constexpr ServiceCall Way{POST, "fetchOpponentInfo", "data"};
    using Reply = RivalTold;
    using AllianceWarAPI::AllianceWarAPI;
    std::string Address() const;
    bool IsAnsweredBy(const Reply& told) const;
    static bool HasNoOpponent(const OBException& refusal);  // the alliance has no rival in that war
};
