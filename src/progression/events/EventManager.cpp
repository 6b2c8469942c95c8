#include "progression/events/EventManager.h"

#include <algorithm>

#include "core/LaunchEvents.h"
#include "engine/base/Sort.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncLeagues.h"
#include "online/service/QV_AsyncNotices.h"
#include "player/PlayerData.h"
#include "player/PlayerTeamSystem.h"
#include "player/items/RewardsWatchDog.h"
#include "player/items/XpLevels.h"
#include "progression/MapPosition.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/ScoreSubmission.h"
#include "progression/versus/PvPProgressionData.h"
#include "progression/versus/PvPRecords.h"

using Status = QV_LeagueStatus;

Event<> EventManager::OnEventsAdded;
Event<Ptr<EventData>> EventManager::OnEventSelected;
bool EventManager::bIsInitialized = false;

EventManager::EventManager() : watchDog(std::make_unique<RewardsWatchDog>()) {
    bIsInitialized = false;
    RegisterLeagues();
    RegisterBoards();
    RegisterRewards();
    LaunchEvents::OnGameInitializationCompleted.Add(this, &EventManager::ClearCachedExpiredEventSaveData);
    PlayerTeamSystem::OnTeamSelectedEvent.Add(this, &EventManager::FollowShow);
}
EventManager::~EventManager() = default;

// Adapts events that were read before the player chose a show.
void EventManager::FollowShow() {
    for (auto& event : events) {
        if (!event->m_isTeamSelect) continue;
        event->CopyFrom(event->league);
        event->OverrideRewardsOfMap(*PlayerData::Instance->m_PlayerTeamSystem, GachaType::MAX);
    }
}

void EventManager::MarkInitialized() {
    if (std::exchange(bIsInitialized, true)) return;
    ClearCachedExpiredEventSaveData();
}

void EventManager::LateUpdate() {
    for (auto& submission : submissions) submission->Update();
    if (!bIsInitialized || LaunchEvents::State() != eGameState::MENU) return;
    RepairAfterEvents();
    if (!QV_SignedIn::IsInitialized()) return;
    AskForEndedLeague();
    if (!QV_AsyncNotices::Instance->HasRead()) return;
    TellMissedSeasons();
    watchDog->Update([this](const List<QV_LeagueRewardData>& waiting) { OnCanProcessLeagueRewards(waiting); });
}

// Takes over what the player's record says of a versus event that has ended.
static void FollowRecord(EventData& event) {
    if (!PvPRecords::Instance) return;
    auto kept = PvPProgressionData::Own().m_EventSpecificDataHandler.GetEventSpecificData(event.LeagueID());
    if (!kept) return;
    kept->m_EventEndTimeStamp = event.league->endTimeStamp;
    if (event.Status() == Status::Completed && event.mode == eGameMode::PVP_EVENT && event.MinScoreForLB() > 0)
        event.UpdateLocalAndMinScoreFromCacheData(kept->m_MinScoreLB, kept->m_locScore);
}

Ptr<EventData> EventManager::AddEvent(Ptr<QV_League> league, bool bCopy) {
    if (!league || league->leaderboardConfigs.empty() || !league->IsEligible()) return {};
    Ptr<EventData> event = GetEventWRTLeagueID(league->id);
    if (event) {
        if (bCopy) event->CopyFrom(league);
        event->bIsSelected = QV_AsyncLeagues::Instance->IsLeaguePlayed(*league);
        if (event->bIsSelected) event->bIsNew = false;
        return event;
    }
    event = Make<EventData>(league);
    auto weaker = [](const Ptr<EventData>& a, const Ptr<EventData>& b) { return a->minCR < b->minCR; };
    events.insert(std::ranges::upper_bound(events, event, weaker), event);
    LoadExistingEventData(*event);
    FollowRecord(*event);
    return event;
}

