#include "screens/alliance/events/PanelMenuAllianceEvents.h"

#include "alliance/AllianceSeason.h"
#include "alliance/economy/AllianceBoostManager.h"
#include "alliance/events/AllianceEventProgressionData.h"
#include "config/ClanRulesData.h"
#include "core/GameClock.h"
#include "hub/GameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/records/QV_League.h"
#include "online/service/QV_AsyncChat.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/AllianceRivalData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/mapfight/EntryFee.h"
#include "screens/alliance/PanelPopupAllianceLeaderboard.h"
#include "screens/alliance/events/PanelPopupBattlegroupUserStats.h"
#include "screens/liveevents/EntryFee.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/ScreenBackEvents.h"

LAYOUT_CLASS(PanelMenuAllianceEvents);

void PanelMenuAllianceEvents::InitializePanel() {
    InitializePages();
    InitializeMap();
    AddPage(int(eEventsState::EVENTS), {.open =
                                            [this] {
                                                objEvents->SetActive(true);
                                                OnToggleTabs(true);
                                                LoadEvents();
                                            },
                                        .close =
                                            [this] {
                                                objEvents->SetActive(false);
                                                OnToggleTabs(false);
                                            }});
    AddPage(int(eEventsState::SELECT_BATTLEGROUP),
            {.open = [this] { panelBattleGroups->ShowBattleGroupSelect(eventData); },
             .close = [this] { SetActive(panelBattleGroups, false); },
             .back =
                 [this] {
                     if (!panelBattleGroups->GoBack()) Go(eEventsState::EVENTS);
                 }});
    SetActive(panelAllianceProgress, false);
    SetActive(panelBattleGroups, false);
    panelBattleGroups->OnEnterMap.Add(this, [this](int map) {
        // Returning to a map that was begun costs nothing.
        eventData->m_PvEMode->IsUnderWay() ? Enter(map) : PayEntry(map);
    });
    // Another battle group's map is only shown in small, because nothing on it could be pressed.
    panelBattleGroups->OnSpectate.Add(this, [this](int group) {
        if (AllianceEventProgressionData::Of(eventData)->ActiveEventSet())
            PanelPopupBattlegroupUserStats::Open(eventData, group);
    });
    AllianceEventProgressionData::OnEventSetsChanged.Add(this, &PanelMenuAllianceEvents::OnEventSetsChanged);
    PanelMenuNodeSelectChat::OnWanted.Add(this, [this] {
        if (IsShown() && State() == eEventsState::SELECT_NODE) OnButton_Chat();
    });
    objSeasonComplete->OnLeaderboard.Add(this, [] { PanelPopupAllianceLeaderboard::Open(AllianceSeason::Previous()); });
    AllianceBoostManager::OnMultiplierChanged.Add(this, [this] { objSeason->UpdateStanding(); });
    ScreenBackEvents::OnAllianceEventsProgressEvent.Add(this, [this] {
        if (IsShown()) OnEventsProgress();
    });
    OnSelectEventEvent.Add(this, [this](Ptr<EventData> event) {
        if (!IsBusy() && event->allianceRivalData) SelectDuel(event);
    });
    EventData::OnScoreUpdatedEvent.Add(this, [this](EventData& event, auto&&...) {
        if (event.mode == eGameMode::ALLIANCE_SEASONS && State() == eEventsState::EVENTS && IsShown()) LoadSeason();
    });
}

void PanelMenuAllianceEvents::PrepareEnablePanel(bool) {
    MapPosition::Current().m_gameMode = eGameMode::ALLIANCE_EVENT;
    GameManager::Instance->CheckForNewEvents(false);
    PanelMenuPlayerEvents::OnEnergyShownEvent(eEnergyMode::ALLIANCE_EVENTS);
    RestartRoutine("DelayedUpdateSeasonLB", DelayedUpdateSeasonLB());
    // Frees the map node that is still reserved for the player, if the player has left the map without a fight.
    if (auto* record = AllianceEventProgressionData::Of(Played())) record->ReleaseLock();
    EntryFee::GiveBack();
    CheckAlliance();
    bool hasFought = HasFought();
    GoOn();
    RestartRoutine("DelayedUpdatePlaces", DelayedUpdatePlaces(hasFought));
    if (State() != eEventsState::EVENTS) OnToggleTabs(false);
}

