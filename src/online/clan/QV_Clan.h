#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Dates.h"
#include "online/records/QV_Types.h"

namespace engine {
class Json;
class JsonReader;
struct JsonNode;
}  // namespace engine
class OBClan;
class OBUser;
class QV_ClanActivities;
class QV_ClanJoinRequests;
class QV_ClanLock;
class QV_ClanLocks;
class QV_ClanPerformanceRewards;
class QV_ClanProfileScores;
class QV_ClanWallet;
class QV_User;
struct OBClanMember;

// An alliance as the game sees it: the player's own, or one that was found, that invites, that stands on a board. The
// online service fills the own one and keeps it current; of others only the texts and counts are known, and the members
// once they were asked for. The records that it owns are never none.
class QV_Clan : public std::enable_shared_from_this<QV_Clan> {
public:
    static constexpr int MAX_COLEADER = 3;

    QV_Clan();
    ~QV_Clan();
    QV_Clan(const QV_Clan&) = delete;

    std::string id, name;
    std::string tag, description, country;
    std::string picUrl;  // of its badge
    ::ClanPrivacy privacy = ::ClanPrivacy::none;
    std::string customData, extras;  // packed by the alliance's own features
    TextMap existingEventsData;      // how far the alliance is in each live event
    DateTime creationTime;
    int memberMin = 0, memberMax = 0, memberCount = 0;
    bool bIsBot = false, IsDeleted = false;
    Ptr<QV_User> owner;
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
    TextMap savedData;  // that all members share

    static Ptr<QV_Clan> Create(const OBClan& clan);
    static Ptr<QV_Clan> Create(const std::string& id, const std::string& name, ::ClanPrivacy privacy);  // or none
    Ptr<OBClan> Get_OBClan();  // to ask the service with
    void CopyFrom(const OBClan& clan);
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);  // as the service tells it
    void CopyMembersFrom(const std::vector<OBClanMember>& list);  // an empty list changes nothing
    void Clear();                                                 // it is the player's no longer

    bool IsValid() const { return !id.empty() && !name.empty() && privacy != ::ClanPrivacy::none; }
    bool IsFull() const { return memberCount >= memberMax; }
    bool CanBeDissolved() const { return memberCount <= memberMin; }

    void AddMember(Ptr<QV_User> user, ::ClanRole role);
    void RemoveMember(const std::string& userName);
    Ptr<QV_User> GetMember(const std::string& userName) const;
    bool HasMember(const std::string& userName) const { return bool(GetMember(userName)); }
    int GetCount(::ClanRole role) const;

    // What members and features keep with the alliance, by name; everybody sees it. Changes go to the service, which
    // answers with the whole alliance.
    const TextMap& CustomAttributes() const { return customAttributes_; }
    std::string GetCustomAttrib(const std::string& name) const;
    void UpdateCustomAttributes(const TextMap& attributes, const std::string& tag);
    void DeleteCustomAttributes(const std::vector<std::string>& names, const std::string& tag);
    // What OBClan::Create and UpdateAttributes take: what the service knows by name, and "attributes" with the rest.
    static engine::Json PopulateClanAttribs(const TextMap& attributes);

    bool IsLockedByYou(const std::string& key) const;
    Ptr<QV_ClanLock> GetLock(const std::string& key) const;

private:
    void CopyAttributes(const OBClan& clan);
    void FindYou(const OBClan& clan);
    void TakeIn(const Ptr<QV_User>& member);
    Ptr<OBClan> obClan_;
    TextMap customAttributes_;
};
