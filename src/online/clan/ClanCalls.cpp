/*
 * Builds the calls about alliances and applies their answers to the signed-in player. Own and
 * Where fill a call, Keep handles its answer and KeepRefusal its refusal. An answer may come after
 * the player has signed out or changed alliance, so the handlers compare the user or alliance in
 * the call with the present one before they touch the player's state. Where the local state may be
 * out of date, they ask the service for the profile, the alliance or its members again.
 */
#include "online/clan/ClanCalls.h"

#include <algorithm>

#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "online/backend/Ask.h"
#include "online/backend/OBException.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/backend/QV_SignedIn.h"
#include "online/backend/WireText.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/ClanMembership.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanInvites.h"
#include "online/clan/QV_ClanJoinRequests.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/OtherGames.h"

using S = QV_SignedIn;

ClanCall ClanCall::Own() { return {S::ClanId(), S::Me()}; }
// Checks for a valid player first, so without one the answer is false and Me() isn't compared.
static bool IsMe(const UserId& user) { return S::isPlayerValid() && SameFields(user, S::Me()); }

SearchClans SearchClans::Where(const TextMap& conditions) {
    SearchClans call;
    for (auto& [name, value] : conditions) call.query.push_back(QueryText(name, value));
    // Computer-run and deleted alliances are left out unless the caller names the condition:
    // {"npc": "True"} still gets deleted=False added.
    for (const char* name : {"npc", "deleted"})
        if (!conditions.contains(name)) call.query.push_back(QueryText(name, "False"));
    return call;
}

// An answer about an alliance that the player isn't in changes nothing here.
static void Follow(const QV_Clan& now) {
    if (S::isPlayerValid() && S::Player()->IsJoinedToClan(now.id)) S::Player()->InitializeClan(now);
}
void GetClanInfo::Keep(const Reply& now) const {
    Follow(*now);
    if (now->id == S::ClanId()) ClanMembership::OnClanInfoEvent();
}

template <class Call>
static Call WithAttributes(Call call, const TextMap& attributes) {
    static constexpr std::string_view ofService[] = {
        "name",         "description",  "image_url",        "membership",
        "npc",          "member_count", "min_member_count", "max_member_count",
        "join_credits", "join_taxes",   "activity_credits", "activity_taxes",
        "resources"};
    // Names in the list go to fields, all others to attributes: "name" is a field, "customData" an
    // attribute. A given value replaces the default already in the call.
    for (auto& [name, value] : attributes)
        (std::ranges::count(ofService, name) ? call.fields : call.attributes)[name] = value;
    return call;
}

CreateClan CreateClan::Own(const TextMap& attributes) {
    // The three attributes start out empty, so they are sent even if the caller gives none.
    return WithAttributes(CreateClan{S::Me(), {{"customData", ""}, {"extras", ""}, {"existingEventsData", ""}}, {}},
                          attributes);
}
void CreateClan::KeepRefusal(const OBException&) const {
    if (IsMe(owner)) AskService(GetProfile::Own());  // the player may already have an alliance, if an answer was lost
}
void CreateClan::Keep(const Reply& now) const {
    if (!IsMe(owner)) return;
    S::Player()->InitializeClan(*now);
    ClanMembership::Instance->Follow(true);
}

UpdateClan UpdateClan::Own(const TextMap& attributes) {
    UpdateClan call{ClanCall::Own()};
    // Sends the present values of these attributes along, so a call that changes only the name
    // still carries them. Values from the caller win.
    if (Ptr<QV_Clan> clan = S::Clan())
        call.attributes = {{"customData", clan->customData},
                           {"extras", clan->extras},
                           {"existingEventsData", PrintJson(clan->existingEventsData)}};
    return WithAttributes(std::move(call), attributes);
}
// Leaves fields empty, so Keep doesn't report alliance news for it.
UpdateClan UpdateClan::EventsData() {
    return {ClanCall::Own(), {{"existingEventsData", PrintJson(S::Clan()->existingEventsData)}}, {}};
}
void UpdateClan::Keep(const Reply& now) const {
    // Must come first, because the privacy tested below is read from the player's own alliance.
    Follow(*now);
    // If players don't join on request any more, the service has answered the waiting requests.
    if (clanId == S::ClanId() && S::Clan()->privacy != ::ClanPrivacy::closed) {
        // The senders of open requests are told before the list is emptied, since their names are
        // taken from it.
        for (auto& request : S::Clan()->requests->requestList)
            if (request->IsOpen()) OtherGames::OnMailbox(request->userName());
        S::Clan()->requests->Empty();
    }
    if (!fields.empty()) OtherGames::OnClanNews();
}

