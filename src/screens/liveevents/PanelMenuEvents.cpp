#include "screens/liveevents/PanelMenuEvents.h"

#include <algorithm>

#include "core/GameClock.h"
#include "core/MatchTypes.h"
#include "fight/menu/MenuManagerEvents.h"
#include "hub/GameManager.h"
#include "online/records/QV_League.h"
#include "player/AccountLevel.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/XpLevels.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "screens/frame/UIManager.h"
#include "ui/PopupManager.h"
#include "ui/UISounds.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/PanelMenuLockedEvents.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/events/ScreenBackEvents.h"

LAYOUT_CLASS(PanelMenuEvents);

using Navigation = PanelMenuLockedEvents::NavigationState;

void PanelMenuEvents::InitializePanel() {
    _navButtonList = EventsSubNavigationInfo::Load();
    InitializePages();
    AddPage(int(eEventsState::LOCKED),
            {.open = [] { PanelMenuLockedEvents::OnShowLockedEvent(Navigation::EVENTS, false); },
             .close = [] { PanelMenuLockedEvents::OnHideLockedEvent(false); }});
    AddPage(int(eEventsState::EVENTS), {.open =
                                            [this] {
                                                objEvents->SetActive(true);
                                                LoadEvents();
                                            },
                                        .close =
                                            [this] {
                                                objEvents->SetActive(false);
                                                PanelMenuSubNavigationEvents::HideTabs();
                                            }});
    ScreenBackEvents::OnEventsBackEvent.Add(this, [this] { GoBack(); });
    ScreenBackEvents::OnEventsProgressEvent.Add(this, &PanelMenuEvents::OnEventsProgress);
    InitializeGroup();
}

void PanelMenuEvents::InitializePages() {
    panelNodes->Initialize(true);
    panelChat->Initialize(false);
    panelChat->OnMembers.Add(this, [this] { ShowPlayers(); });
    panelChat->OnClose.Add(this, [this] { ToggleChat(false); });
    objEvents->SetActive(false);
    SetActive(panelDifficulties, false);
    objNodeButtons->SetActive(false);
    AddPage(int(eEventsState::SELECT_EPISODE),
            {.open =
                 [this] {
                     panelDifficulties->EnableDifficultySelect(eventData, {this, &PanelMenuEvents::SelectEpisode});
                 },
             .close = [this] { SetActive(panelDifficulties, false); },
             .back = [this] { Go(eEventsState::EVENTS); }});
    AddPage(int(eEventsState::SELECT_NODE), {.open = [this] { ShowNodes(HasWon()); },
                                             .close =
                                                 [this] {
                                                     panelNodes->Disable(false);
                                                     ToggleChat(false);
                                                     objNodeButtons->SetActive(false);
                                                 },
                                             .back = [this] { OnButton_Difficulties(); },
                                             .stays = true});
    OnSelectEventEvent.Add(this, [this](Ptr<EventData> event) {
        if (!IsBusy() && event->mode == Mode()) ComeTo(event);
    });
    PanelMenuNodeSelect::OnProgressResetEvent.Add(this, [this] {
        if (IsShown() && State() == eEventsState::SELECT_NODE) LeaveMap();
    });
    auto refresh = [this] {
        if (IsShown() && State() == eEventsState::EVENTS) LoadEvents();
    };
    OnEventsRefreshEvent.Add(this, refresh);
    // Shows the list of events anew, because some events need a season pass.
    PlayerInventory::OnSeasonPassChangedEvent.Add(this, [refresh](bool, bool) { refresh(); });
    PanelMenuNavigationEvents::OnScreenShownEvent.Add(this, [] {
        auto isOnMap = [](auto* hub) { return hub->IsShown() && hub->State() == eEventsState::SELECT_NODE; };
        if (std::ranges::none_of(engine::FindAll<PanelMenuEvents>(), isOnMap)) UISounds::OnMusic("");
    });
}

// The music of the event's map.
static const char* MusicOf(const EventData& event) {
    switch (event.pveModeObjective) {
        case ePvEEventMode::CLASS:
            return "Audio_Event_Class";
        case ePvEEventMode::UNSTOPPABLE_GIANT:
            return "Audio_Event_Giant";
        default:
            return "Audio_Event_Show";
    }
}

void PanelMenuEvents::Go(eEventsState state) {
    bool isFirst = state == eEventsState::EVENTS || state == eEventsState::LOCKED;
    UIManager::OnMenuSubstateChangeEvent(isFirst ? 0 : 1);
    if (state != eEventsState::SELECT_NODE) {
        MenuManagerEvents::OnStageBackgroundEvent(Mode());
        MenuManagerEvents::OnCameraTransitionEvent(eMenuView::FIGHT);
    }
    UISounds::OnMusic(state == eEventsState::SELECT_NODE ? MusicOf(*eventData) : "");
    ShowPage(int(state));
    MenuEvents::OnPageShown("EVENTS", NameOf(state));
}

