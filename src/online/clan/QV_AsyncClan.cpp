#include "online/clan/QV_AsyncClan.h"

#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/backend/OBClan.h"
#include "online/backend/OBException.h"
#include "online/backend/OBNotificationMessage.h"
#include "online/backend/OBNotifications.h"
#include "online/backend/OBUser.h"
#include "online/backend/WireText.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/QV_AsyncClanActivities.h"
#include "online/clan/QV_AsyncClanMembers.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivities.h"
#include "online/clan/QV_ClanInvites.h"
#include "online/clan/QV_ClanJoinRequests.h"
#include "online/clan/QV_ClansLeft.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/Ask.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncProfiles.h"
#include "online/service/QV_AsyncSavedData.h"
#include "online/service/QV_Route.h"

using S = QV_AsyncMultiplayer;

// ---- Finding one ----

void QV_AsyncClan::SearchClans(const TextMap& queries, std::optional<int> limit, int startIndex, Tag tag) {
    if (!MayAsk() || queries.empty() || !InitialCheck(tag)) return;
    TextMap all = queries;
    for (const char* key : {"npc", "deleted"})
        if (!all.contains(key)) all[key] = "False";
    OBClan::Search(all, startIndex, limit, tag);
}

void QV_AsyncClan::GetClanInfo(Text clanId, bool withMembers, Tag tag) {
    if (!MayAsk() || clanId.empty()) return;
    auto clan = Player()->IsJoinedToClan(clanId) ? Own()->Get_OBClan() : Make<OBClan>(clanId);
    if (InitialCheck(tag)) clan->GetDetails(withMembers ? QV_Route{QV_Route::Clan, "", tag}.Text() : tag);
}

Ptr<QV_Clan> QV_AsyncClan::Refresh(Ptr<OBClan> clan) {
    if (!IsOwn(*clan)) return QV_Clan::Create(*clan);
    PlayerUser()->clan = clan;
    Player()->InitializeClan(*clan);
    return Own();
}

// ---- Becoming a member ----

void QV_AsyncClan::CreateClan(const TextMap& attributes, Tag tag) {
    if (!MayAsk() || Own() || attributes.empty() || !InitialCheck(tag)) return;
    TextMap all = attributes;
    for (const char* key : {"customData", "extras", "existingEventsData"})
        if (!all.contains(key)) all[key] = "";
    OBClan::Create(PlayerUser(), QV_Clan::PopulateClanAttribs(all), tag);
}

void QV_AsyncClan::SendClanJoinRequest(Ptr<QV_Clan> clan, ::ClanRole role, Text inviteId, Tag tag) {
    if (!MayAsk() || Own() || !clan || !clan->IsValid()) return;
    if ((clan->privacy == ::ClanPrivacy::invite && inviteId.empty()) || !InitialCheck(tag)) return;
    wanted_ = clan;
    std::string roleName = role == ::ClanRole::none ? "" : std::string(engine::NameOf(role));
    clan->Get_OBClan()->Join(PlayerUser(), inviteId, roleName, tag);
}

void QV_AsyncClan::OnJoined(const OBClan& clan, Text waitingRequest, Tag tag) {
    if (!wanted_ || wanted_->id != clan.id) return;
    if (!waitingRequest.empty())
        TellOthers([&](QV_ChatHandler& chat) {
            if (!wanted_->owner) return;
            chat.SendNotificationRefresh(wanted_->owner->userName);
            chat.SendClanJoiningRequestRefresh(wanted_->owner->userName);
        });
    OnClanJoinRequestSuccessEvent(wanted_, !waitingRequest.empty(), tag);
    if (waitingRequest.empty()) QV_AsyncProfiles::Instance->GetProfile("", tag);  // it knows of the alliance now
}

void QV_AsyncClan::GetPendingClanInvites(Tag tag) {
    if (MayAsk() && InitialCheck(tag)) OBClan::ListClanInvites(PlayerUser(), tag);
}

// ---- The membership ----

void QV_AsyncClan::FollowMembership(Tag tag, bool isFounder) {
    if (!isPlayerValid() || !S::IsUserLoggedIn) return;
    Ptr<QV_Clan> clan = Own();
    if (clan && clan->id == known_.id) {
        if (std::exchange(doubted_, "") == clan->id)
            clan->Get_OBClan()->ForceResetMembership(PlayerUser(), QV_Route{QV_Route::Background, "", tag}.Text());
        return;
    }
    doubted_.clear();
    Membership before = std::exchange(known_, clan ? Membership{clan->id, clan->name} : Membership{});
    if (!before.id.empty()) {
        QV_AsyncClanActivities::Instance->Stop();
        if (!clan) Player()->clanMiscData["currently_joined"] = "0", NoteMembership();
        OnPlayerLeftClanEvent(before.name, before.id, tag);
    }
    if (clan && clan == Own()) Begin(tag, isFounder);
}

