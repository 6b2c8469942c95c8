#include "online/clan/ClanMembership.h"

#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "online/backend/Ask.h"
#include "online/backend/OBNotificationMessage.h"
#include "online/backend/WireText.h"
#include "online/clan/ClanActivityManager.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanInvites.h"
#include "online/clan/QV_ClansLeft.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/AsyncErrorHandler.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncNotices.h"
#include "online/service/QV_AsyncSavedData.h"

using S = QV_SignedIn;

void ClanMembership::Follow(bool isFounder) {
    if (!isPlayerValid() || !QV_AsyncMultiplayer::IsUserLoggedIn) return;
    Ptr<QV_Clan> clan = Player()->HasJoinedClan() ? S::Clan() : nullptr;
    if (clan && clan->id == knownId_) {
        if (std::exchange(doubted_, "") == clan->id) AskService(ForceResetMembership{S::Me(), clan->id});
        return;
    }
    doubted_.clear();
    bool hadOne = !std::exchange(knownId_, clan ? clan->id : "").empty();
    std::string left = std::exchange(knownName_, clan ? clan->name : "");
    const std::string* isMember = Player()->clanMiscData.Find("currently_joined");
    if (!Player()->HasJoinedClan() && isMember && *isMember == "1")
        Player()->clanMiscData["currently_joined"] = "0", NoteMembership();
    if (hadOne) {
        ClanActivityManager::Instance->Stop();
        OnPlayerLeftClanEvent(left);
    }
    if (clan && clan == S::Clan()) Begin(isFounder);
}

void ClanMembership::Begin(bool isFounder) {
    Ptr<QV_Clan> clan = S::Clan();
    TextMap& noted = Player()->clanMiscData;
    bool isNew = noted["clan_id"] != clan->id || noted["currently_joined"] != "1";
    if (isNew) noted.clear();
    std::int64_t since = isNew ? 0 : ParseLong(noted["clan_joined_timestamp"]);
    // If `since` lies in the future, it is wrong: the clock was changed.
    const bool isKnown = since > 0 && since <= GameClock::Seconds();
    if (!isKnown) since = GameClock::Seconds();
    Player()->recentClanJoinedTimestamp = Player()->clanJoinedTimeStamp = since;
    if (Player()->clanInvites) Player()->clanInvites->RemoveClanInvites(clan->id);
    Player()->UpdateClanRole();
    noted_.clear();
    if (!isKnown) NoteMembership();
    AskService(GetClanSavedData::Own());
    AskService(GetClanMembers{clan->id});
    ClanActivityManager::Instance->Begin();
    // No event for a player who was already a member at the login.
    if (isNew) OnPlayerJoinedClanEvent(clan, isFounder || Player()->bIsClanOwner);
}

void ClanMembership::End(Text clanId) {
    if (!Player()->IsJoinedToClan(clanId)) return;
    QV_AsyncChat::TellOthers([](QV_ChatHandler& chat) { chat.SendActivityRefresh(); });
    Player()->ClearClan();
    Follow();
}

void ClanMembership::Left(Text clanId, std::int64_t when) {
    if (!Player()->clansLeftData) Player()->clansLeftData = Make<QV_ClansLeft>();
    if (Player()->clansLeftData->ClanLeftTimestamp(clanId) < when) {
        Player()->clansLeftData->Add(clanId, when);
        SaveLeft();
    }
    // A player who has joined after `when` has come back, and stays a member.
    if (Player()->clanJoinedTimeStamp <= when) End(clanId);
}

void ClanMembership::SaveLeft() {
    if (IsCallPending("left")) return;
    CallLater("left", 0, [this] {
        QV_AsyncSavedData::Instance->UpdatePlayerSavedData({{QV_ClansLeft::SaveKey, Player()->clansLeftData->Pack()}});
    });
}

// The members' list lacks the player. The player's profile tells whether the membership has ended.
void ClanMembership::CheckMembership() {
    doubted_ = knownId_;
    QV_AsyncNotices::Instance->PollNotificationsOnce();
    AskService(GetProfile::Own());
}

void ClanMembership::NoteMembership() {
    TextMap& noted = Player()->clanMiscData;
    if (Ptr<QV_Clan> clan = S::Clan()) {
        noted["clan_id"] = clan->id, noted["clan_gui_id"] = GuidWithHyphens(clan->id);
        noted["clan_name"] = clan->name, noted["clan_tag"] = clan->tag;
        noted["clan_role"] = engine::NameOf(Player()->clanRole);
        noted["clan_joined_timestamp"] = NumberText(Player()->clanJoinedTimeStamp);
        noted["currently_joined"] = "1";
    }
    std::string text = PrintJson(noted);
    if (std::exchange(noted_, text) != text) AskService(UpdateProfile::Own({{"clanMiscData", text}}));
}

