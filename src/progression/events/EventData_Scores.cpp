// What an event takes over from its leaderboards.
#include <algorithm>

#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/service/QV_SignedIn.h"
#include "player/items/RwdData.h"
#include "progression/events/AllianceRivalData.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"
#include "progression/events/EventScores.h"
#include "progression/events/RewardEligibility.h"

// A reward for a shared opponent is earned when that has fallen, whatever else the reward asks for.
bool EventData::IsEarned(const RwdData& reward, const RwdStanding& standing) const {
    if (!reward.IsCoopRanking()) return reward.IsEligible(standing);
    return coopTargets && coopTargets->IsAchieved(reward.coop_id);
}

Ptr<RwdData> EventData::GetReward(EventBoard table, double score, double rank, std::int64_t totalEntries) const {
    using Kind = bool (RwdData::*)() const;
    RwdStanding standing{nullptr, rank, score, totalEntries};
    // Rewards for a place come before those for a score. The first one that fits decides, even if it has been given
    // already.
    for (Kind kind : {&RwdData::IsTopRanking, &RwdData::IsTopPercent, &RwdData::IsScoreOrCoopRanking}) {
        if (rank == -1 && kind != Kind(&RwdData::IsScoreOrCoopRanking)) continue;
        for (auto& reward : Role(table).rewards)
            if (((*reward).*kind)() && IsEarned(*reward, standing)) return reward->bRewarded ? nullptr : reward;
    }
    return nullptr;
}

bool EventData::AsksCommonOpponents() const {
    if (!coopTargets) return false;
    if (rewardEligibility && rewardEligibility->AsksCommonOpponents()) return true;
    return std::ranges::any_of(boards, [this](const EventBoardRole& role) {
        // The rewards of this table are given as soon as the opponent falls.
        return &role != &Role(EventBoard::Fight) &&
               std::ranges::any_of(role.rewards, [](auto& reward) { return reward->IsCoopRanking(); });
    });
}

bool EventData::UpdateScores(const QV_GameScores& page) {
    bool changed = false;
    auto board = GetLeaderboard(page.id);
    if (Ptr<QV_GameScore> you = board ? page.you : nullptr) {
        cachedScores->CacheScore(page.id, you->score, double(you->rank));
        if (bIsSelected && bIsPlayed && you->DidPlayed()) scoresData->Update(*this, page.id, you->score);
    }
    if (board && IsScoresOf(EventBoard::Progress, page)) {
        // A score that is too low for the leaderboard is known only to this game.
        const bool isOnBoard = page.you && page.you->score > 0 && !IsScoreLessMinScoreForLB(page.you->score);
        bool ownOnly = localScore > 0 && IsScoreLessMinScoreForLB(localScore) && !isOnBoard;
        double counted = ownOnly ? localScore : page.you ? page.you->score : 0;
        if (IsCoopEventInEvents() && counted > 0) counted = page.totalScore;  // the points of all players together
        changed = UpdateProgress(page.you ? double(page.you->rank) : 0, counted);
    }
    if (allianceRivalData) allianceRivalData->Follow(page, QV_SignedIn::ClanId());
    OnScoreUpdatedEvent(*this, page);
    return changed;
}

// Until the leaderboard has answered, this is the last known place. For an alliance there is none, because it might be
// that of another alliance.
static ScoresCached::Place PlaceOn(const EventData& event, EventBoard table) {
    const std::string& id = event.Role(table).lb_id;
    auto board = event.GetLeaderboard(id);
    if (board && board->you) return {id, board->you->score, double(board->you->rank)};
    return board && board->bIsClanBased ? ScoresCached::Place() : event.cachedScores->GetScore(id);
}

std::int64_t EventData::Place() const {
    const ScoresCached::Place place = PlaceOn(*this, EventBoard::Ranked);
    return place.score > 0 ? std::max<std::int64_t>(std::int64_t(place.rank), 0) : 0;
}

// Without milestones, only this leaderboard has the score. Below the lowest score, the leaderboard doesn't have it, and
// the event's own score is used.
double EventData::ScoreOn(EventBoard table) const {
    const double score = PlaceOn(*this, table).score;
    return score > 0 ? score : Score();
}

double EventData::SharedScore() const {
    auto board = GetLeaderboard(Role(EventBoard::Progress).lb_id);
    return std::max({0.0, Score(), IsCoopEventInEvents() && board ? board->totalScore : 0.0});
}
