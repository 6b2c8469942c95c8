#include "online/records/GroupConfig.h"

#include <cmath>

#include "engine/base/Json.h"

GroupConfig::GroupConfig(const Json& block)
    : group_id(block["id"].Text()), conditions(RwdCondition::ReadAll(block["cond"].Text())) {}

bool GroupConfig::IsEligible(const QV_ProfileScores* scores, double rank, double score,
                             std::int64_t totalEntries) const {
    bool holds = false;
    for (const RwdCondition& condition : conditions) {
        if (condition.IsTopRanking() && rank != -1) holds = condition.IsEligible(rank);
        else if (condition.IsTopPercent() && totalEntries > 0)
            holds = condition.IsEligible(std::ceil(std::trunc(rank) * 100 / double(totalEntries)));
        else if (condition.IsScoreRanking() && score != -1) holds = condition.IsEligible(score);
        else if (condition.IsProfileScoreBased() && scores) holds = condition.IsEligible(*scores);
        else continue;
        if (!holds) return false;
    }
    return holds;
}
