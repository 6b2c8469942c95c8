#include "progression/events/RewardEligibility.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_LeagueConfigs.h"
#include "progression/events/CooperativeTargets.h"
#include "progression/events/EventData.h"
#include "progression/events/EventScores.h"

void RewardEligibility::Load(const Json& rules) {
    if (rules.Items().empty()) return;
    eligibility.clear();
    for (const Json& rule : rules.Items())
        eligibility.push_back({Trim(rule["rewards"].Text()), Trim(rule["lb_tag"].Text()), Trim(rule["coop_id"].Text()),
                               RwdCondition::ReadAll(rule["cond"].Text())});
}

// After the event's end, its leaderboards may not have been loaded since the start of the game. Then the last known
// place counts. Conditions about the player's profile are ignored, as in the tables of rewards. Otherwise nobody would
// get that leaderboard's rewards.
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

bool RewardEligibility::AsksCommonOpponents() const {
    return std::ranges::any_of(eligibility, [](const Rule& rule) { return !rule.coop_id.empty(); });
}

bool RewardEligibility::IsEligible(const EventData& event, const std::string& lb_id) const {
    static const std::pair<std::string_view, EventBoard> tables[] = {{"rankRewards", EventBoard::Ranked},
                                                                     {"allianceRewards", EventBoard::Alliance},
                                                                     {"progressRewards", EventBoard::Progress},
                                                                     {"generalRewards", EventBoard::General},
                                                                     {"fightRewards", EventBoard::Fight}};
    if (lb_id.empty()) return false;
    for (const Rule& rule : eligibility) {
        auto table = std::ranges::find(tables, rule.rewards, &std::pair<std::string_view, EventBoard>::first);
        if (table == std::end(tables) || event.Role(table->second).lb_id != lb_id) continue;
        if (rule.conditions.empty()) return true;
        if (rule.coop_id.empty()) return AreMet(rule.conditions, StandingOn(event, rule.lb_tag));
        return event.coopTargets && event.coopTargets->IsAchieved(rule.coop_id);
    }
    return true;  // no rule for this leaderboard
}
