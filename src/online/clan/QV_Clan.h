#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Dates.h"
#include "engine/base/Event.h"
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

// What the service tells everybody about an alliance. Its location, criteria, credits and taxes aren't read, because no
// alliance of this game has any.
struct ClanDetails {
    std::string id, name, tag, description, country;
    std::string picUrl;  // of the badge
    ::ClanPrivacy privacy = ::ClanPrivacy::none;
    std::string customData, extras;  // texts that the alliance's features save
    TextMap existingEventsData;      // the alliance's progress in each live event
    TextMap customAttributes;        // notes of the members, by name: see DeleteClanAttributes
    DateTime creationTime;
    int memberMin = 0, memberMax = 0, memberCount = 0;
    bool bIsBot = false, IsDeleted = false;
    Ptr<QV_User> owner;
    ::ClanRole tellersRole = ::ClanRole::none;  // role of the user whose profile contained this record
    ScoreValues toldScores;                     // the scores, if the answer had them
    bool tellsEvents = false;                   // the answer had existingEventsData
    bool tellsCountry = false;                  // the answer had the country, which may be empty
    bool tellsAttributes = false;               // the answer had attributes of the game
};

// An alliance: the player's own, or one from a search, an invitation or a leaderboard. Only the player's own is kept up
// to date. Of others the details are known, and the members once they were fetched. The records that it owns are never
// null.
class QV_Clan : public ClanDetails {
public:
    static constexpr int MAX_COLEADER = 3;

    QV_Clan();
    ~QV_Clan();
    QV_Clan(const QV_Clan&) = delete;

    List<QV_User> members;
    std::int64_t MembersRefreshTimestamp = 0;  // when they were last fetched, seconds since 1970

    const Ptr<QV_ClanProfileScores> profileScores;
    const Ptr<QV_ClanWallet> wallet;

    // --- only of the player's own alliance
    Ptr<QV_User> you;  // the player's record among the members
    const Ptr<QV_ClanJoinRequests> requests;
    const Ptr<QV_ClanActivities> activities;
    const Ptr<QV_ClanLocks> locks;  // by key
    const Ptr<QV_ClanPerformanceRewards> rewards;
    TextMap savedData;                                     // the data that all members share
    bool isDataKnown = false;                              // the data were fetched
    static inline Event<const QV_Clan&> OnSavedDataEvent;  // the data were updated, for any reason

    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);  // as the service tells it
    void CopyFrom(const QV_Clan& told);               // takes over what a newer answer says about the same alliance
    void CopyMembersFrom(const List<QV_User>& list);  // an empty list changes nothing
    void Clear();  // empties the whole record, because the player has left the alliance

    bool IsValid() const { return !id.empty() && !name.empty() && privacy != ::ClanPrivacy::none; }
    bool IsFull() const { return memberCount >= memberMax; }
    bool CanBeDissolved() const { return memberCount <= memberMin; }

    void AddMember(Ptr<QV_User> user, ::ClanRole role);
    void RemoveMember(const std::string& userName);
    Ptr<QV_User> GetMember(const std::string& userName) const;
    bool HasMember(const std::string& userName) const { return bool(GetMember(userName)); }
    // Also finds a user who has left, as long as the feed has an entry of his.
    Ptr<QV_User> Recall(const std::string& userName) const;
    int GetCount(::ClanRole role) const;

    bool IsLockedByYou(const std::string& key) const;
    Ptr<QV_ClanLock> GetLock(const std::string& key) const;

private:
    void ReadAttributes(const engine::Json& attributes);
    void FindYou();
    void TakeIn(const Ptr<QV_User>& member);
};
