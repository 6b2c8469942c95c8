// What an event brings: for milestones at once, for the final place when it is over, into the inbox.
#include "alliance/AllianceSeason.h"
#include "app/GameManager.h"
#include "characters/PlayerTeamSystem.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "economy/InboxMessage.h"
#include "economy/RewardAnalyser.h"
#include "economy/RewardsWatchDog.h"
#include "economy/RwdData.h"
#include "engine/base/FileWriter.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_League.h"
#include "online/service/QV_AsyncRewards.h"
#include "progression/GoalEvents.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "save/PlayerData.h"
#include "save/PlayerProgressionData.h"
#include "save/PlayerSaveData.h"
#include "ui/events/PanelNotificationEvents.h"

void EventManager::RegisterRewards() {
    QV_AsyncRewards::OnCanProcessLeagueRewards.Add(this, &EventManager::OnCanProcessLeagueRewards);
    EventData::OnProgressLimitCrossed.Add(this, [this](EventData& event, const List<RwdData>& reached, int, int now) {
        OnProgressLimitCrossed(event, reached, now);
    });
}

// ---- The final place ----

// A place stays with the service, and here with the watchdog, until it is marked as rewarded. So everything is marked
// that brings nothing, too.
void EventManager::OnCanProcessLeagueRewards(const List<QV_LeagueRewardData>& places) {
    for (auto& place : places) {
        if (place->bIsRewarded || place->league->IsInHouse() || !GiveRankReward(*place)) continue;
        PanelNotificationEvents::AddMessage("InboxReward", Localize("k_DD_INBOXREWARD", place->league->name), 1.75f, 0);
    }
    watchDog->AddRewards(places);
}

// Minutes for which such a prize waits in the inbox; 0: for ever.
static int MinutesInInbox(const EventData& event) {
    const GameVariables& rules = GameVariables::Instance();
    if (event.mode == eGameMode::ALLIANCE_SEASONS) return rules.m_allianceData.m_InboxRewardExpiryTimeInMin;
    if (event.mode != eGameMode::PVP_EVENT) return 0;
    return (event.m_TagPlayerCount == 2 ? rules.m_PvP_Tag_Config : rules.m_PvP_Tag_Config_3v3).RankRwdExpiryTimerinMin;
}

// An alliance's place pays those of its members who have won points for it.
static bool HasHelped(const EventData& event) {
    return event.mode != eGameMode::ALLIANCE_SEASONS ||
           PlayerProgressionData::Instance->m_AllianceSeasonData->HasPointsIn(event.LeagueID());
}

bool EventManager::GiveRankReward(QV_LeagueRewardData& place) {
    Ptr<EventData> event = GetEventWRTLeagueID(place.league->id);
    if (!event) event = AddEvent(place.league);  // it ended long ago
    if (!event) return false;                    // the watchdog asks again
    place.bIsRewarded = true;
    const EventBoardRole& ranked = event->Role(EventBoard::Ranked);
    bool otherBoard = place.lbConfig && !ranked.lb_tag.empty() && place.lbConfig->description != ranked.lb_tag;
    if (event->mode == eGameMode::PVE_EVENT || event->Rewarded || event->IsSponsored() || otherBoard) return false;
    auto reward = EventData::GetReward(ranked.rewards, place.you->score, double(place.you->rank),
                                       place.lbConfig ? place.lbConfig->totalEntries : -1);
    if (!reward || reward->rewards.empty() || !HasHelped(*event)) return false;
    if (const PlayerData* player = PlayerData::Instance; player && event->m_isTeamSelect)
        player->m_PlayerTeamSystem->OverrideFightRewardsForPvP_Event(reward->rewards);
    const char* text = event->mode == eGameMode::QUEST              ? "k_QUEST_CLAIM_RANK_REWARD"
                       : event->mode == eGameMode::ALLIANCE_SEASONS ? "k_ALLIANCE_CLAIM_RANK_REWARD"
                                                                    : "k_EVENT_CLAIM_RANK_REWARD";
    int minutes = MinutesInInbox(*event);
    InboxMessage::Push(place.league->name,
                       Localize(text, NumberText(place.you->score), place.you->rank, place.league->name),
                       reward->rewards, minutes > 0 ? (GameClock::Seconds() + minutes * 60) * 1000 : 0,
                       fmt::format("{}RR", place.league->id));
    engine::FileWriter::Flush();  // the service forgets the place next
    reward->bRewarded = true;
    event->SetRewarded();
    GoalEvents::OnPlaceRewarded(*event, place.you->rank, reward->rewards);
    return true;
}

// ---- Milestones ----

void EventManager::OnProgressLimitCrossed(EventData& event, const List<RwdData>& reached, int now) {
    int index = now - int(reached.size());
    for (auto& milestone : reached) {
        ++index;
        if (milestone->bRewarded || index <= event.paidRewardIndex) continue;
        milestone->bRewarded = true;
        event.paidRewardIndex = index;
        if (milestone->rewards.empty()) continue;
        RewardAnalyser::ProcessRewardList(milestone->rewards, 1, fmt::format("REWARD_{}", NameOf(event.mode)));
        RewardAnalyser::CacheRewards(eGameMode::MAX, event.league ? event.league->name : "",
                                     Localize("k_MILESTONE_REWARDS_TITLE"), milestone->rewards);
        GoalEvents::OnMilestoneRewarded(event, index + 1, milestone->rewards);
    }
    PlayerSaveData::Changed(PlayerSaveData::MY_PLAYER);
}
