#include "alliance/war/AllianceWarManager.h"
#include "alliance/war/AllianceWarRules.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/PerRun.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "online/backend/QV_SignedIn.h"
#include "platform/internet/QVAsyncTimer.h"
#include "progression/PlayedMap.h"
#include "screens/alliance/MemberName.h"
#include "screens/alliance/war/PanelMenuAllianceWars.h"
#include "screens/alliance/war/WhyNot.h"
#include "screens/frame/UIManager.h"
#include "screens/nodemap/MapFight.h"
#include "screens/nodemap/PanelMenuNodeSelectObject.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelNotificationEvents.h"

int& PanelMenuAllianceWars::FoughtNode() {
    static PerRun<int> node = -1;
    return node;
}

void PanelMenuAllianceWars::ForgetFight() {
    StopRoutine("DelayedEventsProgress");
    FoughtNode() = -1;
}

bool PanelMenuAllianceWars::HasWon() const {
    const std::vector<WarPlace>& places = War().MapData.Places;
    std::size_t node = std::size_t(FoughtNode());
    return FoughtNode() >= 0 && node < places.size() && places[node].CapturedBy == QV_SignedIn::userName;
}

// Shows the alliance's own map until the battle begins, and then the rival's.
void PanelMenuAllianceWars::ShowNodes() {
    isRivalsMap = War().WarStatus() >= eAllianceWarStates::BATTLE;
    bool progress = HasWon();
    WarMapData& map = isRivalsMap ? War().MapData : War().DefenseMap;
    map.GoToOpenPlace();
    int node = progress ? FoughtNode() : map.m_currentNodeIndex;
    // Lets others fight at the node, because the player hasn't started the fight there, or has lost it.
    if (isRivalsMap && !progress) War().ReleaseFightLock();
    panelNodes->SetGate({this, &PanelMenuAllianceWars::AskForNode});
    panelNodes->EnableNodeSelect(map.Mode(), map.episodeData, {0, 0, 0, node}, progress,
                                 {this, &PanelMenuAllianceWars::OnNodeSelect});
    objScore->SetActive(isRivalsMap);
    if (isRivalsMap) ShowFighters(), RestartRoutine("DelayedUpdateScore", DelayedUpdateScore());
    else panelPlacement->Begin(*panelNodes), panelPlacement->ShowMembers(), War().SendGrownGuards();
}

void PanelMenuAllianceWars::HideNodes() {
    StopRoutine("DelayedUpdateScore");
    panelPlacement->End();
    panelNodes->Disable(false);
    objScore->SetActive(false);
}

// The points for capturing a map node. Each attack on it that has failed lowers them.
static std::string WhatItBrings(const WarPlace& place, bool helpsOthers) {
    const int attempt = place.Attempts + 1;
    std::string points = std::to_string(AllianceWarScoreInfo::Instance().PointsFor(attempt));
    if (attempt > 1) points = Localize("k_WAR_TRY", attempt, points);
    return Localize(helpsOthers ? "k_WAR_TAKE_FIRST" : "k_UI_EVENT_POINTS", points);
}

// Shows at each map node who has captured it or is fighting there. At the other nodes that can be attacked, shows how
// many points they would bring.
void PanelMenuAllianceWars::ShowFighters() {
    const std::vector<WarPlace>& places = War().MapData.Places;
    for (int i = 0; i < int(places.size()); ++i) {
        const WarPlace& place = places[std::size_t(i)];
        const WarFighter fighter = place.IsTaken() ? WarFighter{place.CapturedBy} : War().FighterAt(i);
        const std::string& who = fighter.UserName;
        auto* node = panelNodes->GetNodeObject(i);
        if (!node) continue;
        const bool isOpen = node->Status() == eStatus::UNLOCKED || node->Status() == eStatus::ACTIVE;
        const bool helpsOthers =
            node->Status() == eStatus::UNLOCKED && !PlayedMap::GetInfluenced(*node->Data()).empty();
        node->ShowMember(who.empty()       ? isOpen ? WhatItBrings(place, helpsOthers) : ""
                         : place.IsTaken() ? MemberName(who)
                                           : BusyMemberName(who),
                         fighter.Until > 0 ? fighter.Until - GameClock::Seconds() : 0);
    }
}

Routine PanelMenuAllianceWars::DelayedUpdateScore() {
    for (;; co_await Seconds(1)) {
        labelScore->SetText(FormatText("{0} : {1}", War().Points(), War().RivalPoints()));
        labelTimer->SetText(Localize(War().MapData.IsAllTaken() ? "k_WAR_TIME_BYE_CONDITION" : "k_WAR_TIME_BATTLE",
                                     QVAsyncTimer::FormattedTime(War().TimeRemaining())));
        ShowFighters();
    }
}

void PanelMenuAllianceWars::AskForNode(int node, Callback<bool> answer) {
    if (!War().CanAttack()) return answer(false);
    if (War().HasFightLock(node)) return answer(true);
    if (!AsyncGameManager::CheckNetworkAvailable()) return answer(false);
    PanelConnectingEvents::ShowWaiting();
    War().TryGetFightAccessLock(node, {this, [this, node, answer](bool isFree) {
                                           PanelConnectingEvents::OnHideConnectEvent();
                                           if (!isFree)
                                               PanelNotificationTextEvents::AttemptShowText(WhyNotFightAt(node), 3);
                                           answer(isFree);
                                       }});
}

void PanelMenuAllianceWars::OnNodeSelect(int node, int fight) {
    if (IsBusy()) return;
    auto enter = [] { GameManager::Instance->AttemptChangeState(eGameState::GAME); };
    if (MapFight().Begin(fight, enter)) FoughtNode() = node;
}

// After a victory, shows the captured node and the paths that it opens.
Routine PanelMenuAllianceWars::DelayedEventsProgress() {
    const bool isLast = HasWon() && War().MapData.IsAllTaken();
    if (HasWon()) co_await panelNodes->ShowProgress();
    FoughtNode() = -1;
    EndTelling();
    if (War().MapData.TakeLateWin()) Say("k_EVENT_ENDED", "k_WAR_WON_TOO_LATE");
    while (PopupManager::Instance->PopupActive()) co_await NextFrame();
    Go(isLast ? eAllianceWarUIState::HOME : StateNow());
}
