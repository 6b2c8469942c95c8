#pragma once
#include <cstdint>
#include <string>

#include "engine/base/JsonForward.h"
#include "online/records/QV_Person.h"
#include "online/records/QV_Types.h"
#include "online/records/ScoreValues.h"

class QV_Clan;
class QV_Wallet;

// Any user of the service: an opponent, a friend, a member of an alliance, a row of a leaderboard.
class QV_User : public QV_Person {
public:
    ~QV_User();
    std::string group, roles, language, FB_ID, clanName;
    std::string ob_id;                 // the service's own id of the account
    std::int64_t joinedTimestamp = 0;  // when the account was created: seconds since 1970
    ::ClanRole clanRole = ::ClanRole::none;
    double latitude = 0, longitude = 0;
    bool bDeleted = false, bIsGuest = false, bIsClanOwner = false;
    Ptr<QV_Wallet> wallet;  // null if the service hasn't sent it
    TextMap existingLeagues, pastLeagues, existingEventsData, clanMiscData, customAttributes;
    TextMap attributes;  // attributes of the public profile, as far as the answer had them
    Ptr<QV_Clan> clan;
    ScoreValues toldScores;

    bool IsFBLinked() const { return !FB_ID.empty(); }
    bool IsAbandoned() const { return bLocked; }
    bool HasJoinedClan() const { return !clanId.empty(); }

    static Ptr<QV_User> Create(const std::string& userName, QV_Login_Type loginType);
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
    void ReadAttributes(const TextMap& told);  // attributes that `told` doesn't name stay
    bool IsJoinedToClan(const std::string& id) const { return !id.empty() && id == clanId; }
    Ptr<QV_Clan> GetClan() const;  // with at least id and name; null if they are missing

private:
    void ReadClan(const engine::Json& told);
};
