#include "progression/events/EventPrizes.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>

#include "config/Localization.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_League.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/items/RwdData.h"
#include "progression/EpisodeData.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"

namespace {

void AddPrize(EventPrizes& prizes, std::string title, const char* note, const Reward& reward, bool isClaimed) {
    EventPrize prize{.title = std::move(title), .note = Localize(note), .isClaimed = isClaimed};
    for (const RewardItem& item : reward.m_ItemList)
        if (item.IsCertain()) prize.items.push_back(item);
    if (!prize.items.empty()) prizes.push_back(std::move(prize));
}

struct PlaceRange {
    int from, to;  // `to` below 0: no end
    bool Holds(double place) const { return place >= from && (to < 0 || place <= to); }
    bool IsEmpty() const { return to >= 0 && to < from; }
};
PlaceRange RangeOf(const RwdData& reward, int prevLimit) {
    if (reward.IsCoopRanking() || !(reward.IsTopRanking() || reward.IsTopPercent())) return {1, 0};
    const RwdCondition& condition = reward.conditions.front();
    int limit = int(condition.limit);
    switch (condition.operation) {
        case RwdCondition::eOperator::gt:
            return {limit + 1, -1};
        case RwdCondition::eOperator::gte:
            return {limit, -1};
        case RwdCondition::eOperator::equ:
            return {limit, limit};
        case RwdCondition::eOperator::lt:
            return {prevLimit + 1, limit - 1};
        case RwdCondition::eOperator::lte:
            return {prevLimit + 1, limit};
        case RwdCondition::eOperator::range:
            return {int(condition.limit_min), int(condition.limit_max)};
        default:
            return {1, 0};
    }
}

}  // namespace

EventPrizes EventPrizeList::OfMap(const EventData& event) {
    EventPrizes prizes;
    const EpisodeData* map = event.m_episodeData.Get();
    const PvEProgressionData* progress = event.m_PvEMode.Get();
    for (int i = 0; map && i < map->GetValidDifficultyCount(); ++i) {
        const EpisodeDifficulty& difficulty = map->GetDifficulty(i);
        std::string name = difficulty.Name(i);
        if (event.IsAllianceEventSet()) {
            AddPrize(prizes, name, "k_BG_REWARD_EXPLORED", difficulty.m_percentageCompletionReward, false);
            AddPrize(prizes, name, "k_BG_REWARD_COMPLETED", difficulty.m_completionReward, false);
            AddPrize(prizes, name, "k_BG_REWARD_CONQUERED", difficulty.m_conquerorReward, false);
            continue;
        }
        AddPrize(prizes, name, "k_POP_REWARDS_COMPLETION", difficulty.m_difficultyReward,
                 progress && !progress->HasEndPrize(i));
        AddPrize(prizes, name, "k_POP_REWARDS_COMPLETION_FULL", difficulty.m_completionReward,
                 progress && progress->GetCompletionRewardsClaimed(i));
    }
    return prizes;
}

EventPrizes EventPrizeList::OfTargets(const EventData& event) {
    EventPrizes prizes;
    if (!event.IsCoopBased()) return prizes;
    for (const CooperativeTarget& target : event.coopTargets->Targets()) {
        bool isDown = target.IsAchieved(), hasHelped = target.yourScore > 0;
        bool stands = event.coopTargets->IsKnown() && !isDown;
        int left = CooperativeTarget::Percent(target.HealthLeft());
        EventPrize& prize = prizes.emplace_back();
        prize.title = event.coopTargets->NameOf(target);
        if (isDown) prize.note = Localize(hasHelped ? "k_QUEST_PROGRESS_COMPLETE" : "k_COOP_TARGET_MISSED");
        if (stands) prize.note = Localize("k_COOP_TARGET_LEFT", left), prize.progress = target.HealthLeft();
        prize.isNext = &target == event.coopTargets->CurrentTarget();
        prize.isClaimed = isDown && hasHelped, prize.isLocked = isDown && !hasHelped;
        for (auto& reward : event.Role(EventBoard::Fight).rewards)
            if (reward->coop_id == target.id) prize.items = reward->rewards;
    }
    return prizes;
}

EventPrizes EventPrizeList::OfChain(const EventData& event) {
    EventPrizes prizes;
    auto* chain = dynamic_cast<const ChainProgressionData*>(event.m_PvEMode.Get());
    int place = 0;
    for (auto& reward : event.Role(EventBoard::Fight).rewards) {
        if (!chain) break;
        int fight = reward->Fight(place++);
        bool isWon = chain->HasWon(fight);
        prizes.push_back({.title = Localize("k_CHAIN_FIGHT", fight + 1),
                          .note = isWon ? Localize("k_QUEST_PROGRESS_COMPLETE") : "",
                          .isNext = chain->IsUnderWay() && chain->m_currentNodeIndex == fight,
                          .isClaimed = isWon,
                          .items = reward->rewards});
    }
    if (!prizes.empty()) std::ranges::move(OfMap(event), std::back_inserter(prizes));
    return prizes;
}