void PanelMenuAllianceEvents::PrepareDisablePanel(bool instant) {
    if (panelAllianceProgress->Object().IsActive()) ForgetFight(), EndTelling();
    PanelMenuEvents::PrepareDisablePanel(instant);
}

void PanelMenuAllianceEvents::ForgetFight() {
    PanelMenuEvents::ForgetFight();
    SetActive(panelAllianceProgress, false);
    AllianceSeason::ForgetLastFight();
}

// After a change of alliance, the player starts with a new team and new maps.
void PanelMenuAllianceEvents::CheckAlliance() {
    std::string& last = PlayerData::Instance->m_lastPlayedClanID;
    std::string before = std::exchange(last, QV_SignedIn::ClanId());
    if (before.empty() || before == last) return;
    PlayerData::Instance->m_teamSystem->GetTeam(Mode())->Reset();
    for (auto& event : EventManager::Instance->GetEvents(Mode(), QV_LeagueStatus::Started)) {
        EventManager::Instance->LoadPVE_EventEpisodeData(*event);
        if (event->m_PvEMode) event->m_PvEMode->ResetProgression();
    }
    eventData = Played() = nullptr;
    LastLeague().clear();
}

Ptr<EventData>& PanelMenuAllianceEvents::Played() const { return MapPosition::Current().m_AllianceEvent; }
std::string& PanelMenuAllianceEvents::LastLeague() const { return PlayerData::Instance->m_lastAllianceLeagueId; }

void PanelMenuAllianceEvents::LoadEvents() {
    AllianceSeason::Join();
    LoadSeason();
    EventManager& manager = *EventManager::Instance;
    List<EventData> events;
    // Between two seasons no event can be played, and the result of the previous season takes the place of the events.
    if (AllianceSeason::Active()) {
        events = manager.GetEvents(Mode(), QV_LeagueStatus::Started);
        for (auto& event : events) manager.LoadPVE_EventEpisodeData(*event);
        if (Ptr<EventData> duel = AllianceSeason::Duel()) {
            events.insert(events.begin(), duel);
            if (!duel->allianceRivalData->Own()) manager.GetLeaderboards(*duel);
        }
    }
    std::erase_if(events, [](auto& event) { return !event->league->IsEndless() && event->league->timeRemaining <= 0; });
    DisplayEvents(events);
    bool isBetweenSeasons = objSeasonComplete->Object().IsActive();
    objAbout->SetActive(!isBetweenSeasons);
    if (isBetweenSeasons) objEmpty->SetActive(false);
}

// Shows the current season or, between two seasons, the result of the previous one.
void PanelMenuAllianceEvents::LoadSeason() {
    Ptr<EventData> active = AllianceSeason::Active(), previous = active ? nullptr : AllianceSeason::Previous();
    objSeason->EnableSeason(active);
    objSeason->UpdateStanding();
    if (previous) objSeasonComplete->EnableSeason(*previous, _hasNoBoard);
    else SetActive(objSeasonComplete, false);
}

Routine PanelMenuAllianceEvents::DelayedUpdateSeasonLB() {
    const int calm = ClanRulesData::Instance().leaderboards_refresh_time_sec;
    auto answered = [this](auto&, bool isThere) {
        if (!isThere && !std::exchange(_hasNoBoard, true)) LoadSeason();
    };
    for (;;) {
        const int pause = QV_AsyncChat::IsConnected() ? calm : (calm + 1) / 2;
        AskService(GetClanSavedData::Own());
        const Ptr<EventData> season = AllianceSeason::Shown();
        if (season) EventManager::Instance->GetLeaderboards(*season, {}, {this, answered});
        if (auto duel = AllianceSeason::Duel()) EventManager::Instance->GetLeaderboards(*duel);
        const std::int64_t asked = GameClock::Seconds();
        for (int i = 0; i < pause && GameClock::Seconds() - asked < pause && season == AllianceSeason::Shown(); ++i) {
            if (i % 5 == 0) AskService(GetClanWallet{QV_SignedIn::ClanId()});
            co_await Seconds(1);
        }
    }
}

