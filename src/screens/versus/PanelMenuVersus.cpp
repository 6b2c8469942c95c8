#include "screens/versus/PanelMenuVersus.h"

#include <algorithm>
#include <set>
#include <tuple>

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "engine/base/Sort.h"
#include "fight/menu/MenuManagerEvents.h"
#include "hub/GameManager.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/service/QV_AsyncChat.h"
#include "player/AccountLevel.h"
#include "player/PlayerData.h"
#include "player/items/EconomyEvents.h"
#include "player/items/XpLevels.h"
#include "progression/MapPosition.h"
#include "progression/NightlyRepair.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/PvPSeasons.h"
#include "progression/versus/VersusBout.h"
#include "screens/frame/UIManager.h"
#include "screens/liveevents/PanelPopupEventRewards.h"
#include "screens/liveevents/PanelPopupLeaderboard.h"
#include "screens/versus/PanelMenuVersusModeObject.h"
#include "screens/versus/PanelPopupFame.h"
#include "ui/PopupManager.h"
#include "ui/TileList.h"
#include "ui/events/PanelMenuLockedEvents.h"
#include "ui/events/PanelMenuSocialEvents.h"
#include "ui/events/PanelMenuSquadInfoEvents.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/events/ScreenBackEvents.h"

LAYOUT_CLASS(PanelMenuVersus);

using Navigation = PanelMenuLockedEvents::NavigationState;

void PanelMenuVersus::InitializePanel() {
    objModes->SetActive(false);
    panelMatch->DisableMatch();
    SetActive(panelProgress, false);
    AddPages();
    AddRivalsPages();
    panelMatch->OnAccept.Add(this, &PanelMenuVersus::Accept);
    panelMatch->OnFindNew.Add(this, [this] { FindMatch(true); });
    panelProgress->OnVersus.Add(this, [this] { Go(eVersusState::MODES); });
    panelProgress->OnRevenge.Add(this, &PanelMenuVersus::AvengeDefeat);
    panelProgress->OnNext.Add(this, [this] {
        if (IsRivals()) Go(eVersusState::RIVALS);
        else SelectMode(VersusBout::Current().event);
    });

    ScreenBackEvents::OnVersusBackEvent.Add(this, [this] { GoBack(); });
    ScreenBackEvents::OnVersusProgressEvent.Add(this, [this] {
        bool isOnMap = State() == eVersusState::SELECT_NODE;
        RestartRoutine("DelayedVersusProgress", isOnMap ? DelayedVersusProgressRivals() : DelayedVersusProgress());
    });
    QV_AsyncChat::OnNewNameEvent.Add(this, [](const std::string& before, const std::string& now) {
        VersusBout& bout = VersusBout::Current();
        if (QV_SignedIn::IsMatched(bout.wanted, before)) bout.wanted = bout.wantedName = now;
        if (bout.opponent && QV_SignedIn::IsMatched(bout.opponent->m_username, before))
            bout.opponent->m_username = bout.opponent->m_oppDisplayName = now;
    });
    OnChallengeEvent.Add(this, [this] {
        if (IsShown()) RestartRoutine("challenge", BeginChallenge());
    });
    OnVersusEventSelectEvent.Add(this, &PanelMenuVersus::SelectMode);
    OnVersusEventRewardsEvent.Add(this, [this](Ptr<EventData> event) {
        if (!IsBusy()) PanelPopupEventRewards::Open(event);
    });
    OnVersusEventLeaderboardEvent.Add(this, &PanelMenuVersus::LoadLeaderboard);
    auto standUp = [this] {  // the best robot may be another one after a repair
        if (!IsShown() || State() != eVersusState::MODES) return;
        plate->ShowBest(eGameMode::PVP_EVENT);
        for (auto& card : modeObjects)
            if (card->Object().IsActive()) card->LoadRobots();
    };
    PanelMenuSquadInfoEvents::OnItemsRefreshEvent.Add(this, standUp);
    NightlyRepair::OnRepaired.Add(this, standUp);
    EconomyEvents::OnRested.Add(this, standUp);
    OnVersusEventRefreshEvent.Add(this, [this](bool) {
        if (IsShown() && State() == eVersusState::MODES) LoadModes();
        if (IsShown() && State() == eVersusState::PROGRESS && !IsBusy()) panelProgress->ShowSeason();
    });
}

