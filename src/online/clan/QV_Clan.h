#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Dates.h"
#include "online/records/QV_Types.h"
#include "online/records/ScoreValues.h"

namespace engine {
class Json;
class JsonReader;
struct JsonNode;
}  // namespace engine
class QV_ClanActivities;
class QV_ClanJoinRequests;
class QV_ClanLock;
class QV_ClanLocks;
class QV_ClanPerformanceRewards;
class QV_ClanProfileScores;
class QV_ClanWallet;
class QV_User;

// What the service tells everybody of an alliance. Where it lies, its criteria, credits and taxes are left
// unread: no alliance here has any.
struct ClanDetails {
    std::string id, name, tag, description, country;
    std::string picUrl;  // of its badge
    ::ClanPrivacy privacy = ::ClanPrivacy::none;
    std::string customData, extras;  // packed by the alliance's own features
    TextMap existingEventsData;      // how far the alliance is in each live event
    TextMap customAttributes;        // what members note with it, by name: see DeleteClanAttributes
    DateTime creationTime;
    int memberMin = 0, memberMax = 0, memberCount = 0;
    bool bIsBot = false, IsDeleted = false;
    Ptr<QV_User> owner;
    ::ClanRole tellersRole = ::ClanRole::none;  // of the user whose profile told of it
    ScoreValues toldScores;                     // its public numbers, as far as the service has told them as well
    bool tellsEvents = false;                   // the same of existingEventsData
    bool tellsCountry = false;                  // and its country, which may be none
    bool tellsAttributes = false;               // and any of the game's own attributes
};

// An alliance: the player's own, or one that was found, that invites, that stands on a board. The own one follows what
// the service tells; of others only the details are known, and the members once they were asked for. The records that
// it owns are never none.
class QV_Clan : public ClanDetails {
public:
    static constexpr int MAX_COLEADER = 3;

    QV_Clan();
    ~QV_Clan();
    QV_Clan(const QV_Clan&) = delete;

    List<QV_User> members;
    std::int64_t MembersRefreshTimestamp = 0;  // when they were last heard of, seconds since 1970

    const Ptr<QV_ClanProfileScores> profileScores;
    const Ptr<QV_ClanWallet> wallet;

    // --- of the player's own alliance only
    Ptr<QV_User> you;  // the player among its members
    const Ptr<QV_ClanJoinRequests> requests;
    const Ptr<QV_ClanActivities> activities;
    const Ptr<QV_ClanLocks> locks;  // by key
    const Ptr<QV_ClanPerformanceRewards> rewards;
    TextMap savedData;         // that all members share
    bool isDataKnown = false;  // the service has told of it

    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);  // as the service tells it
    void CopyFrom(const QV_Clan& told);                                       // what was told anew of this one
    void CopyMembersFrom(const List<QV_User>& list);                          // an empty list changes nothing
    void Clear();                                                             // it is the player's no longer

    bool IsValid() const { return !id.empty() && !name.empty() && privacy != ::ClanPrivacy::none; }
    bool IsFull() const { return memberCount >= memberMax; }
    bool CanBeDissolved() const { return memberCount <= memberMin; }

    void AddMember(Ptr<QV_User> user, ::ClanRole role);
    void RemoveMember(const std::string& userName);
    Ptr<QV_User> GetMember(const std::string& userName) const;
    bool HasMember(const std::string& userName) const { return bool(GetMember(userName)); }
    Ptr<QV_User> Recall(const std::string& userName) const;  // also who has left it, as long as its news name him
    int GetCount(::ClanRole role) const;

    bool IsLockedByYou(const std::string& key) const;
    Ptr<QV_ClanLock> GetLock(const std::string& key) const;

private:
    void ReadAttributes(const engine::Json& attributes);
    void FindYou();
    void TakeIn(const Ptr<QV_User>& member);
};
