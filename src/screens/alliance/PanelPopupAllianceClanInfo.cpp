#include "screens/alliance/PanelPopupAllianceClanInfo.h"

#include "alliance/AllianceManager.h"
#include "alliance/AllianceMembership.h"
#include "alliance/AllianceSeason.h"
#include "alliance/AllianceTexts.h"
#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/widgets/Theme.h"
#include "hub/AsyncGameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/AsyncAlliance.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanInvites.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/frontend/MachineSign.h"
#include "online/records/BoardCalls.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "player/items/InboxMessage.h"
#include "progression/events/EventData.h"
#include "screens/alliance/AllianceActions.h"
#include "ui/events/PanelMenuAllianceTabEvents.h"
#include "ui/events/PanelMenuPlayerEvents.h"

LAYOUT_CLASS(PanelPopupAllianceClanInfo);

static constexpr int Ranked = 100;  // number of rows of the ranking that are requested at once

static void TellDeleted() {
    PopupManager::TellNow(Localize("k_ALLIANCE_INFO_DELETED_TITLE"), Localize("k_ALLIANCE_INFO_DELETED"));
}

void PanelPopupAllianceClanInfo::Open(Ptr<QV_Clan> clan, const std::string& inviteId) {
    if (!GameSwitches::Now().AllianceModeValid())
        return void(PopupManager::TellNow(Localize("k_NAV_ALLIANCE"), Localize("k_ALLIANCE_NOT_HERE")));
    if (clan->IsDeleted) return TellDeleted();
    auto& popup = PopupManager::Open<PanelPopupAllianceClanInfo>();
    popup.ShowPopup(clan, inviteId.empty() ? AllianceMembership::InvitationTo(*clan) : inviteId);
}

void PanelPopupAllianceClanInfo::ShowPopup(Ptr<QV_Clan> clan, const std::string& inviteId) {
    _clan = clan, _isOwn = QV_SignedIn::Player()->IsJoinedToClan(_clan->id);
    SetInvitation(inviteId);
    QV_ClanInvites::OnInvitesEvent.Add(this, [this](auto&&) {
        SetInvitation(AllianceMembership::InvitationTo(*_clan));
        UpdateJoinRequest();
    });
    AsyncAlliance::OnAllianceChangedEvent.Add(this, [this] {
        bool isOwn = QV_SignedIn::Player()->IsJoinedToClan(_clan->id);
        if (std::exchange(_isOwn, isOwn) != isOwn) Ask();
        UpdateJoinRequest();
    });
    LoadInfo();
    if (!clan->tag.empty()) TellShown();
    Filled();
}
void PanelPopupAllianceClanInfo::Appear() { RestartRoutine("DelayedFollow", DelayedFollow()); }

// Keeps the popup up to date: the alliance changes, and the player's request or waiting time may end.
Routine PanelPopupAllianceClanInfo::DelayedFollow() {
    for (int second = 0;; ++second, co_await RealSeconds(1)) {
        if (second % 5 == 0) {
            Ask();
            // Searches the ranking from further up, because the alliance may have risen.
            _rankedFrom = std::max(0, _rankedFrom - Ranked);
            LoadSeason();
        }
        UpdateJoinRequest();
    }
}

// Sets the invitation and marks it as read, because the player sees it here.
void PanelPopupAllianceClanInfo::SetInvitation(const std::string& id) {
    if (std::exchange(_inviteId, id) == id) return;
    InboxMessage::HaveRead(id);
    PanelMenuPlayerEvents::OnInboxRefreshEvent(InboxMessage::CountUnread(), 0);
}

// Reports once to the analytics that the player looks at this alliance.
void PanelPopupAllianceClanInfo::TellShown() {
    if (!std::exchange(_isTold, true)) PanelMenuAllianceTabEvents::OnAllianceShown(*_clan);
}

void PanelPopupAllianceClanInfo::Ask() {
    AskService(GetClanInfo{_clan->id}, {this, [this](auto& now) {
                                            if (now && (*now)->IsDeleted) return TellMissing();
                                            if (now)
                                                return _clan->CopyFrom(**now), LoadInfo(), TellShown(),
                                                       PanelMenuAllianceTabEvents::OnAllianceLearnt(*_clan);
                                            if (now.IsRefused()) TellMissing();
                                        }});
    AskService(GetClanMembers{_clan->id}, {this, [this](auto& members) {
                                               if (members) _clan->CopyMembersFrom(*members), LoadInfo();
                                           }});
}

void PanelPopupAllianceClanInfo::TellMissing() {
    AskService(GetPendingClanInvites{QV_SignedIn::Me()});
    PanelMenuAllianceTabEvents::OnAllianceGone(_clan->id);
    PopupManager::Close(this);
    TellDeleted();
}

namespace {

// Reads any part of the ranking. Unlike GetBoard, it doesn't change the rows that the season has stored.
struct PartOfBoard : GetBoard {
    void Keep(const Reply&) const {}
};

}  // namespace

void PanelPopupAllianceClanInfo::ShowNoPoints() {
    labelSeason->SetText(AllianceTexts::NoSeasonPoints());
    labelSeason->SetColor(Theme::GetColor("dim"));
}

