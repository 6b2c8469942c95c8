#pragma once
#include <cstdint>
#include <optional>

#include "online/backend/ServiceCall.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanInvites.h"
#include "online/records/SoundList.h"

struct OBException;

// What can be asked about alliances: to find one, to found one or join it, to change it and to leave. The player's own
// record and his membership follow.

struct ClanCall {
    std::string clanId;
    UserId user;  // who asks
    FIELDS(clanId, user)
    static ClanCall Own();  // about the player's alliance, in his name
};

struct SearchClans {
    static constexpr ServiceCall Way{POST, "groups/clan/search"};
    struct Reply {
        List<QV_Clan> clans;
        std::int64_t total_count = -1;  // -1: the service doesn't tell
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

// The service's own fields are "name", "description", "membership", "min_member_count" and the like; attributes are the
// game's. `Own` takes both. Attributes that begin with "_custom_" may be changed by every member.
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
    static UpdateClan Own(const TextMap& attributes);  // those that are not named stay
    // How far it is in live events, and nothing else: a leader may have changed the rest just now.
    static UpdateClan EventsData();
    void Keep(const Reply& now) const;
};
// For what members note there under "_custom_". The game itself notes nothing: what they gave stands in the treasury's
// book, which forgets by itself.
struct DeleteClanAttributes : ClanCall {
    static constexpr ServiceCall Way{POST, "groups/clan/{clanId}/attribs/delete"};
    using Reply = Done;
    Repeated attrib;
    FIELDS_OF(ClanCall, attrib)
};
struct DeleteClan : ClanCall {  // its owner may
    static constexpr ServiceCall Way{POST, "groups/clan/{clanId}/delete"};
    using Reply = Done;
    bool force = true;
    FIELDS_OF(ClanCall, force)
    void Keep(const Reply&) const;
};

// An open alliance takes the player in at once, a closed one after a member's answer, any other by invitation only. He
// may ask at each: what he has read of it may be old, and an invitation may be on its way to him.
struct JoinClan : ClanCall {
    static constexpr ServiceCall Way{POST, "groups/clan/{clanId}/user/{mode}/{id}/join"};
    struct Reply {
        std::optional<bool> existing_member;               // the player was in already
        std::optional<std::string> membership_request_id;  // a member has to let the player in
        FIELDS(existing_member, membership_request_id)
        bool Waits() const { return membership_request_id && !existing_member.value_or(false); }
    };
    std::string invite_id, role = "member";
    std::string owner;     // hears of it when somebody has to let the player in; the service knows him
    bool hasRoom = false;  // by what the player has read
    FIELDS_SOME_OF(ClanCall, invite_id, role)
    static JoinClan Own(const QV_Clan& wanted, const std::string& inviteId = "");
    void Keep(const Reply& now) const;
    void KeepRefusal(const OBException& error) const;
};
// Asked for when the service calls an alliance full that has room: it counts its members by role. That needs no lock,
// which only a member could take: counting twice does no harm.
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
        .type = GET, .path = "groups/clan/user/{mode}/{id}/invites", .answer = "clan_invites", .isAside = true};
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
// Takes the player out, whatever the service's own records say of him.
struct ForceResetMembership {
    static constexpr ServiceCall Way{POST, "groups/clan/force_reset_membership"};
    using Reply = Done;
    UserId user;
    std::string clan;
    FIELDS(user, clan)
    void Keep(const Reply&) const;
};
