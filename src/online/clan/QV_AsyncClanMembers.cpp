#include "online/clan/QV_AsyncClanMembers.h"

#include <algorithm>

#include "core/GameClock.h"
#include "engine/scene/Time.h"
#include "online/backend/OBClan.h"
#include "online/backend/OBException.h"
#include "online/backend/OBUser.h"
#include "online/clan/QV_AsyncClan.h"
#include "online/clan/QV_AsyncClanActivities.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivities.h"
#include "online/clan/QV_ClanJoinRequests.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_Route.h"
#include "online/service/QV_SignedIn.h"

// ---- Asking ----

void QV_AsyncClanMembers::GetClanMembers(bool forced, Tag tag) {
    constexpr double Pause = 5;  // seconds until the list is asked for again, unless something has changed
    bool tooSoon = !forced && listedAt_ > 0 && Time::Unscaled() - listedAt_ < Pause;
    if (!MayAsk() || !Own() || tooSoon || !InitialCheck(tag)) return;
    listedAt_ = Time::Unscaled();
    Own()->Get_OBClan()->ListMembers(tag);
}
void QV_AsyncClanMembers::GetClanMembers(Ptr<QV_Clan> clan, Tag tag) {
    if (!MayAsk() || !clan || clan->id.empty()) return;
    if (Player()->IsJoinedToClan(clan->id)) return GetClanMembers(true, tag);
    if (InitialCheck(tag)) clan->Get_OBClan()->ListMembers(tag);
}

void QV_AsyncClanMembers::PromoteClanMember(Text userName, ::ClanRole newRole, Tag tag) {
    ChangeRole(&OBClan::PromoteMember, userName, newRole, tag);
}
void QV_AsyncClanMembers::DemoteClanMember(Text userName, ::ClanRole newRole, Tag tag) {
    ChangeRole(&OBClan::DemoteMember, userName, newRole, tag);
}
void QV_AsyncClanMembers::ChangeRole(void (OBClan::*change)(Ptr<OBUser>, Text, Tag), Text userName, ::ClanRole newRole,
                                     Tag tag) {
    Ptr<QV_User> member = MayAsk() && Own() ? Own()->GetMember(userName) : nullptr;
    if (!member || newRole == ::ClanRole::none || newRole == member->clanRole || !InitialCheck(tag)) return;
    (Own()->Get_OBClan().Get()->*change)(UserNamed(member->userName), std::string(engine::NameOf(newRole)), tag);
}

void QV_AsyncClanMembers::TransferClanOwnership(Text userName, ::ClanRole ownRoleThen, Tag tag) {
    Ptr<QV_User> member = MayAsk() && Own() && Player()->bIsClanOwner ? Own()->GetMember(userName) : nullptr;
    if (!member || Player()->IsMatched(userName) || !InitialCheck(tag)) return;
    ownRoleThen_ = ownRoleThen;
    std::string role = ownRoleThen == ::ClanRole::none ? "" : std::string(engine::NameOf(ownRoleThen));
    Own()->Get_OBClan()->TransferOwnership(UserNamed(member->userName), role, tag);
}
void QV_AsyncClanMembers::RemoveClanMember(Text userName, Tag tag) {
    if (MayAsk() && Own() && Own()->HasMember(userName) && InitialCheck(tag))
        Own()->Get_OBClan()->RemoveMember(UserNamed(userName), tag);
}

void QV_AsyncClanMembers::GetClanJoinRequests(Tag tag) {
    if (!MayAsk() || !Own() || Own()->requests->bIsBusy || !InitialCheck(tag)) return;
    Own()->requests->bIsBusy = true;
    Own()->Get_OBClan()->ListMembershipRequests(PlayerUser(), tag);
}

static OBClan::Requests ToBackend(const List<QV_ClanJoinRequest>& requests) {
    OBClan::Requests sent;
    for (auto& request : requests) sent.push_back(request->ToBackend());
    return sent;
}
void QV_AsyncClanMembers::RespondClanJoinRequests(::ClanRole acceptedRole, const List<QV_ClanJoinRequest>& accepted,
                                                  const List<QV_ClanJoinRequest>& rejected, Tag tag) {
    if (!MayAsk() || !Own() || (accepted.empty() && rejected.empty()) || !InitialCheck(tag)) return;
    accepted_ = accepted, rejected_ = rejected;
    bool namesRole = !accepted.empty() && acceptedRole != ::ClanRole::none;
    Own()->Get_OBClan()->UpdateMemberships(PlayerUser(), namesRole ? std::string(engine::NameOf(acceptedRole)) : "",
                                           ToBackend(accepted), ToBackend(rejected), tag);
}

