#include <algorithm>

#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/frontend/MachineSign.h"
#include "online/records/MatchCalls.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_Session.h"
#include "online/records/QV_Sessions.h"
#include "player/PlayerData.h"
#include "player/Team.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/PlayerProgressionData.h"
#include "progression/mapfight/EntryFee.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "progression/versus/VersusBout.h"
#include "progression/versus/VersusResult.h"
#include "robots/CharacterDetails.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/UIManager.h"
#include "screens/nodemap/MapFight.h"
#include "screens/squadselect/TeamRequest.h"
#include "screens/versus/PanelMenuVersus.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"

bool PanelMenuVersus::IsRivals() { return VersusBout::Current().mode == eVersusMode::RIVALS; }

void PanelMenuVersus::AddRivalsPages() {
    SetActive(panelRivals, false);
    panelNodes->Initialize(true);
    AddPage(int(eVersusState::RIVALS), {.open =
                                            [this] {
                                                MapPosition::Current().m_gameMode = eGameMode::PVP_RIVAL;
                                                UIManager::OnMenuSubstateChangeEvent(1);
                                                UIManager::Instance->ToggleNavigation(true, false);
                                                panelRivals->EnableRivals();
                                            },
                                        .close =
                                            [this] {
                                                SetActive(panelRivals, false);
                                                PanelMenuSubNavigationEvents::HideTabs();
                                            },
                                        .back = [this] { Go(eVersusState::MODES); }});
    AddPage(int(eVersusState::SELECT_NODE), {.open = [this] { ShowNodes(); },
                                             .close = [this] { panelNodes->Disable(false); },
                                             .back = [this] { Go(eVersusState::RIVALS); },
                                             .stays = true});
    panelRivals->OnFind.Add(this, &PanelMenuVersus::FindRival);
    panelRivals->OnContinue.Add(this, [this] {
        if (IsBusy()) return;
        VersusBout::Current().GoOn();
        Go(eVersusState::SELECT_NODE);
    });
    panelRivals->OnQuit.Add(this, [this] {
        if (IsBusy()) return;
        PanelMenuNodeSelect::AskToQuit({this, [this] {
                                            EntryFee::GiveBackUnfought(PvPRivalProgressionData::Current());
                                            PvPRivalProgressionData::Current().ResetProgression();
                                            PlayerSaveData::Instance->Save();
                                            VersusBout::Current().isFought = false;
                                            panelRivals->EnableRivals();
                                        }});
    });
    OnVersusRivalsSelectEvent.Add(this, [this] { WhenFree({this, &PanelMenuVersus::SelectRivals}); });
    OnRivalsDefenseSelectEvent.Add(this, &PanelMenuVersus::EditDefense);
    OnRivalsRevengeSelectEvent.Add(this, &PanelMenuVersus::TakeRevenge);
    PanelMenuNodeSelect::OnProgressResetEvent.Add(this, [this] {
        if (!IsShown() || State() != eVersusState::SELECT_NODE) return;
        VersusBout::Current().isFought = false;
        Go(eVersusState::RIVALS);
    });
    QV_Sessions::OnChangedEvent.Add(this, [this] {
        if (!IsShown() || IsBusy()) return;
        if (State() == eVersusState::RIVALS) panelRivals->EnableRivals();
        if (State() == eVersusState::MODES) LoadModes();
    });
}

void PanelMenuVersus::SelectRivals() {
    AskService(GetSessions{.user = QV_SignedIn::Me(), .limit = 50});  // fetches new attacks on the player
    Go(eVersusState::RIVALS);
}

void PanelMenuVersus::EditDefense(int slot) {
    if (IsBusy()) return;
    Team& team = PlayerData::Instance->RivalDefenseTeam();
    UIManager::Instance->ShowSquadSelectTeam({.mode = eGameMode::PVP_DEFENSE,
                                              .slot = slot,
                                              .places = team.GetUnlockedSlotCount(),
                                              .rules = PvPRivalProgressionData::Rules(),
                                              .done = {this, [] {
                                                           PvPRivalProgressionData::Current().OnDefenseChanged();
                                                           PlayerSaveData::Instance->Save(SaveTo::ServiceNow);
                                                       }}});
}

// The player chooses a team before the search, as in all modes, because opponents that the game generates depend on it.
void PanelMenuVersus::FindRival(const std::string& name) {
    if (IsBusy() || !AsyncGameManager::CheckNetworkAvailable()) return;
    if (PlayerData::Instance->RivalDefenseTeam().GetNonEmptySlotCount() == 0)
        return Say("k_POP_EMPTY_DEFENSE_TITLE", "k_POP_EMPTY_DEFENSE_DESC");
    VersusBout& bout = VersusBout::Current();
    bout.Choose(eVersusMode::RIVALS, {});
    bout.wanted = name;
    if (name.empty()) return ShowTeam();
    // First checks that this player exists, so that nobody chooses a team because of a typing error.
    auto found = [this] {
        VersusBout::Current().wantedName = MachineSign::Name(*search.User());
        ShowTeam();
    };
    RestartRoutine("DelayedSearch", DelayedSearch(false, {this, found}));
}

