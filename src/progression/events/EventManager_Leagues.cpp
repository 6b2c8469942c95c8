// The service's lists of leagues become events. One answer asks for the next list: what runs, what comes, what is over.
#include <algorithm>

#include "app/GameManager.h"
#include "core/GameClock.h"
#include "engine/base/Random.h"
#include "engine/scene/Time.h"
#include "online/backend/OBLeague.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/service/QV_AsyncLeagues.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncRewards.h"
#include "plugins/manager/PluginsManager.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/quests/Quest.h"
#include "screens/events/PanelMenuEventsEvents.h"
#include "screens/events/PanelMenuNavigationEvents.h"
#include "screens/events/PanelMenuObjectivesEvents.h"
#include "screens/events/PanelMenuVersusEvents.h"
#include "ui/events/PanelConnectingEvents.h"

using Service = QV_AsyncLeagues;
using Status = QV_LeagueStatus;

// Whoever wants the first lists only says so in the tag.
static constexpr std::string_view onlyStarted = "OnlyStarted", startedAndUpcoming = "StartedAndUpcoming";

void EventManager::RegisterLeagues() {
    auto noLeagues = [this](int code, const std::string& message) {
        if (code == OBLeague::NoData || message == "E_NO_LEAGUE_DATA_FOUND") MarkInitialized();
    };
    Service::OnGetRunningLeaguesSuccessEvent.Add(this, [this](auto, auto& running, auto& tag) {
        AddEvents(running);
        OnRunningLeagues(tag);
        MarkInitialized();
    });
    Service::OnGetRunningLeaguesFailureEvent.Add(this, [=, this](int code, auto& message, auto& tag) {
        OnRunningLeagues(tag);
        noLeagues(code, message);
    });
    Service::OnGetFutureLeaguesSuccessEvent.Add(this, [this](auto, auto& coming, auto& tag) {
        AddEvents(coming);
        MarkInitialized();
        OnFutureLeagues(tag);
    });
    Service::OnGetFutureLeaguesFailureEvent.Add(this, [=, this](int code, auto& message, auto& tag) {
        noLeagues(code, message);
        OnFutureLeagues(tag);
    });
    Service::OnGetCompletedLeaguesSuccessEvent.Add(this, [this](auto, auto& completed, auto&) {
        AddEvents(completed);
        MarkInitialized();
        RefreshScreens();
    });
    // A request that could not even be sent ends the refresh, too.
    QV_AsyncMultiplayer::OnNetworkFailureEvent.Add(this, [this](int, auto&, auto& tag) {
        if (tag == onlyStarted || tag == startedAndUpcoming) EndRefresh();
    });
    Service::OnLeaguesStartedEvent.Add(this, [this](auto, auto& leagues, auto&) { AddEvents(leagues); });
    Service::OnLeaguesUpcomingEvent.Add(this, [this](auto, auto& leagues, auto&) { AddEvents(leagues); });
    Service::OnLeaguesCompletedEvent.Add(this, [this](auto, auto& leagues, auto&) {
        AddEvents(leagues, true);
        Service::Instance->GetUpcomingLeagues_QV(10, "");
    });
    Service::OnGetLeagueInfoSuccessEvent.Add(this, [this](auto league, auto&) {
        AddEvents({league}, true);
        // What a quest still owes is given before the service forgets that the player took part.
        if (auto event = GetEventWRTLeagueID(league->id); event && event->m_ThisEventQuest)
            event->m_ThisEventQuest->Settle();
    });
    QV_AsyncRewards::OnLeagueScoreUpdatedEvent.Add(this, [this](auto league, auto&) { AddEvent(league, true); });
    Service::OnLeagueStatusChangedEvent.Add(
        this, [this](auto league, Status, Status, auto&) { OnLeagueStatusChangedEvent(league); });
    Service::OnGetLeagueGroupSuccessEvent.Add(
        this, [this](auto, auto league, auto&) { OnGetLeagueGroupSuccessEvent(league); });
}