void PanelMenuVersus::AddPages() {
    AddPage(int(eVersusState::LOCKED), {.open =
                                            [] {
                                                UIManager::OnMenuSubstateChangeEvent(0);
                                                PanelMenuLockedEvents::OnShowLockedEvent(Navigation::VERSUS, false);
                                            },
                                        .close = [] { PanelMenuLockedEvents::OnHideLockedEvent(false); }});
    AddPage(int(eVersusState::MODES), {.open =
                                           [this] {
                                               MapPosition::Current().m_gameMode = eGameMode::PVP_EVENT;
                                               UIManager::OnMenuSubstateChangeEvent(0);
                                               UIManager::Instance->ToggleNavigation(true, false);
                                               objModes->SetActive(true);
                                               LoadModes();
                                           },
                                       .close =
                                           [this] {
                                               objModes->SetActive(false);
                                               PanelMenuSubNavigationEvents::HideTabs();
                                           }});
    AddPage(int(eVersusState::MATCH), {.open =
                                           [this] {
                                               tabs.Hide();
                                               VersusBout::Current().Resume();
                                               UIManager::OnMenuSubstateChangeEvent(1);
                                               panelMatch->EnableMatch();
                                           },
                                       .close =
                                           [this] {
                                               tabs.Show();
                                               panelMatch->DisableMatch();
                                           },
                                       .back = [this] { AskWhetherToLeaveMatch(); }});
    AddPage(int(eVersusState::PROGRESS), {.open =
                                              [this] {
                                                  UIManager::OnMenuSubstateChangeEvent(1);
                                                  SetActive(panelProgress, true);
                                                  panelProgress->SetProgress();
                                              },
                                          .close = [this] { SetActive(panelProgress, false); },
                                          .back = [this] { Go(eVersusState::MODES); }});
}

// Opens a page, and puts the right robots on the stage. The page with a fight's result does that itself.
void PanelMenuVersus::Go(eVersusState state) {
    if (state == eVersusState::MODES) {
        plate->ShowBest(eGameMode::PVP_EVENT);
    } else if (state != eVersusState::PROGRESS) {
        MenuManagerEvents::OnStageBackgroundEvent(eGameMode::PVP_EVENT);
        MenuManagerEvents::OnCameraTransitionEvent(eMenuView::FIGHT);
        MenuManagerEvents::ShowTeam({}, true, eMenuView::FIGHT);  // removes the robots of the last fight
    }
    ShowPage(int(state));
}

void PanelMenuVersus::AskWhetherToLeaveMatch() {
    const VersusBout& bout = VersusBout::Current();
    // The player can take revenge later, because the opponent stays in the list of attackers.
    if (!bout.avenges.empty()) return Go(eVersusState::RIVALS);
    bool isKept = bout.isChallenge;  // a challenge can still be answered later; any other opponent is lost
    PopupManager::Ask("PanelPopupYesNo", "back",
                      {.title = Localize("k_POP_VS_CANCEL_TITLE"),
                       .body = Localize(isKept ? "k_POP_VS_CANCEL_LATER" : "k_POP_VS_CANCEL_DESC"),
                       .closeButton = true,
                       .enterSaysYes = isKept,
                       .isDangerous = !isKept},
                      OnYes({this, [this] {
                                 Go(IsRivals() ? eVersusState::RIVALS : eVersusState::MODES);
                                 LeaveChallenge();
                             }}));
}

void PanelMenuVersus::PrepareEnablePanel(bool) {
    PanelMenuSubNavigationEvents::HideTabs();
    if (!XpLevels::IsModeOpen(eGameMode::PVP_EVENT)) return Go(eVersusState::LOCKED);
    // Once versus has opened, it stays open even if an update raises the level that it needs.
    AccountLevel::Open(eGameMode::PVP_EVENT);
    PvPSeasons::Join();
    RestartRoutine("WatchMatch", WatchMatch());
    PanelPopupFame::TellScore();
    VersusBout& bout = VersusBout::Current();
    // The menu has just opened, for example after a fight.
    bool isFirst = UIManager::StateMenu() == UIManager::MenuState::NULL_;
    if (bout.isFought && isFirst)
        return BeginTelling(), Go(bout.isChallenge ? eVersusState::MODES : eVersusState::PROGRESS);
    GameManager::Instance->CheckForNewEvents(false);
    bout.isFought = false;
    if (isFirst && HasFoughtRival()) return ReturnToMap();
    if (bout.isDue) return Go(eVersusState::MODES), void(RestartRoutine("challenge", BeginChallenge()));
    bool isThere = State() == eVersusState::RIVALS || (State() == eVersusState::MATCH && bout.opponent) ||
                   (State() == eVersusState::SELECT_NODE && HasFoughtRival());
    Go(isThere ? State() : eVersusState::MODES);
}