void QV_AsyncClan::Begin(Tag tag, bool isFounder) {
    Ptr<QV_Clan> clan = Own();
    TextMap& noted = Player()->clanMiscData;
    bool isNew = noted["clan_id"] != clan->id || noted["currently_joined"] != "1";
    if (isNew) noted.clear();
    std::int64_t since = isNew ? 0 : ParseLong(noted["clan_joined_timestamp"]);
    if (since < 1) since = GameClock::Seconds();
    Player()->recentClanJoinedTimestamp = Player()->clanJoinedTimeStamp = since;
    if (Player()->clanInvites) Player()->clanInvites->RemoveClanInvites(clan->id);
    Player()->UpdateClanRole();
    noted_.clear();
    if (isNew) NoteMembership();
    AskService(GetClanSavedData::Own());
    QV_AsyncClanMembers::Instance->GetClanMembers(true, "");
    QV_AsyncClanActivities::Instance->Start();
    if (!isNew) return;  // he was one when he signed in
    OnPlayerJoinedClanEvent(clan->name, clan->id, tag);
    if (!isFounder) OnClanAutoJoinedSuccessEvent(clan, tag);
}

void QV_AsyncClan::End(Tag tag) {
    TellOthers([](QV_ChatHandler& chat) { chat.SendActivityRefresh(); });
    Player()->ClearClan();
    FollowMembership(tag);
}

// Whether he is out is up to his profile. When that still names the alliance, the service itself is at odds.
void QV_AsyncClan::DoubtMembership(Tag tag) {
    doubted_ = known_.id;
    QV_AsyncProfiles::Instance->GetProfile("", tag);
}

void QV_AsyncClan::NoteMembership() {
    TextMap& noted = Player()->clanMiscData;
    if (Ptr<QV_Clan> clan = Own()) {
        noted["clan_id"] = clan->id, noted["clan_name"] = clan->name, noted["clan_tag"] = clan->tag;
        noted["clan_role"] = engine::NameOf(Player()->clanRole);
        noted["clan_joined_timestamp"] = NumberText(Player()->clanJoinedTimeStamp);
        noted["currently_joined"] = "1";
    }
    std::string text = PrintJson(noted);
    if (std::exchange(noted_, text) != text) QV_AsyncProfiles::Instance->UpdateProfile({{"clanMiscData", text}}, "");
}

void QV_AsyncClan::NoteLeft(Text clanId, std::int64_t when) {
    if (!Player()->clansLeftData) Player()->clansLeftData = Make<QV_ClansLeft>();
    if (Player()->clansLeftData->ClanLeftTimestamp(clanId) >= when) return;
    Player()->clansLeftData->Add(clanId, when);
    Player()->clansLeftData->Update();
}

void QV_AsyncClan::SignedOut() {
    known_ = {}, wanted_ = nullptr, doubted_.clear(), noted_.clear();
    changesEvents_ = false;
}

// ---- Changing and leaving it ----

void QV_AsyncClan::UpdateClan(const TextMap& attributes, Tag tag) {
    Ptr<QV_Clan> clan = MayAsk() ? Own() : nullptr;
    if (!clan || attributes.empty() || !InitialCheck(tag)) return;
    TextMap all = attributes;
    std::pair<const char*, std::string> kept[] = {{"customData", clan->customData},
                                                  {"extras", clan->extras},
                                                  {"existingEventsData", PrintJson(clan->existingEventsData)}};
    for (auto& [key, value] : kept)
        if (!all.contains(key)) all[key] = value;
    clan->Get_OBClan()->UpdateAttributes(PlayerUser(), QV_Clan::PopulateClanAttribs(all), false, tag);
}
void QV_AsyncClan::UpdateClanExistingEventsData(Tag tag) {
    if (!MayAsk() || !Own()) return;
    changesEvents_ = true;
    UpdateClan({{"existingEventsData", PrintJson(Own()->existingEventsData)}}, tag);
}