// In a cooperative event, a player who has won the last fight also reads how long other players can win points.
static std::string HowFar(const EventData& event, double score, double limit) {
    bool isWaiting = event.IsCoopEventInEvents() && event.m_PvEMode && event.m_PvEMode->IsCompleted();
    std::string reached = FormatText("{0:n0} / {1:n0}", score, limit);
    if (!isWaiting) return reached;
    return Localize("k_COOP_OTHERS_WIN_ON", reached, QVAsyncTimer::ToldTime(event.m_PvEMode->TimeRemaining()));
}

// In an alliance's season, a milestone is rewarded only if the player had won points before the alliance reached it.
static bool WasPaid(const EventData& event, int milestone) {
    return event.mode != eGameMode::ALLIANCE_SEASONS || event.HoldsMilestones() ||
           (milestone <= event.paidRewardIndex && milestone >= event.firstPaidIndex);
}

// The player's points are the same for all milestones, so only the next milestone shows them.
EventPrizes EventPrizeList::OfMilestones(const EventData& event) {
    EventPrizes prizes;
    double score = event.SharedScore();
    const bool isOver = event.Status() == QV_LeagueStatus::Completed;
    for (auto& reward : event.progressRewards()) {
        double limit = reward->Limit();
        bool isReached = score >= limit && event.Score() > 0;
        bool isNext = !isOver && int(prizes.size()) == event.progressRewardIndex + 1;
        const bool wasPaid = WasPaid(event, int(prizes.size()));
        prizes.push_back({.title = Localize("k_UI_EVENT_POINTS", FormatText("{0:n0}", limit)),
                          .note = isReached ? Localize(wasPaid ? "k_QUEST_PROGRESS_COMPLETE" : "k_MILESTONE_MISSED")
                                  : isOver  ? ""
                                  : score >= limit ? Localize("k_UI_EVENT_TAKE_PART")
                                  : isNext         ? HowFar(event, std::floor(score), limit)
                                                   : "",
                          .progress = isNext ? reward->ShareReachedBy(score) : -1,
                          .isNext = isNext,
                          .isClaimed = isReached && wasPaid,
                          .items = reward->rewards});
    }
    return prizes;
}

// In the versus season, the places are shown as locked until all milestones are reached.
static bool AreMilestonesFirst(const EventData& event) {
    return event.mode == eGameMode::PVP_SEASONS && !event.progressRewards().empty() && !event.AllProgressRewardsTaken();
}

// Why a place can't be reached yet; empty if it can.
static std::string WhyLocked(const EventData& event, const RwdData& reward, double score) {
    if (AreMilestonesFirst(event)) return Localize("k_SEASON_REWARD_RANK");
    if (const CooperativeTarget* target =
            reward.IsCoopRanking() && event.coopTargets ? event.coopTargets->GetTarget(reward.coop_id) : nullptr)
        return target->IsAchieved() ? "" : Localize("k_COOP_TARGET_DOWN", event.coopTargets->NameOf(*target));
    double needed = 0;
    return reward.IsScoreEligible(score, needed) ? "" : Localize("k_POP_REWARDS_SCORE_REQ", NumberText(needed));
}

// Not every reward is for a place: some are for points, or for the fall of a shared opponent.
static std::string TitleOf(const EventData& event, const RwdData& reward, int prevLimit) {
    const CooperativeTarget* target =
        reward.IsCoopRanking() && event.coopTargets ? event.coopTargets->GetTarget(reward.coop_id) : nullptr;
    if (target) return Localize("k_COOP_TARGET_DOWN", event.coopTargets->NameOf(*target));
    if (reward.IsScoreRanking() && !reward.IsCoopRanking())
        return Localize("k_UI_EVENT_POINTS", FormatText("{0:n0}", reward.Limit()));
    return EventPrizeList::RankText(reward, prevLimit);
}

static EventPrizes OfTable(const EventData& event, EventBoard table, std::int64_t rank, std::int64_t totalEntries) {
    EventPrizes prizes;
    int prevLimit = 0;
    bool wasPercent = false, isFound = false;
    const double score = event.ScoreOn(table);
    const Ptr<RwdData> earned = event.GetReward(table, score, rank > 0 ? double(rank) : -1, totalEntries);
    for (auto& reward : event.Role(table).rewards) {
        if (reward->IsTopPercent() != wasPercent) prevLimit = 0;
        wasPercent = reward->IsTopPercent();
        std::string title = TitleOf(event, *reward, prevLimit);
        // A reward may ask for a place and for points. If the player lacks the points, a lower reward counts.
        const bool isHeld =
            earned ? reward == earned : EventPrizeList::HoldsRank(*reward, prevLimit, rank, totalEntries);
        bool isOwn = !isFound && event.IsPlaced() && isHeld;
        if (!reward->IsScoreOrCoopRanking()) prevLimit = std::max(prevLimit, RangeOf(*reward, prevLimit).to);
        if (title.empty()) continue;
        isFound |= isOwn;
        std::string why = WhyLocked(event, *reward, score);
        prizes.push_back(
            {.title = title, .note = why, .isNext = isOwn, .isLocked = !why.empty(), .items = reward->rewards});
    }
    return prizes;
}