void PanelMenuVersus::PrepareDisablePanel(bool instant) {
    search.Cancel();
    StopAllRoutines();
    showsCompleted = false;  // the next visit begins with the running events
    ModeHub::PrepareDisablePanel(instant);
}

Routine PanelMenuVersus::BeginChallenge() {
    co_await NextFrame();  // waits until the screen is open
    if (std::exchange(VersusBout::Current().isDue, false)) ShowTeam();
}

void PanelMenuVersus::LeaveChallenge() {
    using State = UIManager::MenuState;
    auto from = std::exchange(VersusBout::Current().metAt, std::nullopt);
    if (!from) return;
    UIManager::Instance->ReturnTo(*from);
    if (from->screen == State::SOCIAL) UIManager::Instance->ShowSocial(eSocialState::FRIENDS);
    UIManager::Instance->LeaveSquads(State::VERSUS);
}

static bool HasFoughtIn(const EventData& event) {
    auto record = PvPProgressionData::Own().m_EventSpecificDataHandler.GetEventSpecificData(event.LeagueID());
    return event.Score() > 0 || (record && record->m_WinCount + record->m_LoseCount > 0);
}

// Completed events are only listed for some days, and only if the player has fought in them.
List<EventData> PanelMenuVersus::EventsOf(bool completed) {
    auto events = EventManager::Instance->GetEvents(eGameMode::PVP_EVENT, QV_LeagueStatus::None);
    std::int64_t shown = GameSwitches::Now().m_FinishedEventShownHours * 3600;
    std::erase_if(events, [=](auto& event) {
        if (completed != (event->Status() == QV_LeagueStatus::Completed)) return true;
        if (!completed) return event->league->timeRemaining <= 0;
        return !HasFoughtIn(*event) || event->league->endTimeStamp + shown < GameClock::Seconds();
    });
    StableSort(events, std::greater(), [=](auto& event) {
        if (completed) return std::tuple(true, true, event->league->endTimeStamp);
        bool runs = event->Status() == QV_LeagueStatus::Started;
        return std::tuple(runs, event->IsPlayerLevelEligible(), std::int64_t(event->priority));
    });
    std::set<std::string> names;
    if (!completed) std::erase_if(events, [&](auto& event) { return !names.insert(event->league->name).second; });
    return events;
}

void PanelMenuVersus::LoadModes() {
    objSeason->EnableSeason(PvPSeasons::Active());
    bool hasCompleted = !EventsOf(true).empty();
    showsCompleted = showsCompleted && hasCompleted;
    std::vector<std::string> pages;
    if (hasCompleted) pages = {Localize("k_RUNNING"), Localize("k_COMPLETED")};
    widgetBelowTabs->transform().SetLocalScale(glm::vec3(hasCompleted ? 0.93f : 1));
    PanelMenuSubNavigationEvents::OnSubNavigationNavEvent(hasCompleted ? int(showsCompleted) : -1, pages,
                                                          [this](int page) {
                                                              showsCompleted = page == 1;
                                                              LoadModes();
                                                              return true;
                                                          });
    auto events = EventsOf(showsCompleted);
    std::vector<std::string> cards;
    auto add = [&](eVersusMode mode, const Ptr<EventData>& event) {
        if (cards.size() == modeObjects.size()) AddTile(modeObjects, *gridModes);
        modeObjects[cards.size()]->EnableMode(mode, event);
        cards.push_back(event ? event->LeagueID() : std::string(NameOf(mode)));
    };
    if (!showsCompleted) add(eVersusMode::SINGLE, {});
    for (auto& event : events) add(eVersusMode::TAG, event);
    if (!showsCompleted) add(eVersusMode::RIVALS, {});
    for (std::size_t i = cards.size(); i < modeObjects.size(); ++i) modeObjects[i]->DisableMode();
    gridModes->Reposition();
    ShowRow(std::move(cards), *scrollModes, *gridModes);
}
