// How what the player asked of his alliance ended, told to the screens; and what others did, told to him.
#include <cmath>

#include "alliance/AllianceManager.h"
#include "alliance/AsyncAlliance.h"
#include "app/GameManager.h"
#include "config/Localization.h"
#include "online/clan/QV_AsyncClan.h"
#include "online/clan/QV_AsyncClanActivities.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_AsyncClanMembers.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivity.h"
#include "online/clan/QV_ClanInvites.h"
#include "online/clan/QV_ClanJoinRequests.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/clan/QV_ClanWallet.h"
#include "online/frontend/AsyncGameManager.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "online/records/ScoreCalls.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncProfiles.h"
#include "save/PlayerProfileData.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelNotificationEvents.h"

using S = QV_AsyncMultiplayer;
using Text = const std::string&;
using API = AsyncAlliance::AllianceAPIs;

namespace {

void Tell(API api, Text name, Text tag, bool isSilent = false) {
    AllianceServerRespond answer{.apiType = api, .isSuccess = true, .tag = tag, .name = name};
    answer.isSilent = isSilent;
    AsyncAlliance::AllianceServerResponseEvent(answer);
}
auto Refuse(API api) {
    return [api](int code, Text error, Text tag) {
        AllianceServerRespond answer{.apiType = api, .tag = tag, .errorCode = code, .error = error};
        AsyncAlliance::AllianceServerResponseEvent(answer);
    };
}
auto RefuseWithDetails(API api) {
    return [api](int code, Text error, std::shared_ptr<const engine::Json> details, Text tag) {
        AllianceServerRespond answer{
            .apiType = api, .tag = tag, .errorCode = code, .error = error, .details = std::move(details)};
        AsyncAlliance::AllianceServerResponseEvent(answer);
    };
}

void Toast(Text text, float seconds = 1.75f) { PanelNotificationEvents::AddMessage("", text, seconds, 0); }
std::string NameOf(const QV_User& user) { return AsyncGameManager::GetUserName(user); }
void Changed() { AsyncAlliance::OnAllianceChangedEvent(); }

}  // namespace

// ---- Into an alliance, and out of it ----

void AllianceManager::ListenToMembership() {
    using Clan = QV_AsyncClan;
    Clan::OnPlayerJoinedClanEvent.Add(this, [this](auto&&...) { ResetRequestsInvites(), Changed(); });
    Clan::OnPlayerLeftClanEvent.Add(this, [this](Text name, Text, Text) {
        leftName_ = name;
        ForgetAction();
        GameManager::Instance->MyPlayerProfileData()->SetAllianceLoyaltyEarnedForAlliance(0);
        Changed();
    });
    Clan::OnCreateClanSuccessEvent.Add(this, [](Ptr<QV_Clan> clan, Text tag) {
        if (clan) Tell(API::Create, clan->name, tag);
    });
    Clan::OnCreateClanFailureEvent.Add(
        this, [](int code, Text error, std::shared_ptr<const engine::Json> details, Text tag) {
            if (error != "E_GROUP_CLAN_PERMISSION_DENIED")
                return RefuseWithDetails(API::Create)(code, error, details, tag);
            QV_AsyncProfiles::Instance->GetProfile("", tag);  // he may have one: an answer was lost
            Tell(API::Create, "", tag, true);
        });
    Clan::OnClanJoinRequestSuccessEvent.Add(this, [this](Ptr<QV_Clan> clan, bool mustWait, Text tag) {
        if (mustWait) AttemptAddJoinRequest(clan->id);
        Tell(API::JoinRequest, clan->name, tag, !mustWait);
    });
    Clan::OnClanJoinRequestFailureEvent.Add(this, Refuse(API::JoinRequest));
    Clan::OnClanJoinRequestRejected.Add(this, [this](Ptr<QV_Clan> clan) {
        Toast(Localize("k_DD_JOINREQUEST_REJECTED", clan->name));
        if (AttemptRemoveJoinRequest(clan->id)) Changed();
    });
    Clan::OnGetPendingClanInvitesSuccessEvent.Add(this, [this](Ptr<QV_ClanInvites> invites, auto&&...) {
        const QV_Player& player = *S::Instance->player;
        if (ReceiveInvites() && player.profileScores->x8 != invites->PendingReplies())
            SendProfileScores({{"x8", std::to_string(invites->PendingReplies())}});
    });
    Clan::OnClanAutoJoinedSuccessEvent.Add(this, [](Ptr<QV_Clan> clan, Text tag) {
        Toast(Localize("k_DD_JOINREQUEST", clan->name));
        Tell(API::AutoJoined, clan->name, tag, true);
    });

    Clan::OnLeaveClanSuccessEvent.Add(this, [this](Text tag) {
        Tell(API::LeaveClan, leftName_, tag, !InviteID.empty());
        const Ptr<QV_ClanInvites>& invites = S::Instance->player->clanInvites;
        Ptr<QV_ClanInvite> invite = invites ? invites->GetInvite(std::exchange(InviteID, "")) : nullptr;
        if (invite)
            QV_AsyncClan::Instance->SendClanJoinRequest(invite->clan, ::ClanRole::member, invite->inviteID, tag);
    });
    Clan::OnLeaveClanFailureEvent.Add(this, [this](int, Text, Text) { InviteID.clear(); });
    Clan::OnLeaveClanFailureEvent.Add(this, Refuse(API::LeaveClan));
    Clan::OnDeleteClanSuccessEvent.Add(
        this, [this](Text name, Text, Text tag) { Tell(API::DeleteClan, name, tag, !InviteID.empty()); });
    Clan::OnDeleteClanFailureEvent.Add(this, Refuse(API::DeleteClan));
    Clan::OnClanDissolvedEvent.Add(this, [](Text name, Text, Text owner) {
        if (!S::IsMatched(owner, S::userName)) Toast(Localize("k_DD_ALLIANCE_DISSOLVED", name), 3);
    });
    QV_AsyncClanMembers::OnClanMemberKickedEvent.Add(this, [this](Text clanName, Text clanId, Text user, Text by) {
        if (S::IsMatched(user, S::userName)) OnKicked(clanName, clanId, by);
    });
}