void PanelMenuEvents::PrepareEnablePanel(bool) {
    MapPosition::Current().m_gameMode = eGameMode::PVE_EVENT;
    PanelMenuSubNavigationEvents::HideTabs();
    if (!XpLevels::IsModeOpen(eGameMode::PVE_EVENT)) return Go(eEventsState::LOCKED);
    // Keeps live events open, even if an update raises the level that they need.
    AccountLevel::Open(eGameMode::PVE_EVENT);
    GameManager::Instance->CheckForNewEvents(false);
    GoOn();
}

void PanelMenuEvents::GoOn() {
    bool wasInFront = UIManager::StateMenu() == UIManager::MenuState::EVENTS || HasFought();
    if (!wasInFront) _cameAt = GameClock::Seconds();
    _asked = std::exchange(eventToShow, "");
    if (std::exchange(entersShown, false)) RestartRoutine("DelayedEnterAsked", DelayedEnterAsked());
    if (!eventData) eventData = Played();
    if (!eventData) Resume();
    if (_selectedCategory.empty() && eventData) _selectedCategory = eventData->category;
    StartRoutine("WatchEvent", WatchEvent());
    StartRoutine("DelayedFollowGroup", DelayedFollowGroup());
    if (HasWon()) return BeginTelling(), Go(eEventsState::SELECT_NODE);
    Ptr<EventData> asked = EventManager::Instance->GetEventWRTLeagueID(_asked);
    if (auto* tab = asked ? _navButtonList.GetCategory(asked->category) : nullptr) _selectedCategory = tab->m_tag;
    if (!_asked.empty() && !(eventData && eventData->LeagueID() == _asked)) return Go(eEventsState::EVENTS);
    const bool isAtGroups = State() == eEventsState::SELECT_BATTLEGROUP;
    const bool isOnMap = Page() == NoPage
                             ? HasFought() || BeginsOnMap()
                             : State() != eEventsState::EVENTS && !isAtGroups && (HasFought() || !IsMapOver());
    bool hasLostRun =
        std::exchange(Fought(), {}) && eventData && eventData->m_PvEMode && eventData->m_PvEMode->HasLostRun();
    bool isRunning = eventData && eventData->Status() == QV_LeagueStatus::Started && eventData->m_PvEMode;
    if (hasLostRun && isRunning) Say("k_CHAIN_LOST", "k_CHAIN_LOST_INFO");
    if (isRunning && eventData->m_PvEMode->IsUnderWay() && isOnMap) return GoToMap();
    const bool isChoosing = isAtGroups || State() == eEventsState::SELECT_EPISODE;
    Go(isRunning && isChoosing ? State() : eEventsState::EVENTS);
}

// Enters the event that the player asked for, once the page is ready and no popup is open.
Routine PanelMenuEvents::DelayedEnterAsked() {
    while (IsBusy() || PopupManager::Instance->PopupActive()) co_await NextFrame();
    Ptr<EventData> event = EventManager::Instance->GetEventWRTLeagueID(_asked);
    if (event && State() == eEventsState::EVENTS) OnSelectEventEvent(event);
}

Ptr<EventData>& PanelMenuEvents::Played() const { return MapPosition::Current().m_PvEEvent; }
std::string& PanelMenuEvents::LastLeague() const { return PlayerData::Instance->m_lastPvELeagueId; }

void PanelMenuEvents::Resume() {
    EventManager& events = *EventManager::Instance;
    Ptr<EventData> event = events.GetEventWRTLeagueID(LastLeague());
    if (!event || event->Status() != QV_LeagueStatus::Started) return;
    events.LoadPVE_EventEpisodeData(*event);
    if (event->m_PvEMode && event->m_PvEMode->IsUnderWay() && events.SelectEvent(event)) eventData = event;
}

void PanelMenuEvents::PrepareDisablePanel(bool instant) {
    StopRoutine("WatchEvent");
    StopRoutine("DelayedFollowGroup");
    StopRoutine("DelayedCheckPlace");
    StopRoutine("DelayedEnterAsked");
    ModeHub::PrepareDisablePanel(instant);
}

void PanelMenuEvents::LeaveMap() {
    Go(PanelMenuEpisodeSelect::IsOffered(*eventData) ? eEventsState::SELECT_EPISODE : eEventsState::EVENTS);
}

void PanelMenuEvents::OnButton_Difficulties() {
    if (objChat->IsActive()) ToggleChat(false);
    else if (!IsBusy()) LeaveMap();
}
