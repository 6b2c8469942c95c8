#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "online/backend/BackendEvent.h"
#include "online/backend/ServiceCall.h"

namespace engine {
class Json;
}
class OBUser;
struct OBActivityRecord;
struct OBClanMembershipRequest;
struct OBGroupInvite;

// What members of one role may do.
struct OBClanRole {
    std::string name, description;
    std::vector<std::string> perms;
    static OBClanRole Read(const engine::Json& data);
};
struct OBClanMember {
    Ptr<OBUser> user;
    std::string role;  // "owner" for the owner, whatever else the service calls him
    static OBClanMember Read(const engine::Json& data);
};

// An alliance as the service describes it: the player's own, one of a list, one that invites. Answers change it in
// place, so everybody who holds it sees them. Its calls return at once; outcomes come as the events
// below, with the tag.
class OBClan : public std::enable_shared_from_this<OBClan> {
public:
    using Texts = OrderedMap<std::string, std::string>;
    using Amounts = ::Amounts;
    using Users = std::vector<Ptr<OBUser>>;
    using Requests = std::vector<OBClanMembershipRequest>;

    explicit OBClan(std::string_view id = "");          // any form of an identifier; what is none throws
    static Ptr<OBClan> Read(const engine::Json& data);  // throws without an id
    void Update(const engine::Json& data);              // what it does not name stays
    Ptr<OBClan> Self() { return Ptr<OBClan>(shared_from_this()); }

    std::string id;  // 32 digits
    std::string name, description, image_url;
    std::string membership;       // "open", "invite" or "closed"
    std::int64_t created_on = 0;  // seconds since 1970
    Texts attributes;             // whatever else the game keeps with it; what is no text, as JSON
    Amounts scores, currencies;
    bool npc = false, deleted = false;
    int member_count = 0, min_member_count = 0, max_member_count = 0;
    Ptr<OBUser> owner;
    OBClanRole member_role;  // of the user whose record it came with

    // --- founding, finding
    // Members of `attributes` go out as they are: "name", "description", "membership", ..., and "attributes" for the
    // rest.
    static void Create(Ptr<OBUser> owner, const engine::Json& attributes, const std::string& tag);
    // A value may begin with > < >= <= = or ~= (contains).
    static void Search(const Texts& queries, int start, std::optional<int> limit, const std::string& tag);
    static void ListClanInvites(Ptr<OBUser> user, const std::string& tag);
    void GetDetails(const std::string& tag);

    // --- membership
    void Join(Ptr<OBUser> user, const std::string& inviteId, const std::string& role, const std::string& tag);
    void Leave(Ptr<OBUser> user, const std::string& tag);
    void ListMembers(const std::string& tag);
    void ListMembershipRequests(Ptr<OBUser> member, const std::string& tag);
    void UpdateMemberships(Ptr<OBUser> member, const std::string& acceptedRole, const Requests& accepted,
                           const Requests& rejected, const std::string& tag);
    void SendInvites(Ptr<OBUser> member, const Users& invited, const std::string& tag);
    void ForceResetMembership(Ptr<OBUser> user, const std::string& tag);

    // --- administration: the service checks what the signed-in player may do
    void RemoveMember(Ptr<OBUser> member, const std::string& tag);
    void PromoteMember(Ptr<OBUser> member, const std::string& newRole, const std::string& tag);
    void DemoteMember(Ptr<OBUser> member, const std::string& newRole, const std::string& tag);
    void TransferOwnership(Ptr<OBUser> newOwner, const std::string& oldOwnersRole, const std::string& tag);
    void Delete(Ptr<OBUser> user, bool force, const std::string& tag);
    void UpdateAttributes(Ptr<OBUser> user, const engine::Json& attributes, bool replaceAll, const std::string& tag);
    void DeleteAttrs(Ptr<OBUser> user, const std::vector<std::string>& names, const std::string& tag);

