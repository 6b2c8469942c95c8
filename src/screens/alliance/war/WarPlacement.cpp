#include "screens/alliance/war/WarPlacement.h"

#include <utility>

#include "alliance/war/AllianceWarManager.h"
#include "engine/scene/Time.h"
#include "hub/AsyncGameManager.h"
#include "online/frontend/MachineSign.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "progression/EpisodeData.h"
#include "screens/alliance/MemberName.h"
#include "screens/nodemap/PanelMenuNodeSelect.h"
#include "screens/nodemap/PanelMenuNodeSelectObject.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/PanelTooltipEvents.h"

LAYOUT_CLASS(WarPlacement);

static AllianceWarManager& CurrentWar() { return *AllianceWarManager::Instance; }

// Whether this part of the map is only a path, on which no robot can stand.
static bool IsWay(int node) { return !CurrentWar().DefenseMap.episodeData->GetNode(0, node)->HasFight(); }

void WarPlacement::Begin(PanelMenuNodeSelect& map) {
    _map = &map;
    Object().SetActive(true);
    PanelMenuNodeSelect::OnSelectNodeEvent.Add(this, &WarPlacement::OnSelectPlacementNode);
    PanelMenuNodeSelect::OnSelectTeamEvent.Add(this, &WarPlacement::OnSelectTeam);
    Pick(-1, -1);
    RestartRoutine("DelayedUpdateEditTimeRemaining", DelayedUpdateEditTimeRemaining());
}

void WarPlacement::End() {
    PanelMenuNodeSelect::OnSelectNodeEvent.RemoveAll(this);
    PanelMenuNodeSelect::OnSelectTeamEvent.RemoveAll(this);
    if (_map && CurrentWar().HasEditLock()) Save();
    Object().SetActive(false);
    _map = nullptr;
}

void WarPlacement::ShowMembers() {
    AllianceWarManager& war = CurrentWar();
    bool hasMachines = false;
    for (int i = 0; auto* node = _map ? _map->GetNodeObject(i) : nullptr; ++i) {
        const ActiveMemberInfo* owner = war.DefenseMap.DefenderOf(i, war.Members());
        hasMachines |= owner && MachineSign::IsOn(owner->UserName);
        node->ShowMember(owner ? MemberName(owner->UserName) : IsWay(i) ? "" : Localize("k_WAR_STAND_IN"), 0);
    }
    const bool hasOwn = !PlayerData::Instance->m_teamSystem->m_allianceDefenseTeam.GetCharacterListForTeam().empty();
    const std::string info = Localize(hasOwn ? "k_WAR_EDIT_INFO" : "k_WAR_EDIT_INFO_ALONE");
    labelInfo->SetText(hasMachines ? info + " " + Localize("k_WAR_EDIT_MACHINES", MachineSign::Letter()) : info);
    if (_map) _map->MarkPlacement(nodeIndexForPlacementSwap, teamObjectIndexForPlacement);
}

void WarPlacement::Pick(int node, int slot) {
    nodeIndexForPlacementSwap = node, teamObjectIndexForPlacement = slot;
    _map->MarkPlacement(node, slot);
}

// Chooses one of the player's robots, which then moves to the next map node that the player presses. It may already
// stand on the map.
void WarPlacement::OnSelectTeam(int slot) {
    if (!CurrentWar().HasEditLock()) return GetEditAccessLock(-1, slot);
    Pick(-1, slot == teamObjectIndexForPlacement ? -1 : slot);
}

// Moves one of the player's robots to a node of the map. Returns false if the robot stands there already.
static bool Send(int slot, int node) {
    AllianceWarManager& war = CurrentWar();
    const Team& team = PlayerData::Instance->m_teamSystem->m_allianceDefenseTeam;
    auto last = team.m_characterSlots.begin() + slot;
    auto index = std::count_if(team.m_characterSlots.begin(), last, [](auto& at) { return bool(at.GetCharacter()); });
    const ActiveMemberInfo* own = war.GetActiveMemberInfo(QV_AsyncMultiplayer::userName);
    if (!own || index >= std::ssize(own->m_ListOfDefendingCharacters)) return true;
    int from = own->m_ListOfDefendingCharacters[std::size_t(index)].m_NodeID;
    if (from == node) return false;
    if (from < 0) war.PlaceDefender(int(index), node);
    else war.SwapDefenders(from, node);
    return true;
}