JoinClan JoinClan::Own(const QV_Clan& wanted, const std::string& inviteId) {
    const Ptr<QV_ClanInvites>& invites = S::Player()->clanInvites;
    // An invitation may offer a higher role. Without one, the player joins as a plain member.
    Ptr<QV_ClanInvite> invite = invites ? invites->GetInvite(inviteId) : nullptr;
    std::string role(engine::NameOf(invite ? invite->role : ClanRole::member));
    // The last value records whether the alliance seemed to have room; AskAfter needs it if the
    // service refuses.
    return {{wanted.id, S::Me()}, inviteId, role, wanted.owner ? wanted.owner->userName : "", !wanted.IsFull()};
}
void JoinClan::Keep(const Reply& now) const {
    if (!IsMe(user)) return;
    // If the request needn't wait for approval, the player is already in, and LookUp takes over.
    if (!now.Waits()) return ClanMembership::Instance->LookUp();
    // Notifies only the owner, because the player can't enter the members' chat room yet.
    OtherGames::OnMailbox(owner), OtherGames::OnJoinRequests(owner);
}
void JoinClan::KeepRefusal(const OBException& error) const {
    // Comes before the checks for the player, because it concerns only the alliance's counts.
    ResetClanRolesCounts::AskAfter(error, clanId, hasRoom);
    // The player is in an alliance that this game doesn't know of, perhaps because an answer was lost.
    const bool isIn = error.err_str == "E_GROUP_CLAN_MEMBERSHIP_INVALID";
    if (isIn && IsMe(user)) AskService(GetProfile::Own());
    // From here on only an expired invitation matters: the alliance's invitations are removed and
    // listeners are told.
    if (error.err_str != "E_GROUP_CLAN_INVITE_EXPIRED" || !IsMe(user) || !S::Player()->clanInvites) return;
    S::Player()->clanInvites->RemoveClanInvites(clanId);
    QV_ClanInvites::OnInvitesEvent({});
}

void ResetClanRolesCounts::AskAfter(const OBException& refusal, const std::string& clan, bool hasRoom) {
    constexpr int Full = -130003;
    const bool isFull = refusal.err_code == Full || refusal.err_str == "E_GROUP_MEMBERSHIP_FULL";
    // A refusal as full, though the alliance seemed to have room, suggests wrong counts at the
    // service. If it seemed full here too, nothing is reset.
    if (isFull && hasRoom && QV_ServerLayer::IsEnabledResetClanRolesCounts) AskService(ResetClanRolesCounts{clan});
}
void ResetClanRolesCounts::Keep(const Reply&) const {
    // Only the player's own alliance is kept here, so only its details and members are read again.
    if (clan != S::ClanId()) return;
    AskService(GetClanInfo{clan});
    AskService(GetClanMembers{clan});
}

void GetPendingClanInvites::Keep(const Reply& now) const {
    Log::Debug("Online", "{} invitations", now.size());
    if (!IsMe(user)) return;
    Ptr<QV_ClanInvites>& invites = S::Player()->clanInvites;
    // The list is created with the first answer; until then clanInvites may be null, which
    // JoinClan allows for.
    if (!invites) invites = Make<QV_ClanInvites>();
    QV_ClanInvites::OnInvitesEvent(invites->Follow(now));
}

void LeaveClan::Keep(const Reply&) const {
    if (!IsMe(user)) return;
    std::int64_t joined = S::Player()->clanJoinedTimeStamp;  // the clock may have been set back since the player joined
    // If the player joined at 1000 and the clock now says 900, the time of leaving is 1000, never
    // before the joining.
    ClanMembership::Instance->Left(clanId, std::max(GameClock::Seconds(), joined));
}
void DeleteClan::Keep(const Reply&) const {
    if (clanId == S::ClanId()) ClanMembership::Instance->End(clanId);
}
void ForceResetMembership::Keep(const Reply&) const {
    if (!IsMe(user) || clan != S::ClanId()) return;
    // Raised before End, while the player still has the alliance that is passed to the listeners.
    ClanMembership::OnClanResetEvent(*S::Clan());
    ClanMembership::Instance->End(clan);
    AskService(GetProfile::Own());  // the profile may name another alliance
}