// Asks for the duel's entry fee. If there is nothing to pay, shows the ranking of the duel.
void PanelMenuAllianceEvents::SelectDuel(Ptr<EventData> duel) {
    int price = duel->EntryPrice(0);
    if (price < 1) return PanelPopupAllianceLeaderboard::Open(duel);
    EntryFee::Ask(duel, price, "PaidAllianceDuel", {this, [=, this](bool hasPaid) {
                                                        if (!hasPaid) return;
                                                        duel->IsPaidOnce = true;
                                                        duel->SaveProgress();
                                                        LoadEvents();
                                                    }});
}

// Opens an event from elsewhere, for example from the news. Between two seasons, only says that there are no events.
void PanelMenuAllianceEvents::ComeTo(Ptr<EventData> event) {
    if (!AllianceSeason::Active()) return Say("k_NO_SEASON_EVT_TITLE", "k_NO_SEASON_EVT_DESC");
    PanelMenuEvents::ComeTo(event);
}

bool PanelMenuAllianceEvents::EnterEvent() {
    AllianceSeason::BeginEvent(*eventData);
    if (!eventData->IsAllianceEventSet()) return false;
    panelBattleGroups->ForgetPlan();
    Go(eEventsState::SELECT_BATTLEGROUP);
    return true;
}

bool PanelMenuAllianceEvents::IsMapOver() const {
    const auto* record = AllianceEventProgressionData::Of(eventData);
    // The map is over only when all of it is captured. When the last opponent is beaten, another path may still be
    // open.
    return record && record->IsMapTaken();
}

// From a battle group's map, the player returns to the list of battle groups.
void PanelMenuAllianceEvents::LeaveMap() {
    if (eventData->IsAllianceEventSet()) Go(eEventsState::SELECT_BATTLEGROUP);
    else PanelMenuEvents::LeaveMap();
}

PanelMenuAllianceEvents::Count PanelMenuAllianceEvents::Completions() const {
    const BattleGroupData* group = AllianceEventProgressionData::Of(eventData)->CurrentBattleGroup();
    if (group) return {"k_BG_HISTORY_FIGHTERS", fmt::format("{}/{}", group->NumberUsers, group->MaxUsers)};
    return {"k_POP_AL_PBONUS_COMP", std::to_string(AllianceSeason::PlayerCompletions())};
}
void PanelMenuAllianceEvents::ShowCompletions() const {
    const BattleGroupData* group = AllianceEventProgressionData::Of(eventData)->CurrentBattleGroup();
    if (group) PanelPopupBattlegroupUserStats::Open(eventData, group->id);
    else PanelMenuEvents::ShowCompletions();
}

void PanelMenuAllianceEvents::GoBack() {
    if (panelAllianceProgress->IsTold()) panelAllianceProgress->OnButton_Close();
    else PanelMenuEvents::GoBack();
}

void PanelMenuAllianceEvents::OnEventSetsChanged(EventData& event) {
    if (!IsShown() || &event != eventData.Get()) return;
    WhenFree({this, [this] {
                  if (State() == eEventsState::SELECT_BATTLEGROUP) panelBattleGroups->Refresh();
                  FollowGroup();
                  if (State() == eEventsState::SELECT_NODE) ShowPlaces();
              }});
}

Routine PanelMenuAllianceEvents::DelayedTellPoints() {
    Ptr<EventData> season = AllianceSeason::Active();
    if (season && AllianceSeason::LastFight()) {
        const bool hadTabs = State() == eEventsState::EVENTS;
        BeginTelling();
        if (hadTabs) OnToggleTabs(false);
        co_await panelAllianceProgress->TallyProgress(season);
        if (hadTabs) OnToggleTabs(true);
    }
    AllianceSeason::ForgetLastFight();
}
