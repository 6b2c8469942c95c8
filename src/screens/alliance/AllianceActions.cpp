#include "screens/alliance/AllianceActions.h"

#include <functional>

#include "alliance/AllianceManager.h"
#include "alliance/AllianceRating.h"
#include "app/GameManager.h"
#include "config/ClanRulesData.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/widgets/UILabel.h"
#include "online/clan/QV_AsyncClan.h"
#include "online/clan/QV_AsyncClanMembers.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanInvites.h"
#include "online/clan/QV_ClansLeft.h"
#include "online/frontend/AsyncAllianceNotices.h"
#include "online/frontend/AsyncGameManager.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "plugins/internet/QVAsyncTimer.h"
#include "screens/events/PanelMenuAllianceTabEvents.h"
#include "ui/PopupManager.h"

using S = QV_AsyncMultiplayer;
using API = AsyncAlliance::AllianceAPIs;
using Action = AllianceManager::RestrictedClanAction;

namespace {

std::string PlainName(const QV_User& user) { return UILabel::Plain(AsyncGameManager::GetUserName(user)); }
std::string Key(const char* end) { return std::string("k_POP_ALLIANCE_AL_") + end; }

void Say(const std::string& title, const std::string& text) {
    PopupManager::Ask("PanelPopupOk", "",
                      {.title = title, .body = text, .center = Localize("k_BUTTON_OK"), .inFront = true});
}

// `otherwise` is done when he thinks better of it.
void Confirm(const std::string& title, const std::string& text, std::function<void()> then,
             std::function<void()> otherwise = {}) {
    PopupManager::Ask("PanelPopupYesNo", "Alliance",
                      {.title = title,
                       .body = text,
                       .left = Localize("k_BUTTON_NO"),
                       .right = Localize("k_BUTTON_YES"),
                       .inFront = true},
                      [=](const std::string&, PopupButtonClick button, PopUpBase* popup) {
                          PopupManager::Instance->DeactivatePopup(popup);
                          if (button == PopupButtonClick::RightButtonClick) then();
                          else if (otherwise) otherwise();
                      });
}

// A change of the alliance's members: asked as soon as it is the player's turn.
void ConfirmInTurn(Action action, const std::string& title, const std::string& text, std::function<void()> then) {
    AllianceManager& alliance = GameManager::Instance->AllianceManager();
    auto ask = [=] {
        Confirm(title, text, then, [] { GameManager::Instance->AllianceManager().ReleaseActionLock(); });
    };
    if (alliance.AcquireActionLock(action, ask)) ask();
}

std::int64_t SecondsUntilReturn(const QV_Clan& clan) {
    const Ptr<QV_ClansLeft>& known = S::Instance->player->clansLeftData;
    std::int64_t left = known ? known->ClanLeftTimestamp(clan.id) : 0;
    return left > 0 ? left + GameManager::Instance->ClanRules().join_restriction_old_clan_sec - GameClock::Seconds()
                    : 0;
}

void SendJoin(Ptr<QV_Clan> clan, const std::string& inviteId) {
    AsyncAllianceNotices::Wait(API::JoinRequest);
    QV_AsyncClan::Instance->SendClanJoinRequest(clan, ::ClanRole::member, inviteId, "JoinRequest");
}

::ClanRole Above(::ClanRole role) {
    return role == ::ClanRole::rookie ? ::ClanRole::member : role == ::ClanRole::member ? ::ClanRole::co_leader : role;
}
::ClanRole Below(::ClanRole role) {
    return role == ::ClanRole::co_leader ? ::ClanRole::member : role == ::ClanRole::member ? ::ClanRole::rookie : role;
}

}  // namespace

bool AllianceActions::Leads() {
    if (!AllianceManager::IsInAlliance()) return false;
    ::ClanRole role = S::Instance->player->clanRole;
    return role == ::ClanRole::owner || role == ::ClanRole::co_leader;
}

// Who leads an alliance when its owner goes: of the others, who has done most for it.
static Ptr<QV_User> Heir(const QV_Clan& clan) {
    Ptr<QV_User> heir;
    for (auto& member : clan.members)
        if (!member->IsMatched(S::userName) &&
            (!heir || AllianceRating::LoyaltyOf(*member) > AllianceRating::LoyaltyOf(*heir)))
            heir = member;
    return heir;
}

// An invitation to who has an alliance: he leaves that one first, and its owner hands it over before.
static void MoveTo(const std::string& name, const std::string& inviteId) {
    const QV_Clan& own = *S::Instance->Clan();
    std::string ownName = "[b]" + UILabel::Plain(own.name) + "[/b]";
    bool mustHandOver = S::Instance->player->bIsClanOwner && own.memberCount > 1;
    Ptr<QV_User> heir = mustHandOver ? Heir(own) : nullptr;
    if (mustHandOver && !heir) return Say(Localize("k_INVITE_ACCEPT_ERROR_TITLE"), Localize("k_INVITE_ACCEPT_ERROR"));
    std::string question = heir ? Localize("k_ALLIANCE_INVITE_TRANSFER_WARNING", ownName, name, PlainName(*heir))
                                : Localize("k_ALLIANCE_INVITE_LEAVE_WARNING", ownName, name);
    ConfirmInTurn(heir ? Action::TransferOwnership : Action::Leave, Localize(Key("JOIN_TITLE")), question, [=] {
        GameManager::Instance->AllianceManager().InviteID = inviteId;
        if (heir)
            QV_AsyncClanMembers::Instance->TransferClanOwnership(heir->userName, ::ClanRole::member,
                                                                 AllianceManager::TransferAndLeave);
        else QV_AsyncClan::Instance->LeaveClan("JoinRequest");
    });
}