void QV_AsyncClanMembers::SendClanInvites(const List<QV_User>& users, Tag tag) {
    if (!MayAsk() || !Own() || users.empty() || !InitialCheck(tag)) return;
    invited_ = users;
    OBClan::Users named;
    for (auto& user : users) named.push_back(UserNamed(user->userName));
    Own()->Get_OBClan()->SendInvites(PlayerUser(), named, tag);
}

void QV_AsyncClanMembers::SignedOut() {
    listedAt_ = 0;
    accepted_.clear(), rejected_.clear(), invited_.clear();
}
void QV_AsyncClanMembers::BrokenOff(const OBException& error, const QV_Route&) {
    if (error.path.ends_with("/members")) listedAt_ = 0;
    if (error.path.ends_with("/membership/requests") && Own()) Own()->requests->bIsBusy = false;
}

// ---- Answers ----

void QV_AsyncClanMembers::OnMembers(Ptr<OBClan> clan, const std::vector<OBClanMember>& members, Tag marked) {
    QV_Route route = QV_Route::Read(marked);
    OnSuccess(route.tag);
    if (!isPlayerValid()) return;
    bool isOwn = IsOwn(*clan);
    Ptr<QV_Clan> record = isOwn ? Own() : QV_Clan::Create(*clan);
    record->CopyMembersFrom(members);
    if (isOwn) {
        if (auto& known = PlayerUser()->clan) known->member_count = int(members.size());
        if (!record->HasMember(Player()->userName)) return QV_AsyncClan::Instance->DoubtMembership(route.tag);
        Player()->UpdateClanRole();
        QV_AsyncClan::Instance->NoteMembership();
    }
    OnClanListMembersSuccessEvent(record, record->members, route.tag);
    if (route.kind == QV_Route::Clan) QV_AsyncClan::OnClanInfoSuccessEvent(record, route.tag);
}

void QV_AsyncClanMembers::OnAnswered(const OBClan& clan, const std::vector<OBClanMembershipRequest>& failed) {
    if (!IsOwn(clan)) return;
    for (const List<QV_ClanJoinRequest>* answered : {&accepted_, &rejected_})
        for (auto& request : *answered) {
            request->bReplied = true;
            request->bAccepted = answered == &accepted_;
            if (std::ranges::count(failed, request->id, &OBClanMembershipRequest::request_id)) request->SetFailed();
            else if (request->bAccepted) Own()->AddMember(request->user, ::ClanRole::member);
        }
}

void QV_AsyncClanMembers::RosterChanged(Text toldUser) {
    if (!Own()) return;
    GetClanMembers(true, "");
    QV_AsyncClanActivities::Instance->FetchNextClanActivities("");
    TellOthers([&](QV_ChatHandler& chat) {
        chat.SendActivityRefresh();
        if (!toldUser.empty()) chat.SendNotificationRefresh(toldUser);
    });
}