EventPrizes EventPrizeList::OfRanks(const EventData& event, std::int64_t rank, std::int64_t totalEntries) {
    return OfTable(event, EventBoard::Ranked, rank, totalEntries);
}

EventPrizes EventPrizeList::OfPlaces(const EventData& event) {
    auto board = event.GetLeaderboard(event.Role(EventBoard::Ranked).lb_id);
    EventPrizes prizes = OfRanks(event, event.Place(), board ? board->totalEntries : 0);
    auto alliances = event.GetLeaderboard(event.Role(EventBoard::Alliance).lb_id);
    const std::int64_t rank = alliances && alliances->you ? std::int64_t(alliances->you->rank) : 0;
    for (EventPrize& prize : OfTable(event, EventBoard::Alliance, rank, alliances ? alliances->totalEntries : 0)) {
        if (prize.note.empty()) prize.note = Localize("k_UI_EVENT_RANK_ALLIANCE");
        prizes.push_back(std::move(prize));
    }
    return prizes;
}

static void KeepWhatIsLeft(EventPrizes& prizes) {
    if (!std::ranges::all_of(prizes, &EventPrize::isClaimed)) std::erase_if(prizes, &EventPrize::isClaimed);
}

std::vector<RewardItem> EventPrizeList::Best(const EventData& event, std::size_t most) {
    if (event.IsAllianceEventSet() && event.m_PvEMode) return event.m_PvEMode->BestRewards();
    bool isShared = event.IsCoopEventInEvents();
    EventPrizes prizes = event.IsCoopBased() ? OfTargets(event) : isShared ? OfMilestones(event) : OfChain(event);
    // Leaves out rewards that the player has missed.
    std::erase_if(prizes, [](const EventPrize& prize) { return prize.isLocked; });
    bool isOfMap = prizes.empty();
    if (isOfMap) prizes = OfMap(event);
    if (prizes.empty()) prizes = OfRanks(event, 0, 0);
    if (prizes.empty()) prizes = OfMilestones(event);
    if (prizes.empty()) return {};
    KeepWhatIsLeft(prizes);
    if (!event.m_episodeData) return prizes.front().items;  // for the first place, or else for the next milestone
    Reward best;  // a map gives the most for its last difficulty, and the rarest items at its end
    for (auto prize = prizes.rbegin(); prize != prizes.rend(); ++prize) {
        if (isOfMap && prize->title != prizes.back().title) break;
        best.AddRewardToReward(Reward(prize->items));
    }
    if (best.m_ItemList.size() > most) best.m_ItemList.resize(most);
    return best.m_ItemList;
}

std::vector<RewardItem> EventPrizeList::OfOwnPlace(const EventData& event) {
    auto board = event.GetLeaderboard(event.Role(EventBoard::Ranked).lb_id);
    EventPrizes prizes = OfRanks(event, event.Place(), board ? board->totalEntries : 0);
    auto own = std::ranges::find_if(prizes, [](auto& prize) { return prize.isNext && !prize.isLocked; });
    return own == prizes.end() ? std::vector<RewardItem>() : own->items;
}

std::string EventPrizeList::RankText(const RwdData& reward, int prevLimit) {
    PlaceRange places = RangeOf(reward, prevLimit);
    if (places.IsEmpty()) return {};
    const bool isShare = reward.IsTopPercent();
    const std::string last = std::to_string(places.to) + (isShare ? "%" : "");
    if (places.to < 0 && isShare) return Localize("k_UI_EVENT_RANK_BELOW_TOP", places.from - 1);
    if (places.to < 0) return Localize("k_UI_EVENT_RANK_FROM", places.from);
    if (places.from <= 1 || (isShare && places.from == places.to)) return Localize("k_POP_REWARDS_RANK_TOP", last);
    if (places.from == places.to) return Localize("k_UI_EVENT_RANK", places.to);
    return Localize(isShare ? "k_POP_REWARDS_SHARE_LIMIT" : "k_POP_REWARDS_RANK_TOP_LIMIT", places.from, last);
}

std::int64_t EventPrizeList::LastPlace(const EventData& event, std::int64_t totalEntries) {
    std::int64_t last = 0;
    for (auto& reward : event.rankRewards()) {
        std::int64_t end = RangeOf(*reward, 0).to;
        if (end < 0) return std::numeric_limits<std::int64_t>::max();
        last = std::max(last, reward->IsTopPercent() ? end * totalEntries / 100 : end);
    }
    return last;
}

// Percentages are exact: place 30 of 200 is among the first 15%.
bool EventPrizeList::HoldsRank(const RwdData& reward, int prevLimit, std::int64_t rank, std::int64_t totalEntries) {
    if (rank < 1 || (reward.IsTopPercent() && totalEntries < 1)) return false;
    double place = reward.IsTopPercent() ? std::ceil(double(rank) * 100 / double(totalEntries)) : double(rank);
    return RangeOf(reward, prevLimit).Holds(place);
}