void EventManager::AddEvents(const List<QV_League>& leagues, bool bCopy) {
    bool anyNew = false;
    for (auto& league : leagues) {
        Ptr<EventData> event = AddEvent(league, bCopy);
        anyNew |= event && event->bIsNew;
    }
    if (anyNew) OnEventsAdded();
}

void EventManager::RefreshScreens() {
    using Navigation = PanelMenuNavigationEvents;
    PanelMenuEventsEvents::OnEventsRefreshEvent();
    PanelMenuVersusEvents::OnVersusEventRefreshEvent(false);
    PanelMenuObjectivesEvents::OnQuestRefreshEvent();
    Navigation::OnRefreshNavigationEvent(Navigation::NavigationState::EVENTS);
    Navigation::OnRefreshNavigationEvent(Navigation::NavigationState::VERSUS);
}

void EventManager::EndRefresh() {
    if (GameManager* game = GameManager::Instance.Get()) game->GetRunningLeaguesAPIResponseTime = GameClock::Seconds();
    PanelConnectingEvents::OnHideConnectEvent();
    RefreshScreens();
}

void EventManager::OnRunningLeagues(const std::string& tag) {
    if (tag == onlyStarted) EndRefresh();
    else Service::Instance->GetUpcomingLeagues_QV(10, tag == startedAndUpcoming ? tag : "");
}
void EventManager::OnFutureLeagues(const std::string& tag) {
    EndRefresh();
    if (tag == startedAndUpcoming) return;
    std::int64_t hours = PluginsManager::GetVariableNumber("FINISHED_PVP_EVENT_DURATION_SERVER_HRS");
    Service::Instance->GetCompletedLeagues_QV(int(PluginsManager::GetVariableNumber("FINISHED_PVP_EVENT_SERVER_COUNT")),
                                              hours * 3600, "");
}

// ---- The end of an event that the player took part in ----

void EventManager::OnLeagueStatusChangedEvent(Ptr<QV_League> league) {
    Ptr<EventData> event = AddEvent(league);
    RefreshScreens();
    if (!event || !event->bIsSelected || event->Status() != Status::Completed) return;
    PayHeldMilestones(*event);
    bool stale = std::ranges::any_of(league->leaderboardConfigs, [&](auto& board) {
        return !board->gameScores || board->gameScores->timestamp < league->endTimeStamp;
    });
    if (stale && event->HasLBRewards()) GetLeaderboards(*event, {}, {}, "RefreshLB");
    // Its details bring the rewards along.
    if (std::ranges::count(leagueInfo_, league->id) == 0) leagueInfo_.push_back(league->id);
}

// One at a time: when an event ends, all players ask.
void EventManager::AskForEndedLeague() {
    if (leagueInfo_.empty() || Time::Unscaled() < checkLeagueInfoTimestamp) return;
    checkLeagueInfoTimestamp = Time::Unscaled() + engine::Random::Show.Range(3, 15);
    std::string id = leagueInfo_.front();
    leagueInfo_.erase(leagueInfo_.begin());
    Service::Instance->GetLeagueInfo(id, "processRewards;" + id + ";");
}

// ---- Who competes with the player ----

void EventManager::OnGetLeagueGroupSuccessEvent(Ptr<QV_League> league) {
    Ptr<EventData> event = GetEventWRTLeagueID(league->id);
    if (!event || !league->bIsGroupingBased || !league->groupInfo) return;
    bool isFirst = event->GroupID.empty();
    event->GroupInfo = league->groupInfo;
    event->GroupCount = league->groupInfo->Count(), event->GroupID = league->groupInfo->id;
    if (event->group.empty()) event->SetGroup(event->GetGroupForEvent(), true);
    if (isFirst && event->Status() == Status::Started) GetLeaderboards(*event, {}, {}, "RefreshLB");
}