void QV_AsyncClanMembers::Created() {
    using Events::Clan;
    Clan::OnClanMemberListRetrieved.Add(this, [this](Ptr<OBClan> clan, const std::vector<OBClanMember>& members,
                                                     Tag tag) { OnMembers(clan, members, tag); });
    Clan::OnClanMemberListFailed.Add(this, [this](const OBException& error, Tag marked) {
        QV_Route route = QV_Route::Read(marked);
        listedAt_ = 0;
        OnFaliure(error, route.tag);
        OnClanListMembersFailureEvent(error.err_code, error.err_str, route.tag);
        if (route.kind == QV_Route::Clan)
            QV_AsyncClan::OnClanInfoFailureEvent(error.err_code, error.err_str, route.tag);
    });

    auto roleChanged = [this](auto& told) {
        return [this, &told](Ptr<OBClan> clan, Ptr<OBUser> user, Text role, Tag tag) {
            OnSuccess(tag);
            Ptr<QV_User> member = IsOwn(*clan) ? Own()->GetMember(user->id) : nullptr;
            if (!member) return;
            member->clanRole = engine::ParseEnum<::ClanRole>(role, member->clanRole);
            told(member, tag);
            RosterChanged(member->userName);
        };
    };
    Clan::OnClanPromotionSucceeded.Add(this, roleChanged(OnClanPromotionSuccessEvent));
    Clan::OnClanDemotionSucceeded.Add(this, roleChanged(OnClanDemotionSuccessEvent));
    Forward(Clan::OnClanPromotionFailed, OnClanPromotionFailureEvent);
    Forward(Clan::OnClanDemotionFailed, OnClanDemotionFailureEvent);

    Clan::OnClanOwnershipTransferred.Add(this, [this](Ptr<OBClan> clan, Ptr<OBUser>, Ptr<OBUser> newOwner, Tag tag) {
        OnSuccess(tag);
        Ptr<QV_User> member = IsOwn(*clan) ? Own()->GetMember(newOwner->id) : nullptr;
        if (!member) return;
        member->clanRole = ::ClanRole::owner, member->bIsClanOwner = true;
        Own()->owner = member;
        if (auto& you = Own()->you) you->clanRole = ownRoleThen_, you->bIsClanOwner = false;
        Player()->UpdateClanRole();
        OnClanTransferOwnershipSuccessEvent(member, tag);
        RosterChanged(member->userName);
    });
    Forward(Clan::OnClanOwnershipTransferFailed, OnClanTransferOwnershipFailureEvent);

    Clan::OnClanMemberRemoved.Add(this, [this](Ptr<OBClan> clan, Ptr<OBUser>, Ptr<OBUser> user, Tag tag) {
        OnSuccess(tag);
        Ptr<QV_User> member = IsOwn(*clan) ? Own()->GetMember(user->id) : nullptr;
        if (!member) return;
        Own()->activities->RemoveGiftingActivities(member->userName, GameClock::Seconds());
        Own()->RemoveMember(member->userName);
        OnRemoveClanMemberSuccessEvent(member, tag);
        RosterChanged(member->userName);
    });
    Forward(Clan::OnClanMemberRemovalFailed, OnRemoveClanMemberFailureEvent);

    Clan::OnClanMembershipRequestsRetrieved.Add(
        this, [](Ptr<OBClan> clan, const std::vector<OBClanMembershipRequest>& requests, Tag tag) {
            OnSuccess(tag);
            if (!IsOwn(*clan)) return;
            QV_ClanJoinRequests& kept = *Own()->requests;
            List<QV_ClanJoinRequest> added;
            for (const OBClanMembershipRequest& request : requests) {
                if (Own()->HasMember(request.user->UserName())) continue;
                bool isNew = false;
                auto entry = kept.AddRequest(request, isNew);
                if (isNew) added.push_back(entry);
            }
            kept.lastTimeStamp = std::uint64_t(GameClock::Seconds()), kept.bIsBusy = false;
            OnClanListJoinRequestsSuccessEvent(Own()->requests, added, tag);
        });
    Clan::OnClanMembershipReqListingFailed.Add(this, [](const OBException&, Tag) {
        if (Own()) Own()->requests->bIsBusy = false;
    });
    Forward(Clan::OnClanMembershipReqListingFailed, OnClanListJoinRequestsFailureEvent);
    Clan::OnClanMembershipsUpdated.Add(
        this, [this](Ptr<OBUser>, Ptr<OBClan> clan, const std::vector<OBClanMembershipRequest>& failed, Tag tag) {
            OnAnswered(*clan, failed);
            OnSuccess(tag);
            if (!IsOwn(*clan)) return;
            auto accepted = std::exchange(accepted_, {}), rejected = std::exchange(rejected_, {});
            OnClanRespondJoinRequestsSuccessEvent(Own()->requests, accepted, rejected, tag);
            TellOthers([&](QV_ChatHandler& chat) {
                for (auto* answered : {&accepted, &rejected})
                    for (auto& request : *answered) chat.SendNotificationRefresh(request->userName());
            });
            if (!accepted.empty()) RosterChanged();
        });
    Forward(Clan::OnClanMembershipUpdateFailed, OnClanRespondJoinRequestsFailureEvent);

    Clan::OnClanInvitesSent.Add(this, [this](Ptr<OBUser>, Ptr<OBClan>, Tag tag) {
        OnSuccess(tag);
        auto invited = std::exchange(invited_, {});
        if (!isPlayerValid()) return;
        OnClanInviteSentSuccessEvent(invited, tag);
        TellOthers([&](QV_ChatHandler& chat) {
            for (auto& user : invited) chat.SendInvitesRefresh(user->userName);
        });
    });
    Forward(Clan::OnClanInvitesFailed, OnClanInviteSentFailureEvent);
    QV_AsyncChat::OnClanJoiningRequestRefresh.Add(this, [this] { GetClanJoinRequests(""); });
}