List<EventData> EventManager::GetEvents(eGameMode mode, Status status, bool bSelectedOnly) const {
    List<EventData> found;
    for (auto& event : events)
        if (event->mode == mode && (status == Status::None || event->Status() == status) && event->IsLeagueEligible() &&
            (event->bIsSelected || !bSelectedOnly))
            found.push_back(event);
    auto endsFirst = [](auto& a, auto& b) { return a->league->timeRemaining < b->league->timeRemaining; };
    StableSort(found, endsFirst);
    return found;
}
List<EventData> EventManager::GetNonPlayedEvents(eGameMode mode, double timeRemaining) const {
    List<EventData> found = GetEvents(mode, Status::Started);
    std::erase_if(found, [&](auto& event) {
        return event->bIsSelected || (timeRemaining > 0 && event->league->timeRemaining <= timeRemaining);
    });
    return found;
}
List<EventData> EventManager::GetNewEvents(eGameMode mode) const {
    if (!XpLevels::IsModeOpen(mode)) return {};
    List<EventData> found = GetNonPlayedEvents(mode, 60);
    std::erase_if(found, [](auto& event) { return !event->LetsIn(); });
    return found;
}
Ptr<EventData> EventManager::GetEventWRTLeagueID(std::string_view leagueID) const {
    for (auto& event : events)
        if (!leagueID.empty() && event->LeagueID() == leagueID) return event;
    return {};
}
Ptr<EventData> EventManager::GetEventWRTLeaderboardID(std::string_view lbID) const {
    for (auto& event : events)
        if (event->HasLeaderboard(lbID)) return event;
    return {};
}

// In some events, the player chooses a show. The service reads the choice from the player's profile.
bool EventManager::TakePart(const EventData& event) {
    if (!QV_SignedIn::isPlayerValid()) return false;
    QV_Player& player = *QV_SignedIn::Player();
    if (const std::string& side = event.selectedGroup; !side.empty() && side != player.event_group_id) {
        AskService(UpdateProfile::Own({{"event_group_id", side}}));
        player.FollowAttributes({{"event_group_id", side}});
    }
    return QV_AsyncLeagues::Instance->SelectLeague(event.league);
}

// The player may have become stronger since seeing the event's card, and belong to another group now.
static void JoinGroup(EventData& event) {
    const std::string seen = event.missionData;
    event.SetGroup(event.GetGroupForEvent(), false);
    if (event.missionData != seen && !event.IsPaidOnce) event.m_episodeData = nullptr, event.m_PvEMode = nullptr;
}

bool EventManager::SelectEvent(Ptr<EventData> event, const std::string& group) {
    currentEvent = {};
    if (!event || event->Status() != Status::Started) return false;
    // The leaderboard's lowest score stays as it is when the player joins.
    if (!event->bIsSelected) event->UpdateMinScoreLBFromMinScoreConfig(event->GetConfigMinScoreLB(), false);
    if (PvPRecords::Instance && event->mode == eGameMode::PVP_EVENT)
        PvPProgressionData::Own().m_EventSpecificDataHandler.Of(*event).m_MinScoreLB = event->minScoreForLB;
    if (!group.empty()) event->selectedGroup = group;
    if (!TakePart(*event) && !event->IsLeagueEligible()) return false;
    bool isFirst = !std::exchange(event->bIsSelected, true);
    event->bIsNew = false;
    currentEvent = event;
    if (event->league->bIsGroupingBased && !event->league->IsGroupInfoAvailable())
        QV_AsyncLeagues::Instance->GetLeagueGroup(*event->league);
    if (event->group.empty()) JoinGroup(*event);
    if (event->mode == eGameMode::PVE_EVENT) MapPosition::Current().m_PvEEvent = event;
    if (event->mode == eGameMode::ALLIANCE_EVENT) MapPosition::Current().m_AllianceEvent = event;
    if (event->mode == eGameMode::PVE_EVENT || event->mode == eGameMode::ALLIANCE_EVENT)
        LoadPVE_EventEpisodeData(*event);
    event->SaveProgress();
    if (isFirst) OnEventSelected(event);
    // Fetches the points that other members may have won already.
    if (isFirst && event->mode == eGameMode::ALLIANCE_EVENT) GetLeaderboards(*event);
    return true;
}
