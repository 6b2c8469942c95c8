#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Dates.h"
#include "engine/base/Event.h"
#include "engine/base/Fields.h"
#include "engine/base/JsonForward.h"
#include "online/records/QV_Types.h"
#include "online/records/ScoreValues.h"

class QV_ClanActivities;
class QV_ClanJoinRequests;
class QV_ClanLock;
class QV_ClanLocks;
class QV_ClanPerformanceRewards;
class QV_ClanProfileScores;
class QV_ClanWallet;
class QV_User;

struct ClanDetails {
    std::string id, name, tag, description, country;
    std::string picUrl;
    ::ClanPrivacy privacy = ::ClanPrivacy::none;
    std::string customData, extras;  // texts in which parts of the game keep data of the alliance
    TextMap existingEventsData;      // the alliance's progress in each live event
    TextMap customAttributes;        // attributes that members have added, by name
    DateTime creationTime;
    int memberMin = 0, memberMax = 0, memberCount = 0;
    bool bIsBot = false, IsDeleted = false;
    Ptr<QV_User> owner;
    // These fields are read from each answer of the service. If an answer leaves one out, it keeps its old value.
    FIELDS_SOME(name, description, CALLED(image_url) picUrl, CALLED(attributes.tag) tag,
                CALLED(attributes.customData) customData, CALLED(attributes.extras) extras,
                CALLED(min_member_count) memberMin, CALLED(max_member_count) memberMax,
                CALLED(member_count) memberCount, CALLED(npc) bIsBot, CALLED(deleted) IsDeleted, owner)

    ::ClanRole tellersRole = ::ClanRole::none;
    ScoreValues toldScores;
    bool tellsEvents = false;
    bool tellsCountry = false;  // the answer had the country, which may be empty
    bool tellsAttributes = false;
};

// An alliance. Only the player's own is kept up to date.
class QV_Clan : public ClanDetails {
public:
    static constexpr int MAX_COLEADER = 3;

    QV_Clan();
    ~QV_Clan();
    QV_Clan(const QV_Clan&) = delete;

    List<QV_User> members;
    std::int64_t MembersRefreshTimestamp = 0;  // when the members were last fetched, in seconds since 1970

    const Ptr<QV_ClanProfileScores> profileScores;
    const Ptr<QV_ClanWallet> wallet;

    // The following fields are only used for the player's own alliance.
    Ptr<QV_User> you;
    const Ptr<QV_ClanJoinRequests> requests;
    const Ptr<QV_ClanActivities> activities;
    const Ptr<QV_ClanLocks> locks;
    const Ptr<QV_ClanPerformanceRewards> rewards;
    TextMap savedData;
    bool isDataKnown = false;
    static inline Event<const QV_Clan&> OnSavedDataEvent;

    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
    void CopyFrom(const QV_Clan& told);               // keeps the old values of everything that `told` leaves out
    void CopyMembersFrom(const List<QV_User>& list);  // an empty list changes nothing
    void Clear();

    bool IsValid() const { return !id.empty() && !name.empty() && privacy != ::ClanPrivacy::none; }
    bool IsFull() const { return memberCount >= memberMax; }
    bool CanBeDissolved() const { return memberCount <= memberMin; }

    void AddMember(Ptr<QV_User> user, ::ClanRole role);
    void RemoveMember(const std::string& userName);
    Ptr<QV_User> GetMember(const std::string& userName) const;
    bool HasMember(const std::string& userName) const { return bool(GetMember(userName)); }
    // Finds a member, or a user who has left, as long as the feed has an entry of that user.
    Ptr<QV_User> Recall(const std::string& userName) const;
    int GetCount(::ClanRole role) const;

    bool IsLockedByYou(const std::string& key) const;
    Ptr<QV_ClanLock> GetLock(const std::string& key) const;

private:
    void ReadAttributes(const engine::Json& attributes);
    void FindYou();
    void TakeIn(const Ptr<QV_User>& member);
};
