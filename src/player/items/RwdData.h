#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/JsonForward.h"
#include "online/records/RwdCondition.h"
#include "player/items/RewardItem.h"

class RwdData {
public:
    RwdData() = default;
    explicit RwdData(const engine::Json& entry);  // reads "cond", "coop_id", "rwds" and "rwd"

    std::vector<RwdCondition> conditions;
    std::string coop_id;  // id of the common target that this entry rewards
    std::vector<RewardItem> rewards;
    bool bRewarded = false;

    double Limit() const { return conditions.empty() ? 0 : conditions.front().limit; }
    // Index of the fight on a map that this entry rewards. The entry's condition counts fights from 1. Without such a
    // condition, it is `place`, the entry's index in the table.
    int Fight(int place) const {
        return !conditions.empty() && conditions.front().IsFight() ? int(Limit()) - 1 : place;
    }
    float ShareReachedBy(double score) const;  // progress towards the limit, from 0 to 1
    bool IsTopRanking() const { return !conditions.empty() && conditions.front().IsTopRanking(); }
    bool IsTopPercent() const { return !conditions.empty() && conditions.front().IsTopPercent(); }
    bool IsScoreRanking() const { return !conditions.empty() && conditions.front().IsScoreRanking(); }
    bool IsCoopRanking() const { return !coop_id.empty(); }
    bool IsScoreOrCoopRanking() const { return IsScoreRanking() || IsCoopRanking(); }
    bool IsEligible(const RwdStanding& standing) const { return AreMet(conditions, standing); }
    // If it returns false, `scoreReq` is the required score.
    bool IsScoreEligible(double score, double& scoreReq) const;

    static RewardItem ParseReward(const engine::Json& reward);               // category NONE if it can't be read
    static std::string PackRewards(const std::vector<RewardItem>& rewards);  // each followed by "#"
    static std::vector<RewardItem> UnPackRewards(std::string_view text);
};