void PanelPopupAllianceClanInfo::LoadSeason() {
    Ptr<EventData> season = AllianceSeason::Shown();
    auto ranking = season ? season->GetLeaderboardWith_lb_tag("alliance") : nullptr;
    if (!ranking) return ShowNoPoints();
    PartOfBoard rows{GetBoard::Own(ranking->id, Ranked)};
    rows.start = _rankedFrom;
    AskService(rows, {this, [this](auto& board) {
                          if (board) ShowSeason(**board);
                      }});
}

void PanelPopupAllianceClanInfo::ShowSeason(const QV_GameScores& board) {
    auto own = std::ranges::find(board.global, _clan->id, [](auto& row) { return row->clanId; });
    const bool isThere = own != board.global.end();
    if (!isThere && board.global.size() == Ranked && board.global.back()->score >= 1)
        return _rankedFrom += Ranked, LoadSeason();
    if (!isThere) _rankedFrom = 0;
    if (!isThere || (*own)->score < 1) return ShowNoPoints();
    std::string points = FormatText("{0:N0}", std::int64_t((*own)->score));
    labelSeason->SetColor(Theme::GetColor("gold"));
    labelSeason->SetText(points + " · " + Localize("k_UI_EVENT_RANK", (*own)->rank));
}

// Whether the service has sent the alliance's data. In a leaderboard or a profile, little more than the name is known.
static bool IsKnown(const QV_Clan& clan) { return clan.memberMax > 0; }

void PanelPopupAllianceClanInfo::LoadInfo() {
    sign->Show(*_clan);
    labelTitle->SetText(UILabel::Plain(_clan->name));
    objFacts->SetActive(IsKnown(*_clan));
    UpdateJoinRequest();
    if (!IsKnown(*_clan)) return labelTag->SetText(""), labelDesc->SetKey("k_CONNECT_FETCH");
    std::string country = _clan->country.empty() ? "" : "  " + AllianceTexts::Country(_clan->country);
    labelTag->SetText(UILabel::Plain("[" + _clan->tag + "]" + country));
    labelDesc->SetText(UILabel::Plain(_clan->description));
    labelLeader->SetText(_clan->owner ? MachineSign::Name(*_clan->owner) : "");
    labelMembers->SetText(AllianceTexts::Members(*_clan));
    labelRating->SetText(FormatText("{0:N0}", std::int64_t(_clan->profileScores->hp)));
    labelType->SetText(AllianceTexts::Admission(_clan->privacy));
    labelDateCreated->SetText(_clan->creationTime.Text("yyyy/MM/dd"));
    _members.Show(*_clan, *gridMembers, *scrollMembers);
}

static bool TakesPlayer(const QV_Clan& clan) { return AllianceMembership::MayReturnTo(clan) && !clan.IsFull(); }

void PanelPopupAllianceClanInfo::UpdateJoinRequest() {
    bool isOpen = _clan->privacy == ::ClanPrivacy::open;
    bool hasAsked = AllianceManager::Instance->WaitsFor(*_clan);
    bool mayAsk = _clan->privacy != ::ClanPrivacy::invite && !AllianceManager::IsInAlliance();
    buttonJoin->Object().SetActive(IsKnown(*_clan) && !_isOwn && (mayAsk || !_inviteId.empty()));
    buttonLeave->SetActive(_isOwn && !QV_SignedIn::Player()->bIsClanOwner);
    SetActive(buttonDissolve, _isOwn && QV_SignedIn::Player()->bIsClanOwner);
    buttonDissolve->SetAlpha(_clan->CanBeDissolved() ? 1 : 0.5f);
    buttonJoin->SetAlpha((hasAsked && _inviteId.empty()) || !TakesPlayer(*_clan) ? 0.5f : 1);
    if (std::string wait = AllianceActions::TellWait(*_clan); !wait.empty()) return labelJoin->SetText(wait);
    labelJoin->SetKey(!_inviteId.empty() ? "k_ALLIANCE_INVITE_ACCEPT"
                      : isOpen           ? "k_ALLIANCE_BUTTON_JOIN"
                      : hasAsked         ? "k_ALLIANCE_BUTTON_REQUEST_PENDING"
                                         : "k_ALLIANCE_BUTTON_REQUEST");
}

void PanelPopupAllianceClanInfo::OnButton_Join() {
    if (TakesPlayer(*_clan) && AllianceManager::Instance->WaitsFor(*_clan) && _inviteId.empty())
        return void(
            PopupManager::TellNow(Localize("k_POP_ALLIANCE_AL_JOIN_TITLE"), Localize("k_POP_ALLIANCE_AL_ERROR_JOIN")));
    AllianceActions::Join(_clan, _inviteId);
}

void PanelPopupAllianceClanInfo::OnButton_Leave() {
    AllianceActions::CloseWithAlliance(*this);
    AllianceActions::Leave();
}
void PanelPopupAllianceClanInfo::OnButton_Dissolve() {
    AllianceActions::CloseWithAlliance(*this);
    AllianceActions::Dissolve();
}