void ClanMembership::LookUp() {
    AskService(GetProfile::Own(), {this, [this](auto& told) {
                                       if (told.IsLost() && S::isPlayerValid() && !S::Clan())
                                           CallLater("lookUp", 20, [this] { LookUp(); });
                                   }});
}

void ClanMembership::SignedOut() {
    CancelCall("left"), CancelCall("lookUp");
    knownId_.clear(), knownName_.clear(), doubted_.clear(), noted_.clear();
}

void ClanMembership::Created() {
    QV_AsyncChat::OnNewNameEvent.Add(this, [](Text before, Text now) {
        if (!S::Clan()) return;
        S::Clan()->activities->FollowNewName(before, now);
        AskService(GetClanMembers{S::ClanId()});
    });
    QV_AsyncMultiplayer::OnUpdateUserNameSuccessEvent.Add(this, [](Text now, Text before, bool) {
        if (!S::Clan()) return;
        S::Clan()->activities->FollowNewName(before, now);
        AskService(GetClanMembers{S::ClanId()});
        AskService(GetClanSavedData::Own());
    });
    QV_AsyncMultiplayer::OnLoginSuccessEvent.Add(this, [this](auto&&...) { Follow(); });
    GetProfile::OnOwnProfileEvent.Add(this, [this] { Follow(); });
    // Notices that were sent while there was no connection haven't arrived, so the alliance's data are fetched again.
    AsyncErrorHandler::OnAsyncNetworkErrorEvent.Add(this, [](AsyncErrorHandler::AsyncErrorTypes trouble, Text) {
        if (trouble != AsyncErrorHandler::AsyncErrorTypes::Online || !S::IsInitialized()) return;
        if (!S::Clan()) return AskService(GetProfile::Own());
        AskService(GetClanMembers{S::ClanId()});
        AskService(GetClanSavedData::Own());
        AskService(GetClanWallet{S::ClanId()});
        ClanActivityManager::Instance->FetchNextActivities();
        QV_AsyncNotices::Instance->PollNotificationsOnce();
    });
    QV_AsyncSavedData::OnGetUserSavedDataSuccessEvent.Add(this, [this](const TextMap& data) {
        const std::string* left = data.Find(QV_ClansLeft::SaveKey);
        if (!left) return;
        if (!Player()->clansLeftData) Player()->clansLeftData = Make<QV_ClansLeft>();
        Player()->clansLeftData->Load(*left);
        if (Player()->clansLeftData->Pack() != *left) SaveLeft();
    });
    QV_AsyncNotices::OnNoticeEvent.Add(this, &ClanMembership::OnNotice);
}

void ClanMembership::OnNotice(const OBNotificationMessage& message) {
    Ptr<QV_Clan> clan = engine::FromJson<Ptr<QV_Clan>>(message.custom()["clan"]).Or(nullptr);
    switch (message.type) {
        case OBMsgType::MSG_TYPE_GROUP_INVITE:
            return AskService(GetPendingClanInvites{S::Me()});
        case OBMsgType::MSG_TYPE_GROUP_MEMB_REQ_ACCEPTED:
            if (!S::Clan()) LookUp();
            return;
        case OBMsgType::MSG_TYPE_GROUP_MEMB_REQ_REJECTED:
            if (!S::Clan() && clan && !clan->name.empty()) OnClanJoinRequestRejected(clan);
            return;
        case OBMsgType::MSG_TYPE_GROUP_MEMBER_LEFT:
            return OnLeft(message.custom());
        case OBMsgType::MSG_TYPE_GROUP_MEMBER_REMOVED:
            return OnRemoved(message.custom());
        case OBMsgType::MSG_TYPE_GROUP_DISSOLVED:
            if (clan) End(clan->id);
            if (clan && !clan->name.empty()) OnClanDissolvedEvent(*clan);
            return;
        default:
            return;
    }
}

void ClanMembership::OnLeft(const Json& notice) {
    const std::string id = GuidDigits(notice["clan_id"].Text());
    ClanActivityManager::Instance->FetchNextActivities();
    // Ends the membership if the player has left, perhaps on another device.
    if (!id.empty() && Player()->IsMatched(notice["initiator"]["id"].Text())) Left(id, notice["timestamp"].Long());
}

void ClanMembership::OnRemoved(const Json& notice) {
    std::string id = GuidDigits(notice["clan_id"].Text());
    if (id.empty()) return;
    const std::string leader = notice["initiator"]["id"].Text();
    Ptr<QV_User> by = S::Clan() ? S::Clan()->GetMember(leader) : nullptr;
    if (!by) by = QV_User::Create(leader, QV_Login_Type::UserName);
    Left(id, notice["timestamp"].Long());
    const std::string name = notice["clan_name"].Text();
    if (!name.empty() && by) OnPlayerKickedEvent(name, id, by);
}