void AllianceActions::Join(Ptr<QV_Clan> clan, const std::string& inviteId) {
    std::string title = Localize(Key("JOIN_TITLE")), name = "[b]" + UILabel::Plain(clan->name) + "[/b]";
    if (std::int64_t wait = SecondsUntilReturn(*clan); wait > 0)
        return Say(Localize("k_POP_JOIN_LEFT_CLAN_TITLE"),
                   Localize("k_POP_JOIN_LEFT_CLAN_DESC", QVAsyncTimer::FormattedTime(wait)));
    if (clan->IsFull()) return Say(title, Localize(Key("JOIN_2"), name));
    if (AllianceManager::IsInAlliance()) return MoveTo(name, inviteId);
    Confirm(title, Localize(Key("JOIN_1"), name), [=] { SendJoin(clan, inviteId); });
}

void AllianceActions::Leave() {
    std::string name = UILabel::Plain(S::Instance->Clan()->name);
    ConfirmInTurn(Action::Leave, Localize(Key("LEAVE_TITLE")), Localize(Key("LEAVE_2"), name), [] {
        AsyncAllianceNotices::Wait(API::LeaveClan);
        QV_AsyncClan::Instance->LeaveClan("LeaveClan");
        PanelMenuAllianceTabEvents::OnAllianceGivenUp(false);
    });
}

void AllianceActions::Dissolve() {
    Ptr<QV_Clan> clan = S::Instance->Clan();
    std::string title = Localize(Key("DELETE_TITLE")), name = UILabel::Plain(clan->name);
    if (!clan->CanBeDissolved()) return Say(title, Localize("k_ALLIANCE_AL_DISSOLVE_INVALID", clan->memberMin));
    Confirm(title, Localize(Key("DELETE_3"), name), [] {
        AsyncAllianceNotices::Wait(API::DeleteClan);
        QV_AsyncClan::Instance->DeleteClan(true, "Dissolve");
        PanelMenuAllianceTabEvents::OnAllianceGivenUp(true);
    });
}

void AllianceActions::Kick(Ptr<QV_User> member) {
    ConfirmInTurn(Action::Kick, Localize(Key("REMOVE_TITLE")), Localize(Key("REMOVE_2"), PlainName(*member)), [=] {
        AsyncAllianceNotices::Wait(API::RemoveMember);
        QV_AsyncClanMembers::Instance->RemoveClanMember(member->userName, "Kick");
    });
}

void AllianceActions::TellLocked(const std::string& userName) {
    Ptr<QV_User> member = S::Instance->Clan() ? S::Instance->Clan()->GetMember(userName) : nullptr;
    std::string title = Localize("k_POP_PROFILE_LOCKED_TITLE"),
                text =
                    Localize("k_PLAYER_PROFILE_LOCKED_ERROR", member ? PlainName(*member) : UILabel::Plain(userName));
    if (!member || member->clanRole == ::ClanRole::owner || !Leads()) return Say(title, text);
    PopupManager::Ask("PanelPopupYesNo", "Locked",
                      {.title = title,
                       .body = text,
                       .left = Localize("k_BUTTON_OK"),
                       .right = Localize("k_PLAYER_BUBBLE_BUTTON_KICK"),
                       .inFront = true},
                      [=](const std::string&, PopupButtonClick button, PopUpBase* popup) {
                          PopupManager::Instance->DeactivatePopup(popup);
                          if (button == PopupButtonClick::RightButtonClick) Kick(member);
                      });
}

void AllianceActions::Transfer(Ptr<QV_User> member) {
    ConfirmInTurn(Action::TransferOwnership, Localize(Key("TRANSFER_TITLE")),
                  Localize(Key("TRANSFER"), PlainName(*member)), [=] {
                      AsyncAllianceNotices::Wait(API::TransferOwnership);
                      QV_AsyncClanMembers::Instance->TransferClanOwnership(member->userName, ::ClanRole::co_leader,
                                                                           "TransferOwnership");
                  });
}

void AllianceActions::Promote(Ptr<QV_User> member) {
    ConfirmInTurn(Action::Promote, Localize(Key("PROMOTE_TITLE")), Localize(Key("PROMOTE"), PlainName(*member)), [=] {
        AsyncAllianceNotices::Wait(API::PromoteMember);
        QV_AsyncClanMembers::Instance->PromoteClanMember(member->userName, Above(member->clanRole), "Promote");
    });
}

void AllianceActions::Demote(Ptr<QV_User> member) {
    ConfirmInTurn(Action::Demote, Localize(Key("DEMOTE_TITLE")), Localize(Key("DEMOTE"), PlainName(*member)), [=] {
        AsyncAllianceNotices::Wait(API::DemoteMember);
        QV_AsyncClanMembers::Instance->DemoteClanMember(member->userName, Below(member->clanRole), "Demote");
    });
}

void AllianceActions::Invite(Ptr<QV_User> user) {
    int most = GameVariables::Instance().m_allianceData.m_MaxInviteLimitPerPlayer;
    if (user->profileScores->x8 >= most)  // of the invitations that wait for him; or he wants none
        return Say(Localize("k_ALLIANCE_INVITE_MAX_LIMIT_TITLE"),
                   Localize("k_ALLIANCE_INVITE_MAX_LIMIT", PlainName(*user)));
    if (!GameManager::Instance->AllianceManager().GetAddInviteValid(user->userName))
        return Say(Localize("k_PLAYER_BUBBLE_BUTTON_INVITE"), Localize("k_ALLIANCE_INVITE_EXIST_ERROR"));
    QV_AsyncClanMembers::Instance->SendClanInvites({user}, "ClanInvitSent");
}