void QV_AsyncClan::LeaveClan(Tag tag) {
    if (MayAsk() && Own() && InitialCheck(tag)) Own()->Get_OBClan()->Leave(PlayerUser(), tag);
}
void QV_AsyncClan::DeleteClan(bool forced, Tag tag) {
    if (MayAsk() && Own() && Player()->bIsClanOwner && InitialCheck(tag))
        Own()->Get_OBClan()->Delete(PlayerUser(), forced, tag);
}

// ---- Answers ----

void QV_AsyncClan::Created() {
    using Events::Clan;
    Forward(Clan::OnClanSearchCompleted, OnSearchClansSuccessEvent,
            [](const std::vector<Ptr<OBClan>>& found, std::int64_t, Tag) {
                List<QV_Clan> clans;
                for (auto& clan : found) clans.push_back(QV_Clan::Create(*clan));
                return clans;
            });
    Forward(Clan::OnClanSearchFailed, OnSearchClansFailureEvent);
    Clan::OnClanDetailsRetrieved.Add(this, [this](Ptr<OBClan> clan, Tag marked) {
        QV_Route route = QV_Route::Read(marked);
        if (!isPlayerValid()) return OnSuccess(route.tag);
        Ptr<QV_Clan> record = Refresh(clan);
        if (route.kind == QV_Route::Clan) return clan->ListMembers(marked);
        OnSuccess(route.tag);
        OnClanInfoSuccessEvent(record, route.tag);
    });
    Clan::OnClanDetailsFailed.Add(this, [](const OBException& error, Tag marked) {
        std::string tag = QV_Route::Read(marked).tag;
        OnFaliure(error, tag);
        OnClanInfoFailureEvent(error.err_code, error.err_str, tag);
    });

    Forward(Clan::OnClanCreated, OnCreateClanSuccessEvent, [this](Ptr<OBUser>, Ptr<OBClan> clan, Tag tag) {
        if (!isPlayerValid()) return Ptr<QV_Clan>();
        PlayerUser()->clan = clan;
        Player()->InitializeClan(*clan);
        FollowMembership(tag, true);
        return Own();
    });
    ForwardRefusal(Clan::OnClanCreationFailed, OnCreateClanFailureEvent);
    Clan::OnClanJoined.Add(this, [this](Ptr<OBUser>, Ptr<OBClan> clan, Text waiting, bool, Tag tag) {
        OnSuccess(tag);
        if (isPlayerValid()) OnJoined(*clan, waiting, tag);
    });
    Clan::OnClanJoinFailed.Add(this, [this](const OBException& error, Tag) {
        if (error.err_str == "E_GROUP_CLAN_INVITE_EXPIRED" && wanted_ && isPlayerValid() && Player()->clanInvites)
            Player()->clanInvites->RemoveClanInvites(wanted_->id);
    });
    Forward(Clan::OnClanJoinFailed, OnClanJoinRequestFailureEvent);
    Clan::OnClanInvitesRetrieved.Add(this, [](Ptr<OBUser>, const std::vector<OBGroupInvite>& invites, Tag tag) {
        OnSuccess(tag);
        if (!isPlayerValid()) return;
        if (!Player()->clanInvites) Player()->clanInvites = Make<QV_ClanInvites>();
        List<QV_ClanInvite> touched;
        for (const OBGroupInvite& invite : invites)
            if (auto entry = Player()->clanInvites->AddInviteRequest(invite)) touched.push_back(entry);
        Player()->clanInvites->RefreshLatestInviteTimestamp();
        OnGetPendingClanInvitesSuccessEvent(Player()->clanInvites, touched, tag);
    });
    Forward(Clan::OnClanInviteListFailed, OnGetPendingClanInvitesFailureEvent);

    Clan::OnClanUpdated.Add(this, [this](Ptr<OBUser>, Ptr<OBClan> clan, Tag tag) {
        OnSuccess(tag);
        if (!isPlayerValid() || !IsOwn(*clan)) return;
        Refresh(clan);
        if (Own()->privacy != ::ClanPrivacy::closed) Own()->requests->Empty();  // nobody needs to ask any more
        if (std::exchange(changesEvents_, false))
            OnUpdateClanExistingEventsDataSuccessEvent(Own()->existingEventsData, tag);
        OnClanUpdateSuccessEvent(Own(), tag);
    });
    Clan::OnClanUpdateFailed.Add(this, [this](const OBException& error, Tag tag) {
        if (std::exchange(changesEvents_, false))
            OnUpdateClanExistingEventsDataFailureEvent(error.err_code, error.err_str, tag);
    });
    ForwardRefusal(Clan::OnClanUpdateFailed, OnClanUpdateFailureEvent);
    Clan::OnClanLeft.Add(this, [this](Ptr<OBUser>, Ptr<OBClan> clan, Tag tag) {
        OnSuccess(tag);
        if (!isPlayerValid()) return;
        NoteLeft(clan->id, GameClock::Seconds());
        if (IsOwn(*clan)) End(tag);
        OnLeaveClanSuccessEvent(tag);
    });
    Forward(Clan::OnClanLeaveFailed, OnLeaveClanFailureEvent);
    Clan::OnClanDeleted.Add(this, [this](Ptr<OBUser>, Ptr<OBClan> clan, Tag tag) {
        OnSuccess(tag);
        if (!isPlayerValid()) return;
        std::string name = IsOwn(*clan) ? Own()->name : clan->name;
        if (IsOwn(*clan)) End(tag);
        OnDeleteClanSuccessEvent(name, clan->id, tag);
    });
    Forward(Clan::OnClanDeletionFailed, OnDeleteClanFailureEvent);
    Clan::OnClanReset.Add(this, [this](Ptr<OBUser>, Ptr<OBClan> clan, Tag tag) {
        if (!isPlayerValid() || !IsOwn(*clan)) return;
        OnClanResetEvent(*Own());
        End(QV_Route::Read(tag).tag);
    });

    S::OnLoginSuccessEvent.Add(this, [this](Ptr<QV_Player>, Tag tag) { FollowMembership(tag); });
    QV_AsyncProfiles::OnGetProfileSuccessEvent.Add(this, [this](Ptr<QV_User>, Tag tag) { FollowMembership(tag); });
    QV_AsyncSavedData::OnGetUserSavedDataSuccessEvent.Add(this, [](Ptr<QV_User> user, const TextMap& data, Text, Tag) {
        const std::string* left = data.Find(QV_ClansLeft::SaveKey);
        if (!left || !isPlayerValid() || !user || !Player()->IsMatched(user->userName)) return;
        if (!Player()->clansLeftData) Player()->clansLeftData = Make<QV_ClansLeft>();
        Player()->clansLeftData->Load(*left);
    });
    QV_AsyncChat::OnInvitesRefresh.Add(this, [this] { GetPendingClanInvites(""); });
    Events::Notifications::OnNotificationMsgsReceived.Add(this,
                                                          [this](const List<OBNotificationMessage>& messages, Tag) {
                                                              for (auto& message : messages)
                                                                  if (isPlayerValid()) OnNotice(*message);
                                                          });
}