void AllianceManager::OnKicked(Text clanName, Text clanId, Text by) {
    std::string text = Localize("k_DD_KICKED_YOU_NO_USER", by, clanName);
    GameManager::Instance->PushInboxTextMessage(Localize("k_DD_KICKED_YOU_NO_USER_TITLE"), text);
    if (!IsInAlliance()) Toast(text, 3);
    AttemptRemoveJoinRequest(clanId);
}

// ---- What its leaders do ----

void AllianceManager::ListenToLeaders() {
    using Members = QV_AsyncClanMembers;
    auto done = [this](API api) {
        return [this, api](Ptr<QV_User> user, Text tag) {
            ReleaseActionLock();
            Tell(api, NameOf(*user), tag), Changed();
        };
    };
    for (auto* refused : {&Members::OnClanPromotionFailureEvent, &Members::OnClanDemotionFailureEvent,
                          &Members::OnClanTransferOwnershipFailureEvent, &Members::OnRemoveClanMemberFailureEvent,
                          &Members::OnClanRespondJoinRequestsFailureEvent, &QV_AsyncClan::OnLeaveClanFailureEvent})
        refused->Add(this, [this](int, Text, Text) { ReleaseActionLock(); });
    Members::OnClanPromotionSuccessEvent.Add(this, done(API::PromoteMember));
    Members::OnClanPromotionFailureEvent.Add(this, Refuse(API::PromoteMember));
    Members::OnClanDemotionSuccessEvent.Add(this, done(API::DemoteMember));
    Members::OnClanDemotionFailureEvent.Add(this, Refuse(API::DemoteMember));
    Members::OnClanTransferOwnershipSuccessEvent.Add(this, [tell = done(API::TransferOwnership)](auto user, Text tag) {
        if (tag == TransferAndLeave) QV_AsyncClan::Instance->LeaveClan("JoinRequest");
        else tell(user, tag);
    });
    Members::OnClanTransferOwnershipFailureEvent.Add(this, [this](int, Text, Text) { InviteID.clear(); });
    Members::OnClanTransferOwnershipFailureEvent.Add(this, Refuse(API::TransferOwnership));
    Members::OnRemoveClanMemberSuccessEvent.Add(this, done(API::RemoveMember));
    Members::OnRemoveClanMemberFailureEvent.Add(this, Refuse(API::RemoveMember));

    auto tellOfInvite = [](const char* title, const char* text) {
        PopupManager::Ask(
            "PanelPopupOk", "",
            {.title = Localize(title), .body = Localize(text), .center = Localize("k_BUTTON_OK"), .inFront = true});
    };
    Members::OnClanInviteSentSuccessEvent.Add(this, [this, tellOfInvite](const List<QV_User>& users, Text) {
        for (auto& user : users) AttemptAddInvite(user->userName);
        tellOfInvite("k_PLAYER_BUBBLE_BUTTON_INVITE", "k_ALLIANCE_INVITE_SENT_SUCCESS");
    });
    Members::OnClanInviteSentFailureEvent.Add(this, [tellOfInvite](int, Text, Text) {
        tellOfInvite("k_PLAYER_BUBBLE_BUTTON_INVITE", "k_ALLIANCE_INVITE_SENT_FAILED");
    });

    Members::OnClanListJoinRequestsSuccessEvent.Add(
        this, [](Ptr<QV_ClanJoinRequests>, const List<QV_ClanJoinRequest>& added, Text tag) {
            if (!added.empty() && AsyncAlliance::CanAcceptClanJoinRequest()) Toast(Localize("k_DD_ALLJOINREQUEST"), 3);
            Tell(API::RequestJoins, "", tag, true);
            Changed();
        });
    Members::OnClanListJoinRequestsFailureEvent.Add(this, Refuse(API::RequestJoins));
    Members::OnClanRespondJoinRequestsSuccessEvent.Add(
        this, [this](Ptr<QV_ClanJoinRequests>, const List<QV_ClanJoinRequest>& accepted,
                     const List<QV_ClanJoinRequest>& rejected, Text tag) {
            ReleaseActionLock();
            for (auto* answered : {&accepted, &rejected})
                for (auto& request : *answered)
                    Tell(API::RespondJoins,
                         Localize(request->bFailed     ? "k_POP_ALLIANCE_AL_FAILED"
                                  : request->bAccepted ? "k_POP_ALLIANCE_AL_ACCEPT"
                                                       : "k_POP_ALLIANCE_AL_REJECT",
                                  NameOf(*request->user)),
                         tag);
            Changed();
        });
    Members::OnClanRespondJoinRequestsFailureEvent.Add(this, Refuse(API::RespondJoins));

    QV_AsyncClanActivities::OnSendItemRequestsSuccessEvent.Add(
        this, [](Ptr<QV_Item>, Text tag) { Tell(API::SendItem, Localize("k_GIFT_ASKED"), tag); });
    QV_AsyncClanActivities::OnSendItemRequestsFailureEvent.Add(this, RefuseWithDetails(API::SendItem));

    QV_AsyncClan::OnClanUpdateSuccessEvent.Add(this, [](Ptr<QV_Clan> clan, Text tag) {
        Tell(API::UpdateClanInfo, clan->name, tag, true);
        Changed();
        GameManager::Instance->MyPlayerProfileData()->Save();
    });
    QV_AsyncClan::OnClanUpdateFailureEvent.Add(this, RefuseWithDetails(API::UpdateClanInfo));
}

// ---- What changes by itself ----

void AllianceManager::ListenToAnswers() {
    QV_AsyncClanMembers::OnClanListMembersSuccessEvent.Add(this, [](auto&&...) { Changed(); });
    QV_AsyncClanData::OnClanSavedDataEvent.Add(this, [](const QV_Clan&) { Changed(); });
    QV_ClanWallet::OnClanWalletUpdatedEvent.Add(this, [] { Changed(); });
    QV_ClanProfileScores::OnUpdatedEvent.Add(this, [] { Changed(); });
    QV_AsyncClanActivities::OnClanActivitiesReceived.Add(
        this, [this](Ptr<QV_ClanActivities>, const List<QV_ClanActivity>& added, Text) {
            for (auto& activity : added)
                if (activity->activityType == ActivityType::CLAN_JOINED && activity->about)
                    AttemptRemoveInvite(activity->about->userName);
            if (!added.empty()) Changed();
        });
}
