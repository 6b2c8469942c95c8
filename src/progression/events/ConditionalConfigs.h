#pragma once
#include <vector>

#include "engine/base/JsonForward.h"
#include "online/records/RwdCondition.h"

enum class eAiBalanceInfo : int;

// Settings that a live event has in several versions, for different players. The first version that fits is used.
struct MinScoresConfig {
    explicit MinScoresConfig(const engine::Json& block);
    double minScoreForLB = 0;  // lowest score that gets onto the leaderboard
    std::vector<RwdCondition> conditions;
};

// An event's own limits for the strength of versus squads, by winning streak. If the list is empty, the general limits
// apply.
struct VsThresholdData {
    VsThresholdData() = default;
    explicit VsThresholdData(const engine::Json& block) { CopyFrom(block); }
    void CopyFrom(const engine::Json& block);

    std::vector<int> WinStreakThresholds_S;
    std::vector<float> VsRatingThresholds_L;
    std::vector<eAiBalanceInfo> AIBehaviourList;
    std::vector<int> AIDifficulty;
    std::vector<RwdCondition> conditions;
};

template <class Config>
const Config* ConfigFor(const std::vector<Config>& configs, const QV_ProfileScores* player) {
    for (const Config& config : configs)
        if (AreMet(config.conditions, {player})) return &config;
    return nullptr;
}
