#pragma once
#include <vector>

#include "online/clan/ClanCalls.h"
#include "online/clan/QV_ClanJoinRequests.h"
#include "online/records/QV_User.h"
#include "online/records/SoundList.h"
#include "online/service/QV_SignedIn.h"

// What can be asked about an alliance's members, and what those who lead it may do with them, with requests and
// invitations. The record of the player's alliance follows, and the other members' games hear of it.

// Also asked twice within seconds: each time because something has just changed, which the first answer may lack.
struct GetClanMembers {
    static constexpr ServiceCall Way{GET, "groups/clan/{clanId}/members", "members"};
    using Reply = SoundList<QV_User>;
    GetClanMembers() = default;  // as with GetProfile
    GetClanMembers(std::string clan) : clanId(std::move(clan)), clanThen(QV_SignedIn::ClanId()) {}
    std::string clanId;
    FIELDS_SOME(clanId)
    std::string clanThen;  // the player's own when he asked
    void Keep(const Reply& now) const;
};

// ---- roles ----

// The same in all alliances, the highest first. The game has them as ::ClanRole and needn't ask: whether a role allows
// something is up to the service.
struct GetClanRoles {
    static constexpr ServiceCall Way{GET, "groups/clan/roles", "roles"};
    struct Role {
        std::string name, description;
        std::vector<std::string> perms;  // what it allows: "invite", "kick"
        TextMap conditions;
        FIELDS(name, description, perms, conditions)
    };
    using Reply = std::vector<Role>;
    FIELDS_SOME()
};
struct ClanMemberCall : ClanCall {
    using Reply = Done;
    OtherUser member;
    FIELDS_OF(ClanCall, member)
    void Keep(const Done&) const;
};
struct PromoteClanMember : ClanMemberCall {
    static constexpr ServiceCall Way{POST, "groups/clan/{clanId}/{mode}/{id}/promote"};
    std::string target_role;
    FIELDS_OF(ClanMemberCall, target_role)
};
struct DemoteClanMember : ClanMemberCall {
    static constexpr ServiceCall Way{POST, "groups/clan/{clanId}/{mode}/{id}/demote"};
    std::string target_role;
    FIELDS_OF(ClanMemberCall, target_role)
};
struct TransferClanOwnership : ClanMemberCall {
    static constexpr ServiceCall Way{POST, "groups/clan/{clanId}/{mode}/{id}/ownership/transfer", "clan"};
    using Reply = Ptr<QV_Clan>;
    std::string new_role;  // of the owner, from then on
    FIELDS_OF(ClanMemberCall, new_role)
    void Keep(const Reply& now) const;
};
struct RemoveClanMember : ClanMemberCall {
    static constexpr ServiceCall Way{POST, "groups/clan/{clanId}/user/{mode}/{id}/remove"};
    void Keep(const Done& done) const;
};

// ---- who wants to come, and who is asked to ----

struct GetClanTrail {  // in which alliances somebody has been, the newest first
    static constexpr ServiceCall Way{
        .type = POST, .path = "groups/clan/user/{mode}/{id}/history", .answer = "events", .isAside = true};
    struct Event {
        std::string group_type, group_id, evt, evt_time;
        TextMap evt_data;  // "clan_name"
        FIELDS(group_type, group_id, evt, evt_time, evt_data)
    };
    using Reply = std::vector<Event>;
    UserId about;
    std::string clan_id, evt;  // only that alliance, only "joined" or "left"; empty: all
    int start = 0, limit = 10;
    FIELDS(about, clan_id, evt, start, limit)
};
struct GetClanJoinRequests : ClanCall {  // also asked twice at once, as GetClanMembers
    static constexpr ServiceCall Way{GET, "groups/clan/{clanId}/membership/requests", "membership_requests"};
    using Reply = SoundList<QV_ClanJoinRequest>;
    void Keep(const Reply& now) const;
};
struct RespondClanJoinRequests : ClanCall {
    static constexpr ServiceCall Way{POST, "groups/clan/{clanId}/membership/requests"};
    struct Answer {
        bool accept = false;
        std::vector<std::string> request_ids;
        FIELDS(accept, request_ids)
    };
    struct Failed {
        std::string request_id;
        FIELDS(request_id)
    };
    struct Reply {
        std::optional<std::vector<Failed>> failed_requests;
        FIELDS(failed_requests)
    };
    std::vector<Answer> requests;
    std::string role;  // of those who come in; empty: as the service likes
    FIELDS_OF(ClanCall, requests, role)
    void Keep(const Reply& now) const;
    void KeepRefusal(const OBException& error) const;
};
struct SendClanInvites : ClanCall {
    static constexpr ServiceCall Way{POST, "groups/clan/{clanId}/invites"};
    using Reply = Done;
    std::vector<UserId> users;
    FIELDS_OF(ClanCall, users)
    void Keep(const Reply&) const;
};