    // --- what happened in it
    void FetchActivities(std::int64_t since, int start, int limit, const std::string& tag);  // since 0: all
    void PostActivity(Ptr<OBUser> user, const std::string& type, const engine::Json& extraData, const std::string& tag);
};

// Dates are seconds since 1970; an expiry of 0 is none.
struct OBClanMembershipRequest {
    std::string request_id;
    Ptr<OBUser> user;
    std::int64_t expires_on = 0;
    bool failed = false;  // the service refused to act on it
    static OBClanMembershipRequest Read(const engine::Json& data);
};
struct OBGroupInvite {
    std::string id;
    std::int64_t sent_on = 0, expires_on = 0;
    Ptr<OBClan> clan;
    std::string role;  // that it offers
    static OBGroupInvite Read(const engine::Json& data);
};

// Something that happened in an alliance.
struct OBActivityRecord {
    std::string id, activity_type;
    Ptr<OBUser> creator;
    std::shared_ptr<const engine::Json> extra_data;  // never none
    std::int64_t creation_ts = 0;                    // seconds since 1970
    static OBActivityRecord Read(const engine::Json& data);
};

namespace Events {
struct Clan {
    static inline Answer<Ptr<OBUser> /*owner*/, Ptr<OBClan>> OnClanCreated;
    static inline Answer<Ptr<OBClan>> OnClanDetailsRetrieved, OnClanAttrsDeleted;
    static inline Answer<const std::vector<Ptr<OBClan>>&, std::int64_t /*in all, or -1*/> OnClanSearchCompleted;
    static inline Answer<Ptr<OBUser>, Ptr<OBClan>, const std::string& /*request that waits, or none*/,
                         bool /*was a member already*/>
        OnClanJoined;
    static inline Answer<Ptr<OBUser>, Ptr<OBClan>> OnClanLeft, OnClanReset;
    static inline Answer<Ptr<OBClan>, const std::vector<OBClanMember>&> OnClanMemberListRetrieved;
    static inline Answer<Ptr<OBUser>, const std::vector<OBGroupInvite>&> OnClanInvitesRetrieved;
    static inline Answer<Ptr<OBUser> /*by*/, Ptr<OBClan>> OnClanInvitesSent, OnClanDeleted, OnClanUpdated,
        OnClanActivityPosted;
    static inline Answer<Ptr<OBClan>, const std::vector<OBClanMembershipRequest>&> OnClanMembershipRequestsRetrieved;
    static inline Answer<Ptr<OBUser> /*by*/, Ptr<OBClan>, const std::vector<OBClanMembershipRequest>& /*that failed*/>
        OnClanMembershipsUpdated;
    static inline Answer<Ptr<OBClan>, Ptr<OBUser> /*by*/, Ptr<OBUser>> OnClanMemberRemoved;
    static inline Answer<Ptr<OBClan>, Ptr<OBUser>, const std::string& /*new role*/> OnClanPromotionSucceeded,
        OnClanDemotionSucceeded;
    static inline Answer<Ptr<OBClan>, Ptr<OBUser> /*old*/, Ptr<OBUser> /*new*/> OnClanOwnershipTransferred;
    static inline Answer<Ptr<OBClan>, const std::vector<OBActivityRecord>&> OnClanActivityFeedRetrieved;
    static inline Refusal OnClanCreationFailed, OnClanDetailsFailed, OnClanSearchFailed, OnClanJoinFailed,
        OnClanLeaveFailed, OnClanResetFailed, OnClanMemberListFailed, OnClanInviteListFailed, OnClanInvitesFailed,
        OnClanMembershipReqListingFailed, OnClanMembershipUpdateFailed, OnClanMemberRemovalFailed,
        OnClanPromotionFailed, OnClanDemotionFailed, OnClanOwnershipTransferFailed, OnClanDeletionFailed,
        OnClanUpdateFailed, OnClanAttrsDeletionFailed, OnClanActivityFeedFailed, OnClanActivityPostFailed;
};
}  // namespace Events
