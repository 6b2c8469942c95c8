#pragma once
#include <vector>

#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/QV_ClanJoinRequests.h"
#include "online/records/QV_User.h"
#include "online/records/SoundList.h"

struct GetClanMembers {
    static constexpr ServiceCall Way{GET, "groups/clan/{clanId}/members", "members"};
    using Reply = SoundList<QV_User>;
    GetClanMembers() = default;
    GetClanMembers(std::string clan) : clanId(std::move(clan)), clanThen(QV_SignedIn::ClanId()) {}
    std::string clanId;
    FIELDS_SOME(clanId)
    std::string clanThen;  // the player's alliance at the time of the request
    void Keep(const Reply& now) const;
};

// The roles, the highest first. They are the same in all alliances.
struct GetClanRoles {
    static constexpr ServiceCall Way{GET, "groups/clan/roles", "roles"};
    struct Role {
        std::string name, description;
        std::vector<std::string> perms;  // what the role may do: "invite", "kick"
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
    std::string new_role;  // role of the former owner from now on
    FIELDS_OF(ClanMemberCall, new_role)
    void Keep(const Reply& now) const;
};
struct RemoveClanMember : ClanMemberCall {
    static constexpr ServiceCall Way{POST, "groups/clan/{clanId}/user/{mode}/{id}/remove"};
    void Keep(const Done& done) const;
};

struct GetClanTrail {  // when a user has joined and left alliances, the latest first
    static constexpr ServiceCall Way{
        .type = POST, .path = "groups/clan/user/{mode}/{id}/history", .answer = "events", .inBackground = true};
    struct Event {
        std::string group_type, group_id, evt, evt_time;
        TextMap evt_data;  // "clan_name": the alliance's name when the user joined or left it
        FIELDS(group_type, group_id, evt, evt_time, evt_data)
    };
    using Reply = std::vector<Event>;
    UserId about;
    std::string clan_id, evt;  // only events of this alliance, and only "joined" or "left"; empty: all
    int start = 0, limit = 10;
    FIELDS(about, clan_id, evt, start, limit)
};
struct GetClanJoinRequests : ClanCall {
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
    std::string role;  // role of the accepted players; empty: the service chooses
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
