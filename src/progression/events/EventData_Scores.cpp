#include <algorithm>

#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "player/items/RwdData.h"
#include "progression/events/AllianceRivalData.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"
#include "progression/events/EventScores.h"
#include "progression/events/RewardEligibility.h"

// A reward for a shared opponent is earned when the opponent has fallen, whatever else the reward asks for.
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
        // Leaves out the table for fights, whose rewards are given as soon as the opponent falls.
        return &role != &Role(EventBoard::Fight) &&
               std::ranges::any_of(role.rewards, [](auto& reward) { return reward->IsCoopRanking(); });
    });
}

// The player's place on a leaderboard. If the leaderboard hasn't been loaded since the start of the game, the last
// known place counts.
static RwdStanding StandingOn(const EventData& event, const std::string& lb_tag) {
    auto board = event.GetLeaderboardWith_lb_tag(lb_tag);
    if (!board) return {};
    if (board->gameScores && board->gameScores->you && board->gameScores->you->DidPlayed()) {
        const QV_GameScore& you = *board->gameScores->you;
        return {nullptr, double(you.rank), you.score, board->gameScores->totalEntries};
    }
    if (!event.cachedScores->DidPlayed(board->id)) return {};
    const ScoresCached::Place known = event.cachedScores->GetScore(board->id);
    return {nullptr, known.rank, known.score, board->totalEntries};
}

bool EventData::GivesRewardsOf(const std::string& lb_id) const {
    static const std::pair<std::string_view, EventBoard> tables[] = {{"rankRewards", EventBoard::Ranked},
                                                                     {"allianceRewards", EventBoard::Alliance},
                                                                     {"progressRewards", EventBoard::Progress},
                                                                     {"generalRewards", EventBoard::General},
                                                                     {"fightRewards", EventBoard::Fight}};
    if (!rewardEligibility) return true;
    if (lb_id.empty()) return false;
    for (const RewardEligibility::Rule& rule : rewardEligibility->eligibility) {
        auto table = std::ranges::find(tables, rule.rewards, &std::pair<std::string_view, EventBoard>::first);
        if (table == std::end(tables) || Role(table->second).lb_id != lb_id) continue;
        if (rule.conditions.empty()) return true;
        if (rule.coop_id.empty()) return AreMet(rule.conditions, StandingOn(*this, rule.lb_tag));
        return coopTargets && coopTargets->IsAchieved(rule.coop_id);
    }
    return true;  // no rule for this leaderboard
}

bool EventData::UpdateScores(const QV_GameScores& page) {
    bool changed = false;
    auto board = GetLeaderboard(page.id);
    if (Ptr<QV_GameScore> you = board ? page.you : nullptr) {
        cachedScores->CacheScore(page.id, you->score, double(you->rank));
        if (bIsSelected && bIsPlayed && you->DidPlayed()) scoresData->Update(league, *board, you->score, maxDeltaScore);
    }
    if (board && IsScoresOf(EventBoard::Progress, page)) {
        // A score that is too low for the leaderboard is known only to this game.
        const bool isOnBoard = page.you && page.you->score > 0 && !IsScoreLessMinScoreForLB(page.you->score);
        bool ownOnly = localScore > 0 && IsScoreLessMinScoreForLB(localScore) && !isOnBoard;
        double counted = ownOnly ? localScore : page.you ? page.you->score : 0;
        if (IsCoopEventInEvents() && counted > 0) counted = page.totalScore;
        changed = UpdateProgress(page.you ? double(page.you->rank) : 0, counted);
    }
    if (allianceRivalData) allianceRivalData->Follow(page, QV_SignedIn::ClanId());
    OnScoreUpdatedEvent(*this, page);
    return changed;
}

// Until the leaderboard has answered, this is the player's last known place. An alliance has none, because the known
// place might be another alliance's.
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
