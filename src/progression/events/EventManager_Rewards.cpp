#include <algorithm>
#include <optional>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/SaveChanges.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_ClansLeft.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncRewards.h"
#include "player/PlayerData.h"
#include "player/PlayerTeamSystem.h"
#include "player/items/InboxMessage.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/RewardsWatchDog.h"
#include "player/items/RwdData.h"
#include "progression/GoalEvents.h"
#include "progression/events/AllianceSeasonRecord.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventRecords.h"
#include "progression/events/EventScores.h"
#include "ui/events/PanelNotificationEvents.h"

void EventManager::RegisterRewards() {
    QV_AsyncRewards::OnCanProcessLeagueRewards.Add(this, &EventManager::OnCanProcessLeagueRewards);
    EventData::OnProgressLimitCrossed.Add(this, [this](EventData& event, const List<RwdData>& reached, int, int now) {
        OnProgressLimitCrossed(event, reached, now);
    });
}

// The service reports a player's place on a leaderboard until it is marked as rewarded. So places without a reward are
// marked, too.
void EventManager::OnCanProcessLeagueRewards(const List<QV_LeagueRewardData>& places) {
    for (auto& place : places) {
        if (place->bIsRewarded || place->league->IsInHouse() || !GiveRankReward(*place)) continue;
        PanelNotificationEvents::AddMessage("InboxReward", Localize("k_DD_INBOXREWARD", place->league->name), 1.75f, 0);
    }
    watchDog->AddRewards(places);
}

// Whether alliances win the places of this event, and not players.
static bool IsOfAlliances(const EventData& event) {
    return event.mode == eGameMode::ALLIANCE_SEASONS || event.allianceRivalData || event.IsAllianceEventSet();
}

// Minutes for which the reward for a place stays in the inbox; 0: forever.
static int MinutesInInbox(const EventData& event) {
    const GameVariables& rules = GameVariables::Instance();
    if (IsOfAlliances(event)) return rules.m_allianceData.m_InboxRewardExpiryTimeInMin;
    if (event.mode != eGameMode::PVP_EVENT) return 0;
    return (event.m_TagPlayerCount == 2 ? rules.m_PvP_Tag_Config : rules.m_PvP_Tag_Config_3v3).RankRwdExpiryTimerinMin;
}

// For a reward from a set of an alliance event, the player must have joined the alliance by this time.
static bool JoinedBy(const EventData& event, double latest) {
    const bool isForOwn = event.IsAllianceEventSet() && QV_SignedIn::Clan() &&
                          EventRecords::Instance->m_AllianceSeasonData->HasPointsIn(event.LeagueID());
    return !isForOwn || double(QV_SignedIn::Player()->clanJoinedTimeStamp) <= latest;
}

static bool HasHelped(const EventData& event) {
    return !IsOfAlliances(event) || EventRecords::Instance->m_AllianceSeasonData->HasHelped(*event.league);
}

static void TellMissed(const EventData& event, const char* text) {
    const std::int64_t now = GameClock::Seconds(), stays = MinutesInInbox(event) * 60;
    std::int64_t end = std::int64_t(event.league->endTimeStamp) + stays;
    if (end <= now) end = now + stays;
    InboxMessage::Push(Localize("k_REWARD_MISS_TITLE"), Localize(text, event.league->name), {},
                       stays > 0 ? end * 1000 : 0, "RWD_MISSED_" + event.LeagueID());
}

static void TellCameLate(const EventData& event) {
    Ptr<QV_ClansLeft> left = QV_SignedIn::Player()->clansLeftData;
    bool wasThereBefore = left && left->HasLeftClan(QV_SignedIn::ClanId());
    TellMissed(event, wasThereBefore ? "k_REWARD_MISS_BACK" : "k_REWARD_MISS_LATE");
}

// The table of rewards for a place on this leaderboard. None if the event's settings name only other leaderboards.
static std::optional<EventBoard> TableFor(const EventData& event, const QV_LeagueRewardData& place) {
    const EventBoardRole &ranked = event.Role(EventBoard::Ranked), &alliance = event.Role(EventBoard::Alliance);
    const std::string& board = place.lbConfig->description;
    const bool isRanked = board.empty() || ranked.lb_tag.empty() || board == ranked.lb_tag,
               isOfAlliances = IsOfAlliances(event) && board == alliance.lb_tag,
               hasOwn = !alliance.rewards.empty() && (ranked.rewards.empty() || board != ranked.lb_tag);
    if (isOfAlliances && hasOwn) return EventBoard::Alliance;
    return isRanked || isOfAlliances ? std::optional(EventBoard::Ranked) : std::nullopt;
}

