#include "online/clan/ClanMemberCalls.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/backend/WireText.h"
#include "online/clan/ClanMembership.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanJoinRequests.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/OtherGames.h"

using S = QV_SignedIn;

static Ptr<QV_Clan> OwnClan(const std::string& id) { return id == S::ClanId() ? S::Clan() : nullptr; }

static void RosterChanged(const std::string& clanId, const std::vector<std::string>& concerned) {
    if (!OwnClan(clanId)) return;
    AskService(GetClanMembers{clanId});
    OtherGames::OnClanNews();
    for (const std::string& user : concerned) OtherGames::OnMailbox(user);
}

void GetClanMembers::Keep(const Reply& now) const {
    Ptr<QV_Clan> own = OwnClan(clanId);
    // Ignores a list from before the player joined, because it lacks the player. A newer one is on its way.
    if (!own || clanThen != clanId) return;
    own->CopyMembersFrom(now);
    if (!own->HasMember(S::Player()->userName)) {
        // The player may still be a member, under a new name.
        const std::string& account = S::Player()->ob_id;
        const bool isRenamed = !account.empty() && std::ranges::count(own->members, account, &QV_User::ob_id) > 0;
        return isRenamed ? AskService(GetProfile::Own()) : ClanMembership::Instance->CheckMembership();
    }
    ClanMembership::Instance->ConfirmMembership();
    S::Player()->UpdateClanRole();
    ClanMembership::Instance->NoteMembership();
    // If the leader is unknown or has left, fetches the player's profile, which names the new one.
    if (!own->owner || !own->HasMember(own->owner->userName)) AskService(GetProfile::Own());
    ClanMembership::OnClanMembersEvent();
}

void ClanMemberCall::Keep(const Done&) const { RosterChanged(clanId, {member.id}); }
void RemoveClanMember::Keep(const Done& done) const {
    Log::Debug("Online", "{} is no member any more", member.id);
    ClanMemberCall::Keep(done);
}
void TransferClanOwnership::Keep(const Reply& now) const {
    GetClanInfo{clanId}.Keep(now);
    RosterChanged(clanId, {member.id});
}

void GetClanJoinRequests::Keep(const Reply& now) const {
    Ptr<QV_Clan> own = OwnClan(clanId);
    if (!own) return;
    List<QV_ClanJoinRequest> open = now;
    std::erase_if(open, [&](auto& request) { return own->HasMember(request->userName()); });
    List<QV_ClanJoinRequest> gone = own->requests->requestList;
    std::erase_if(gone, [](auto& request) { return !request->IsOpen(); });
    const List<QV_ClanJoinRequest> added = own->requests->Follow(open);
    std::erase_if(gone, [](auto& request) { return request->IsOpen(); });
    ClanMembership::OnClanJoinRequestsEvent(added, gone);
}

void RespondClanJoinRequests::Keep(const Reply& now) const {
    Ptr<QV_Clan> own = OwnClan(clanId);
    if (!own) return;
    std::vector<std::string> answered;
    for (const Answer& answer : requests)
        for (auto& request : own->requests->requestList) {
            if (!std::ranges::count(answer.request_ids, request->id)) continue;
            request->bReplied = true, request->bAccepted = answer.accept;
            if (now.failed_requests && std::ranges::count(*now.failed_requests, request->id,
                                                          [](auto& failed) { return GuidDigits(failed.request_id); }))
                Log::Debug("Online", "the request {} wasn't {}", request->id, answer.accept ? "accepted" : "refused"),
                    request->SetFailed();
            else if (answer.accept) own->AddMember(request->user, engine::ParseEnum(role, ::ClanRole::member));
            answered.push_back(request->userName());
        }
    RosterChanged(clanId, answered);
    for (auto& member : own->members)
        if (member->clanRole == ::ClanRole::owner || member->clanRole == ::ClanRole::co_leader)
            OtherGames::OnJoinRequests(member->userName);
}

void RespondClanJoinRequests::KeepRefusal(const OBException& error) const {
    if (Ptr<QV_Clan> own = OwnClan(clanId)) ResetClanRolesCounts::AskAfter(error, clanId, !own->IsFull());
}

void SendClanInvites::Keep(const Reply&) const {
    for (const UserId& user : users) OtherGames::OnInvites(user.id);
}
