#include "config/Localization.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_League.h"
#include "online/records/QV_User.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"
#include "screens/alliance/events/PanelPopupNodePlayers.h"
#include "screens/liveevents/PanelMenuEvents.h"
#include "screens/nodemap/PanelMenuNodeSelectObject.h"

static Ptr<QV_User> FindPlayer(const EventData& event, const std::string& userName) {
    const Ptr<QV_LeagueGroup>& group = event.league->groupInfo;
    for (auto& user : group ? group->userList : List<QV_User>())
        if (user->IsMatched(userName)) return user;
    // A player who has joined after the list of players was fetched.
    return QV_User::Create(userName, QV_Login_Type::UserName);
}

void PanelMenuEvents::InitializeGroup() {
    CooperativeTargets::OnChanged.Add(this, &PanelMenuEvents::OnGroupChanged);
    PanelMenuNodeSelect::OnSelectNodeEvent.Add(this, [this](int node) {
        bool isHere = IsShown() && State() == eEventsState::SELECT_NODE && !IsBusy();
        if (!isHere || !eventData->IsCoopBased() || eventData->m_PvEMode->GetNodePlayable(node)) return;
        if (!eventData->coopTargets->GetPlayersAt(node).empty()) ShowPlayersAt(node);
        else if (eventData->coopTargets->GetTargetByFightIndex(node)) ShowPlayers();
    });
    PanelMenuNodeSelect::OnWhoIsHereEvent.Add(this, [this](int node) {
        if (IsShown() && State() == eEventsState::SELECT_NODE && !IsBusy()) ShowPlayersAt(node);
    });
}

void PanelMenuEvents::ShowPlayers() {
    if (!eventData->IsCoopBased()) return LoadLeaderboard(eventData);
    PanelPopupNodePlayers::OpenForGroup(
        [event = eventData] { return event->coopTargets->GetTotalPlayerList(); },
        [event = eventData](const std::string& name) { return FindPlayer(*event, name); });
}

void PanelMenuEvents::ShowPlayersAt(int node) {
    PanelPopupNodePlayers::OpenForPlace(
        [event = eventData, node] { return event->coopTargets->GetPlayerListAt(node); },
        [event = eventData](const std::string& name) { return FindPlayer(*event, name); });
}

void PanelMenuEvents::OnButton_Players() {
    if (!IsBusy()) ShowPlayers();
}

// Shows at each node of the map who else stands there, and whether the opponent is beaten.
void PanelMenuEvents::ShowGroup() {
    if (!eventData->IsCoopBased()) return;
    for (int i = 0; auto* place = panelNodes->GetNodeObject(i); ++i) {
        if (place->Index() < 0) continue;
        auto players = eventData->coopTargets->GetPlayersAt(i);
        place->ShowMember(players.empty() ? ""
                          : players.size() == 1
                              ? Localize("k_COOP_PLAYER_HERE", MachineSign::Name(*FindPlayer(*eventData, players[0])))
                              : Localize("k_COOP_PLAYERS_HERE", players.size()),
                          0, true);
        if (auto* target = eventData->coopTargets->GetTargetByFightIndex(i); target && target->IsAchieved())
            place->ShowBeaten();
    }
}

void PanelMenuEvents::OnGroupChanged(EventData& event) {
    if (IsShown() && State() == eEventsState::EVENTS) return LoadEvents();
    if (IsShown() && &event == eventData.Get()) WhenFree({this, &PanelMenuEvents::FollowGroup});
}
void PanelMenuEvents::FollowGroup() {
    if (State() != eEventsState::SELECT_NODE) return;
    auto before = CurrentPlace();
    if (EndsWithOthers()) return;
    if (before != CurrentPlace() || !eventData->m_PvEMode->IsUnderWay()) return GoToMap();
    panelNodes->RefreshNodes();
    ShowGroup();
}

// Asks regularly, because an opponent that other players have beaten is gone for this player, too.
Routine PanelMenuEvents::DelayedFollowGroup() {
    for (;; co_await Seconds(5))
        if (eventData && eventData->IsCoopBased() && State() == eEventsState::SELECT_NODE)
            eventData->coopTargets->Refresh();
}