// Tells a player with points that the reached rank gives no reward in a versus event.
static void TellPlace(const EventData& event, const QV_LeagueRewardData& place) {
    const bool isVersus = event.mode == eGameMode::PVP_SEASONS || event.mode == eGameMode::PVP_EVENT;
    if (!isVersus || event.rankRewards().empty() || place.you->score < 1) return;
    const QV_League& league = *event.league;
    const std::int64_t end = GameClock::Seconds() + league.endTimeStamp - league.startTimeStamp;
    InboxMessage::Push(league.name, Localize("k_EVENT_PLACE_UNPAID", place.you->score, place.you->rank, league.name),
                       // An id of its own, because another leaderboard may still give a reward.
                       {}, end * 1000, event.LeagueID() + "RRN");
}

bool EventManager::GiveRankReward(QV_LeagueRewardData& place) {
    Ptr<EventData> event = GetEventWRTLeagueID(place.league->id);
    if (!event) event = AddEvent(place.league);  // the event ended long ago, so the list of events lacks it
    if (!event) return false;                    // RewardsWatchDog tries again
    if (event->AsksCommonOpponents() && !event->coopTargets->IsKnown()) return event->coopTargets->Refresh(), false;
    place.bIsRewarded = true;
    event->cachedScores->CacheScore(place.lbConfig->id, place.you->score, double(place.you->rank));
    PayHeldMilestones(*event);
    if (event->IsAllianceEventSet()) LoadPVE_EventEpisodeData(*event);
    const std::optional<EventBoard> table = TableFor(*event, place);
    if (!table || event->HasPaid(*table) || event->IsSponsored()) return false;
    auto reward = event->GetReward(*table, place.you->score, double(place.you->rank), place.lbConfig->totalEntries);
    const GoalEvents::PlaceOnBoard reached{place.lbConfig->id, place.you->score, double(place.you->rank)};
    if (!reward || reward->rewards.empty() || !event->GivesRewardsOf(place.lbConfig->id)) {
        if (event->mode == eGameMode::ALLIANCE_SEASONS && HasHelped(*event))
            GoalEvents::OnPlaceWithoutPrize(*event, reached);
        return TellPlace(*event, place), false;
    }
    const bool isOfSet = IsOfAlliances(*event) && event->mode != eGameMode::ALLIANCE_SEASONS;
    const int minutes = isOfSet ? 0 : MinutesInInbox(*event);
    bool hasHelped = HasHelped(*event);
    if (!hasHelped || !JoinedBy(*event, double(event->LastArrival()))) {
        if (hasHelped) TellCameLate(*event), event->SetRewarded();
        else GoalEvents::OnPlaceUnpaid(*event, reached);
        return false;
    }
    const bool isOfDuel = event->mode == eGameMode::ALLIANCE_RIVAL;
    const char* text = event->mode == eGameMode::QUEST    ? "k_QUEST_CLAIM_RANK_REWARD"
                       : isOfDuel && place.you->rank == 1 ? "k_DUEL_CLAIM_WON"
                       : isOfDuel                         ? "k_DUEL_CLAIM_LOST"
                       : IsOfAlliances(*event)            ? "k_ALLIANCE_CLAIM_RANK_REWARD"
                                                          : "k_EVENT_CLAIM_RANK_REWARD";
    // The message's id doesn't contain the place, which may be calculated again on another machine. So there is no
    // second reward.
    InboxMessage::Push(place.league->name, Localize(text, place.you->score, place.you->rank, place.league->name),
                       reward->rewards, minutes > 0 ? (GameClock::Seconds() + minutes * 60) * 1000 : 0,
                       place.league->id + (*table == EventBoard::Ranked ? "RR" : "RRA"));
    engine::FileWriter::Flush();  // saves first, because the service forgets the place next
    reward->bRewarded = true;
    event->SetRewarded(table);
    GoalEvents::OnPlaceRewarded(*event, reached, reward->rewards);
    return true;
}

static bool WasThereAtEnd(const EventData& event) {
    return HasHelped(event) && JoinedBy(event, double(event.league->endTimeStamp));
}

