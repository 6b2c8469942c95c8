#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Json.h"
#include "online/backend/ServiceCall.h"
#include "progression/alliance/war/WarRecords.h"

class QV_Clan;
struct OBException;

// What the league service, which knows which alliances are at war with each other, can be asked by a member.
struct AllianceWarAPI {
    AllianceWarAPI(const QV_Clan& clan, const std::string& leagueId);
    engine::Json asker;  // he, his alliance, and the league with the boards on which its members stand
    FIELDS_SOME()
    std::string Body() const { return asker.Print(); }
};

// Whether his alliance takes part, and who has decided it. The answer is what all members keep.
struct GetParticipation : AllianceWarAPI {
    static constexpr ServiceCall Way{POST, "userParticipate/get", "data"};
    using Reply = engine::Json;
    using AllianceWarAPI::AllianceWarAPI;
    std::string Address() const;
    bool IsAnsweredBy(const engine::Json& told) const;  // a record of this alliance and this war
    static constexpr int NeverEnlisted = 1003;
};
// It does so for the first time in that war.
struct Participate : GetParticipation {
    static constexpr ServiceCall Way{POST, "userParticipate/participate", "data"};
    using GetParticipation::GetParticipation;
    std::string Address() const;
    static constexpr int EnlistedAlready = 1000;
};
// It does so again, or no longer.
struct UpdateParticipation : GetParticipation {
    static constexpr ServiceCall Way{POST, "userParticipate/update", "data"};
    using GetParticipation::GetParticipation;
    std::string status = "0";  // "1": it does
    std::string Address() const;
    std::string Body() const;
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
    using Reply = RivalTold;
    using AllianceWarAPI::AllianceWarAPI;
    std::string Address() const;
    bool IsAnsweredBy(const Reply& told) const;
    static bool HasNoOpponent(const OBException& refusal);  // this alliance has no rival in that war
};
