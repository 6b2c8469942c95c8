#include <algorithm>

#include "core/GameClock.h"
#include "core/SaveChanges.h"
#include "engine/base/Random.h"
#include "engine/scene/Time.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/service/QV_AsyncLeagues.h"
#include "online/service/QV_AsyncRewards.h"
#include "platform/manager/ProjectManager.h"
#include "platform/util/QVImageUtil.h"
#include "player/PlayerData.h"
#include "progression/MapProgress.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/ModeData.h"
#include "progression/quests/Quest.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/PvPRecords.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelMenuEventsEvents.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/PanelMenuObjectivesEvents.h"
#include "ui/events/PanelMenuVersusEvents.h"

using Service = QV_AsyncLeagues;
using Status = QV_LeagueStatus;

void EventManager::RegisterLeagues() {
    Service::OnLeaguesEvent.Add(this, [this](auto& leagues, bool isNews) {
        AddEvents(leagues, isNews);
        MarkInitialized();
    });
    Service::OnRefreshedEvent.Add(this, &EventManager::EndRefresh);
    Service::OnLeagueInfoEvent.Add(this, [this](auto league) {
        AddEvents({league}, true);
        // If the league has ended, its quest gives the last rewards now.
        if (auto event = GetEventWRTLeagueID(league->id); event && event->m_ThisEventQuest)
            event->m_ThisEventQuest->Settle();
    });
    Service::OnLeagueStatusChangedEvent.Add(this, &EventManager::OnLeagueStatusChangedEvent);
    Service::OnLeagueGroupEvent.Add(this, &EventManager::OnGetLeagueGroupSuccessEvent);
}

void EventManager::AddEvents(const List<QV_League>& leagues, bool bCopy) {
    bool anyNew = false;
    for (auto& league : leagues) {
        Ptr<EventData> event = AddEvent(league, bCopy);
        anyNew |= event && event->bIsNew;
    }
    if (anyNew) OnEventsAdded();
    std::vector<std::string> pictures;
    for (auto mode : {eGameMode::PVE_EVENT, eGameMode::PVP_EVENT})
        for (auto& event : GetEvents(mode, Status::None))
            if (event->modeData) pictures.push_back(event->modeData->bgName);
    QVImageUtil::FetchAhead(std::move(pictures));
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
    answeredAt = GameClock::Seconds();
    PanelConnectingEvents::OnHideConnectEvent();
    RefreshScreens();
}

void EventManager::OnLeagueStatusChangedEvent(Ptr<QV_League> league) {
    Ptr<EventData> event = AddEvent(league);
    RefreshScreens();
    if (!event || !event->bIsSelected || event->Status() != Status::Completed) return;
    PayHeldMilestones(*event);
    if (event->coopTargets) event->coopTargets->Settle();
    bool stale = std::ranges::any_of(league->leaderboardConfigs, [&](auto& board) {
        return !board->gameScores || board->gameScores->timestamp < league->endTimeStamp;
    });
    if (stale && event->HasLBRewards()) GetLeaderboards(*event);
    // If the service has nothing to calculate first, or only this player uses it, the league's details are requested at
    // once.
    if (league->IsProcessSkipped(QV_SkipProcessingConfig::eProcessing::completed) || !ProjectManager::IsServiceShared())
        return QV_AsyncRewards::Instance->AskForLeague(league->id);
    if (std::ranges::count(leagueInfo_, league->id) == 0) leagueInfo_.push_back(league->id);
}

// Requests the details of one ended league at a time, with a pause before each, because the games of all players ask
// when an event ends.
void EventManager::AskForEndedLeague() {
    if (Time::Unscaled() < checkLeagueInfoTimestamp) return;
    checkLeagueInfoTimestamp = Time::Unscaled() + engine::Random::Show.Range(3, 15);
    if (leagueInfo_.empty()) return;
    std::string id = leagueInfo_.front();
    leagueInfo_.erase(leagueInfo_.begin());
    QV_AsyncRewards::Instance->AskForLeague(id);
}

void EventManager::RepairAfterEvents() const {
    PlayerData* player = PlayerData::Instance;
    if (!player) return;
    for (auto [mode, last] : {std::pair(eGameMode::PVE_EVENT, &player->m_lastPvELeagueId),
                              std::pair(eGameMode::ALLIANCE_EVENT, &player->m_lastAllianceLeagueId)}) {
        Ptr<EventData> event = last->empty() ? Ptr<EventData>() : GetEventWRTLeagueID(*last);
        if (!event || event->Status() != Status::Completed) continue;
        last->clear();
        MapProgress::RepairRobots(mode);
        SaveChanges::Changed(SaveChanges::MY_PLAYER | SaveChanges::MY_CHARACTERS);
    }
}

static void KeepGroup(const EventData& event) {
    if (!PvPRecords::Instance) return;
    auto& kept = PvPProgressionData::Own().m_EventSpecificDataHandler.Of(event);
    if (kept.m_SegId == event.league->groupInfo->id) return;
    kept.m_group = event.group, kept.m_SegId = event.league->groupInfo->id;
    if (const auto& player = QV_SignedIn::Player(); player && player->profileScores)
        kept.m_days = float(player->profileScores->days);
    kept.m_EventEndTimeStamp = event.league->endTimeStamp;
}

static std::string KeptGroup(const EventData& event) {
    auto kept = PvPRecords::Instance
                    ? PvPProgressionData::Own().m_EventSpecificDataHandler.GetEventSpecificData(event.LeagueID())
                    : nullptr;
    return kept && !kept->m_group.empty() ? kept->m_group : event.GetGroupForEvent();
}

void EventManager::OnGetLeagueGroupSuccessEvent(Ptr<QV_League> league) {
    Ptr<EventData> event = GetEventWRTLeagueID(league->id);
    if (!event || !league->bIsGroupingBased || !league->groupInfo) return;
    // After the event, the group that the player had during the event counts, even if the player is stronger now.
    const bool isOver = event->Status() == Status::Completed;
    if (event->group.empty()) event->SetGroup(isOver ? KeptGroup(*event) : event->GetGroupForEvent(), true);
    if (event->mode == eGameMode::PVP_EVENT && !isOver) KeepGroup(*event);
    // Fetches the leaderboards of the player's group, which may be new.
    if (event->Status() == Status::Started) GetLeaderboards(*event);
}
