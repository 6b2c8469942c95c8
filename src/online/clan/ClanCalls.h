#pragma once
#include <cstdint>
#include <optional>

#include "online/backend/ServiceCall.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanInvites.h"
#include "online/records/SoundList.h"

struct OBException;

struct ClanCall {
    std::string clanId;
    UserId user;  // the caller
    FIELDS(clanId, user)
    static ClanCall Own();  // about the player's alliance, in the player's name
};

struct SearchClans {
    static constexpr ServiceCall Way{POST, "groups/clan/search"};
    struct Reply {
        List<QV_Clan> clans;
        std::int64_t total_count = -1;  // -1 if unknown
        FIELDS(clans, total_count)
    };
    Repeated query;
    int start = 0, limit = 20;
    FIELDS(query, start, limit)
    // A value may begin with > < >= <= = or ~= (contains): {"name", "~=wolf"}, {"member_count", "<50"}.
    static SearchClans Where(const TextMap& conditions);
};
struct GetClanInfo {
    static constexpr ServiceCall Way{GET, "groups/clan/{clanId}", "clan"};
    using Reply = Ptr<QV_Clan>;
    std::string clanId;
    FIELDS(clanId)
    void Keep(const Reply& now) const;
};

// `Own` takes both the service's own fields, such as "name", "description" and "membership", and the game's attributes.
struct CreateClan {
    static constexpr ServiceCall Way{POST, "groups/clan/user/{mode}/{id}/new", "clan"};
    using Reply = Ptr<QV_Clan>;
    UserId owner;
    TextObject attributes;
    TextMap fields;
    FIELDS(owner, attributes, fields)
    static CreateClan Own(const TextMap& attributes);
    void Keep(const Reply& now) const;
    void KeepRefusal(const OBException& error) const;
};
struct UpdateClan : ClanCall {
    static constexpr ServiceCall Way{POST, "groups/clan/{clanId}", "clan"};
    using Reply = Ptr<QV_Clan>;
    TextObject attributes;
    TextMap fields;
    FIELDS_OF(ClanCall, attributes, fields)
    static UpdateClan Own(const TextMap& attributes);  // attributes that aren't named stay as they are
    // Sends only the alliance's progress in live events, because a leader may just have changed the rest.
    static UpdateClan EventsData();
    void Keep(const Reply& now) const;
};
struct DeleteClanAttributes : ClanCall {
    static constexpr ServiceCall Way{POST, "groups/clan/{clanId}/attribs/delete"};
    using Reply = Done;
    Repeated attrib;
    FIELDS_OF(ClanCall, attrib)
};
struct DeleteClan : ClanCall {  // only the alliance's owner may delete it
    static constexpr ServiceCall Way{POST, "groups/clan/{clanId}/delete"};
    using Reply = Done;
    bool force = true;
    FIELDS_OF(ClanCall, force)
    void Keep(const Reply&) const;
};

// Without an invitation, an open alliance accepts the player at once, and a closed one when a leader agrees.
struct JoinClan : ClanCall {
    static constexpr ServiceCall Way{POST, "groups/clan/{clanId}/user/{mode}/{id}/join"};
    struct Reply {
        std::optional<bool> existing_member;
        std::optional<std::string> membership_request_id;
        FIELDS(existing_member, membership_request_id)
        bool Waits() const { return membership_request_id && !existing_member.value_or(false); }
    };
    std::string invite_id, role = "member";
    std::string owner;     // gets a notice if a leader has to accept the player
    bool hasRoom = false;  // the alliance isn't full, as far as this game knows
    FIELDS_SOME_OF(ClanCall, invite_id, role)
    static JoinClan Own(const QV_Clan& wanted, const std::string& inviteId = "");
    void Keep(const Reply& now) const;
    void KeepRefusal(const OBException& error) const;
};
// Makes the service count the members again, if it calls an alliance full that seems to have room.
struct ResetClanRolesCounts {
    static constexpr ServiceCall Way{POST, "groups/clan/roles/reset_counts"};
    using Reply = Done;
    std::string clan;
    FIELDS(clan)
    static void AskAfter(const OBException& refusal, const std::string& clan, bool hasRoom);
    void Keep(const Reply&) const;
};
struct GetPendingClanInvites {
    static constexpr ServiceCall Way{
        .type = GET, .path = "groups/clan/user/{mode}/{id}/invites", .answer = "clan_invites", .inBackground = true};
    using Reply = SoundList<QV_ClanInvite>;
    static constexpr bool NullIsEmpty = true;
    UserId user;
    FIELDS(user)
    void Keep(const Reply& now) const;
};
struct LeaveClan : ClanCall {
    static constexpr ServiceCall Way{POST, "groups/clan/{clanId}/user/{mode}/{id}/leave"};
    using Reply = Done;
    void Keep(const Reply&) const;
};
// Ends the player's membership, after the service has contradicted itself about it.
struct ForceResetMembership {
    static constexpr ServiceCall Way{POST, "groups/clan/force_reset_membership"};
    using Reply = Done;
    UserId user;
    std::string clan;
    FIELDS(user, clan)
    void Keep(const Reply&) const;
};