void WarPlacement::OnSelectPlacementNode(int node) {
    AllianceWarManager& war = CurrentWar();
    if (!war.CanPerformDefence() || IsWay(node)) return;
    if (!war.HasEditLock()) return GetEditAccessLock(node, -1);
    const int from = nodeIndexForPlacementSwap;
    auto isFree = [&](int place) { return !war.DefenseMap.DefenderOf(place, war.Members()); };
    if (teamObjectIndexForPlacement >= 0) {
        if (!Send(teamObjectIndexForPlacement, node)) return;
    } else if (from < 0) return Pick(node, -1);
    else if (from != node && isFree(from) && isFree(node))
        return Pick(node, -1), PanelNotificationTextEvents::AttemptShowText(Localize("k_WAR_EDIT_STAND_INS"), 3);
    else if (from != node) war.SwapDefenders(from, node);
    Pick(-1, -1);
    _map->RefreshNodes();
    ShowMembers();
}

// Tells the player that the game is asking for the right to edit the map. The text stays until the answer comes, at
// least 3 and at most 10 seconds.
void WarPlacement::TellThatHeWaits() {
    constexpr float Longest = 10, Least = 3;
    isWaiting = true;
    PanelNotificationTextEvents::AttemptShowText(Localize("k_WAR_EDIT_LOCK"), Color(0, 1, 0), Longest,
                                                 [self = Ref<WarPlacement>(this), read = Time::Unscaled() + Least] {
                                                     return (self && self->isWaiting) || Time::Unscaled() < read;
                                                 });
}

// When the right to edit the map arrives, the node or robot that the player has pressed is chosen.
void WarPlacement::GetEditAccessLock(int node, int slot) {
    if (!AsyncGameManager::CheckNetworkAvailable()) return;
    TellThatHeWaits();
    PanelConnectingEvents::ShowWaiting();
    ShowButton("k_WAR_EDIT_WAIT");
    CurrentWar().TryGetEditAccessLock({this, [this, node, slot](bool success) {
                                           OnGetEditAccess(success);
                                           if (success && _map) Pick(node, slot);
                                       }});
}

void WarPlacement::OnGetEditAccess(bool success) {
    isWaiting = false;
    PanelConnectingEvents::OnHideConnectEvent();
    const std::string mover = CurrentWar().MoverOfDefenders();
    if (!success)
        PanelTooltipEvents::ShowHint(
            labelEditWarTeam->Object(),
            mover.empty() ? Localize("k_ALLIANCE_SERVER_ERROR") : Localize("k_WAR_EDIT_BUSY", BusyMemberName(mover)));
    RestartRoutine("DelayedUpdateEditTimeRemaining", DelayedUpdateEditTimeRemaining());
}

Routine WarPlacement::DelayedUpdateEditTimeRemaining() {
    constexpr int LastSeconds = 5;
    for (;; co_await Seconds(0.5f)) {
        bool isEditing = CurrentWar().HasEditLock();
        if (isEditing) isUnsaved = CurrentWar().HasMovedDefenders();
        // The player's right to edit the map ended before the changes were saved.
        else if (std::exchange(isUnsaved, false))
            PanelNotificationTextEvents::AttemptShowText(Localize("k_WAR_EDIT_LOST"), 4);
        ShowButton(isEditing ? "k_WAR_EDIT_SAVE" : isWaiting ? "k_WAR_EDIT_WAIT" : "k_WAR_EDIT");
        labelEditTimeRemaining->SetText(isEditing ? QVAsyncTimer::FormattedTime(CurrentWar().EditTimeRemaining()) : "");
        if (isEditing && CurrentWar().EditTimeRemaining() <= LastSeconds) {
            Save();
            ShowButton("k_WAR_EDIT"), labelEditTimeRemaining->SetText("");
            co_await Seconds(LastSeconds);
        }
        if (!isEditing && (nodeIndexForPlacementSwap >= 0 || teamObjectIndexForPlacement >= 0)) Pick(-1, -1);
    }
}

void WarPlacement::OnButton_EditWarTeam() {
    if (CurrentWar().HasEditLock()) Save();
    else GetEditAccessLock(-1, -1);
}

static const char* WhatBecameOfIt(bool isSaved) {
    if (CurrentWar().WarStatus() == eAllianceWarStates::BATTLE)
        return isSaved ? "k_WAR_EDIT_SAVED_LAST" : "k_WAR_SET_UP_OVER";
    return isSaved ? "k_WAR_EDIT_SAVED" : "k_ALLIANCE_SERVER_ERROR";
}

void WarPlacement::Save() {
    isUnsaved = false;
    Pick(-1, -1);
    if (!CurrentWar().HasMovedDefenders()) return CurrentWar().SaveDefence({});
    CurrentWar().SaveDefence({this, [this](bool done) {
                                  // Cleared again, because DelayedUpdateEditTimeRemaining may have set it meanwhile.
                                  isUnsaved = false;
                                  PanelNotificationTextEvents::AttemptShowText(Localize(WhatBecameOfIt(done)), 4);
                              }});
}