void PanelMenuVersus::TakeRevenge(const std::string& session) {
    Ptr<QV_Session> lost = QV_SignedIn::Player()->sessions->GetSession(session);
    if (IsBusy() || !lost || !lost->CanTakeRevenge()) return;
    const QV_SessionUserInfo& rival = lost->OppnInfo();
    GoBehindLineOf({.wanted = rival.userName,
                    .wantedName = MachineSign::Name(rival.DisplayName(), rival.bIsBot),
                    .avenges = session,
                    .seen = PvPRivalProgressionData::FaceOf(*lost)});
}

// Attacks the defence team of the player who has just won. If the winner has also beaten the player's defence team,
// this revenge counts for both defeats.
void PanelMenuVersus::AvengeDefeat() {
    const auto winner = VersusBout::Current().opponent;
    if (IsBusy() || !winner) return;
    const List<QV_Session> lost = PvPRivalProgressionData::Revenges();
    auto raid = std::ranges::find(lost, winner->m_username, [](auto& fight) { return fight->OppnName(); });
    const VersusOpponents::Robots winners = winner->GetTeamDetails();
    GoBehindLineOf({.wanted = winner->m_username,
                    .wantedName = winner->ShownName(),
                    .avenges = raid == lost.end() ? "" : (*raid)->id,
                    .seen = winners.at(0)->Info(),
                    .winners = winners});
}

void PanelMenuVersus::GoBehindLineOf(VersusBout rivals) {
    if (!AsyncGameManager::CheckNetworkAvailable()) return;
    // The attack that is under way, which was paid for, would be lost.
    if (PvPRivalProgressionData::Current().m_bPvpRivalSessionOn) return Say("k_VS_EVENT_RIVALS", "k_VS_RIVAL_BUSY");
    rivals.mode = eVersusMode::RIVALS;
    VersusBout::Current() = std::move(rivals);
    ShowTeam();
}

void PanelMenuVersus::BeginRun() {
    VersusBout& bout = VersusBout::Current();
    PvPRivalProgressionData::Current().Begin(bout.opponent, bout.avenges, VersusResult::PointsOfWin(bout));
    bout.before = VersusProgressDisplay::Now(bout.mode, nullptr);
    PlayerSaveData::Instance->Save(SaveTo::Service);
    OnRunBegun();
    Go(eVersusState::SELECT_NODE);
}

bool PanelMenuVersus::HasFoughtRival() {
    return IsRivals() && VersusBout::Current().node >= 0 && PvPRivalProgressionData::Current().m_bPvpRivalSessionOn;
}

void PanelMenuVersus::ReturnToMap() {
    BeginTelling();
    Go(eVersusState::SELECT_NODE);
}

bool PanelMenuVersus::HasOpenedWay() const {
    return IsTelling() && VersusBout::Current().node != PvPRivalProgressionData::Current().m_currentNodeIndex;
}

void PanelMenuVersus::ShowNodes() {
    UIManager::OnMenuSubstateChangeEvent(1);
    if (!IsTelling()) UIManager::Instance->ToggleNavigation(true, false);
    const PvPRivalProgressionData& run = PvPRivalProgressionData::Current();
    const bool isOpened = HasOpenedWay();
    int node = isOpened ? VersusBout::Current().node : run.m_currentNodeIndex;
    panelNodes->EnableNodeSelect(eGameMode::PVP_RIVAL, run.GetCurrentEpisode(), {0, 0, 0, node}, isOpened,
                                 {this, &PanelMenuVersus::OnNodeSelect});
}

void PanelMenuVersus::OnNodeSelect(int, int fight) {
    if (IsBusy()) return;
    auto enter = [] { GameManager::Instance->AttemptChangeState(eGameState::GAME); };
    int node = PvPRivalProgressionData::Current().m_currentNodeIndex;
    if (MapFight().Begin(fight, enter)) VersusBout::Current().node = node;
}

Routine PanelMenuVersus::DelayedVersusProgressRivals() {
    if (HasOpenedWay()) co_await panelNodes->ShowProgress();
    EndTelling();
    while (PopupManager::Instance->PopupActive()) co_await NextFrame();
    if (State() == eVersusState::SELECT_NODE) Go(eVersusState::SELECT_NODE);
}
