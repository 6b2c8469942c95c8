#pragma once
#include <cstdint>
#include <string>

#include "online/records/QV_Person.h"
#include "online/records/QV_Types.h"
#include "online/records/ScoreValues.h"

namespace engine {
class Json;
class JsonReader;
struct JsonNode;
}  // namespace engine
class QV_Clan;
class QV_Wallet;

// Any user of the service as the game's screens see one: an opponent, a friend, a member, a row of a board.
class QV_User : public QV_Person {
public:
    ~QV_User();
    std::string group, roles, language, FB_ID, clanName;
    std::string ob_id;                 // the service's own number for the account
    std::int64_t joinedTimestamp = 0;  // when the account was made: seconds since 1970
    ::ClanRole clanRole = ::ClanRole::none;
    double latitude = 0, longitude = 0;
    bool bDeleted = false, bIsGuest = false, bIsClanOwner = false;
    Ptr<QV_Wallet> wallet;  // told to its owner only
    TextMap existingLeagues, pastLeagues, existingEventsData, clanMiscData, customAttributes;
    TextMap attributes;  // of the public profile, as far as they were told
    Ptr<QV_Clan> clan;
    ScoreValues toldScores;  // those of the last answer

    bool IsFBLinked() const { return !FB_ID.empty(); }
    bool IsAbandoned() const { return bLocked; }
    bool HasJoinedClan() const { return !clanId.empty(); }

    static Ptr<QV_User> Create(const std::string& userName, QV_Login_Type loginType);
    // As any answer or notice of the service tells of somebody.
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
    void ReadAttributes(const TextMap& told);  // the others stay
    bool IsJoinedToClan(const std::string& id) const { return !id.empty() && id == clanId; }
    Ptr<QV_Clan> GetClan() const;  // at least its id and name; none without them

private:
    void ReadClan(const engine::Json& told);
};