// ---- What others did ----

void QV_AsyncClan::OnNotice(const OBNotificationMessage& message) {
    switch (message.type) {
        case OBMsgType::MSG_TYPE_GROUP_INVITE:
            return GetPendingClanInvites("");
        case OBMsgType::MSG_TYPE_GROUP_MEMB_REQ_ACCEPTED:
            if (!Own()) QV_AsyncProfiles::Instance->GetProfile("", "");
            return;
        case OBMsgType::MSG_TYPE_GROUP_MEMB_REQ_REJECTED:
            if (!Own() && message.clan) OnClanJoinRequestRejected(QV_Clan::Create(*message.clan));
            return;
        case OBMsgType::MSG_TYPE_GROUP_MEMBER_LEFT:
            return QV_AsyncClanActivities::Instance->FetchNextClanActivities("");
        case OBMsgType::MSG_TYPE_GROUP_MEMBER_REMOVED:
            return OnRemoved(message.custom());
        case OBMsgType::MSG_TYPE_GROUP_DISSOLVED: {
            if (!message.clan) return;
            const OBClan& clan = *message.clan;
            if (IsOwn(clan)) End("");
            return OnClanDissolvedEvent(clan.name, clan.id, clan.owner ? clan.owner->UserName() : "");
        }
        default:
            return;
    }
}

void QV_AsyncClan::OnRemoved(const Json& notice) {
    std::string id = GuidDigits(notice["clan_id"].Text());
    std::int64_t when = notice["timestamp"].Long();
    if (id.empty()) return;
    bool isStill = Player()->IsJoinedToClan(id) && Player()->clanJoinedTimeStamp <= when;  // he may have come back
    if (isStill) End("");
    NoteLeft(id, when);
    QV_AsyncClanMembers::OnClanMemberKickedEvent(notice["clan_name"].Text(), id, Player()->userName,
                                                 notice["initiator"]["id"].Text());
}