// Puts a message into the inbox if the player has missed the reward of an alliance's season or set.
void EventManager::PushRewardMissedToInbox(EventData& season) {
    const AllianceSeasonRecord& own = *EventRecords::Instance->m_AllianceSeasonData;
    constexpr double Patience = 40;  // seconds in which the player's place may still arrive
    const double end = season.league->endTimeStamp, since = double(GameClock::Seconds()) - end;
    int minutes = MinutesInInbox(season);
    bool isLate = minutes > 0 && since > minutes * 60,
         wasThere = double(ParseLong(PlayerData::Instance->m_intallDate)) < end;
    if (season.Rewarded || since < Patience || isLate || !wasThere || !season.bIsSelected || WasThereAtEnd(season))
        return;
    const char* text = own.HasFoughtIn(season.LeagueID()) ? "k_REWARD_MISS_LEFT"
                       : !QV_SignedIn::ClanId().empty()   ? "k_REWARD_MISS_DESC_2"
                                                          : "k_REWARD_MISS_DESC_1";
    TellMissed(season, text);
    season.SetRewarded();
    GoalEvents::OnPlaceUnpaid(season, {"", season.Score(), double(season.rank)});
}

void EventManager::TellMissedSeasons() {
    if (Time::Unscaled() < checkMissedRewardsTimestamp) return;
    checkMissedRewardsTimestamp = Time::Unscaled() + 40;
    for (auto& season : GetEvents(eGameMode::ALLIANCE_SEASONS, QV_LeagueStatus::Completed))
        PushRewardMissedToInbox(*season);
    for (auto& event : GetEvents(eGameMode::ALLIANCE_EVENT, QV_LeagueStatus::Completed))
        if (event->IsAllianceEventSet() && EventRecords::Instance->m_AllianceSeasonData->HasFoughtIn(event->LeagueID()))
            PushRewardMissedToInbox(*event);
}

void EventManager::PayHeldMilestones(EventData& event) {
    if (!event.HoldsMilestones() || event.Status() != QV_LeagueStatus::Completed || !HasHelped(event)) return;
    int minutes = MinutesInInbox(event),
        last = std::min(event.progressRewardIndex, int(event.progressRewards().size()) - 1);
    std::int64_t end = minutes > 0 ? (GameClock::Seconds() + minutes * 60) * 1000 : 0;
    while (event.paidRewardIndex < last) {
        int index = ++event.paidRewardIndex;
        std::vector<RewardItem> rewards = event.progressRewards()[std::size_t(index)]->rewards;
        if (const PlayerData* player = PlayerData::Instance; player && event.mode == eGameMode::ALLIANCE_SEASONS) {
            constexpr GachaType Usual = GachaType::ALLIANCE_SHARDS;
            const GachaType own = player->m_PlayerTeamSystem->GetGachaTypeForMyShowType(Usual);
            if (own != Usual) PlayerTeamSystem::Override_RwdDataList(rewards, own);
        }
        RewardAnalyser::AddRewardToInbox(
            rewards, event.league->name + " - " + Localize("k_MILESTONE_REWARDS_TITLE", index + 1),
            Localize("k_MILESTONE_REWARDS_Desc"), fmt::format("{}MR{}", event.LeagueID(), index + 1), end);
        GoalEvents::OnMilestoneRewarded(event, index + 1, rewards);
    }
    event.SaveProgress();
}

// Milestones are rewarded at once, except those that an alliance's event holds back until its end.
void EventManager::OnProgressLimitCrossed(EventData& event, const List<RwdData>& reached, int now) {
    int index = now - int(reached.size());
    for (int crossed = index + 1; crossed <= now; ++crossed) GoalEvents::OnMilestoneReached(event, crossed + 1);
    if (event.HoldsMilestones()) return;
    for (auto& milestone : reached) {
        ++index;
        if (milestone->bRewarded || index <= event.paidRewardIndex) continue;
        milestone->bRewarded = true;
        if (event.paidRewardIndex < 0) event.firstPaidIndex = index;
        event.paidRewardIndex = index;
        if (milestone->rewards.empty()) continue;
        RewardAnalyser::ProcessRewardList(event.WithOrigin(milestone->rewards, index));
        // A milestone may be reached at any time. So the rewards are shown at the next quiet moment.
        const char* whose = event.mode == eGameMode::ALLIANCE_SEASONS ? "k_MILESTONE_REWARDS_ALLIANCE"
                            : event.IsCoopEventInEvents()             ? "k_MILESTONE_REWARDS_TOGETHER"
                                                                      : "k_MILESTONE_REWARDS_TITLE";
        RewardAnalyser::CacheRewards(eGameMode::QUEST, event.league ? event.league->name : "",
                                     Localize(whose, index + 1), milestone->rewards);
        GoalEvents::OnMilestoneRewarded(event, index + 1, milestone->rewards);
    }
    SaveChanges::Changed(SaveChanges::MY_PLAYER);
}
