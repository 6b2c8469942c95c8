#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "online/records/RwdCondition.h"
#include "player/items/RewardItem.h"

class EventData;
namespace engine {
class Json;
}

// One entry of a live event's rewards: what must be reached, and what it gives.
class RwdData {
public:
    RwdData() = default;
    explicit RwdData(const engine::Json& entry);  // "cond", "coop_id", "rwds", "rwd"; what can't be read is left out

    std::vector<RwdCondition> conditions;
    std::string coop_id;  // of the common target that it stands for
    std::vector<RewardItem> rewards;
    bool bRewarded = false;

    double Limit() const { return conditions.empty() ? 0 : conditions.front().limit; }
    // Which fight of a map it is for, from 0 on: the one that it names, else that of its own place in the table. It
    // names them as players count: "fight;==;1" is the first.
    int Fight(int place) const {
        return !conditions.empty() && conditions.front().IsFight() ? int(Limit()) - 1 : place;
    }
    float ShareReachedBy(double score) const;  // of its limit, as bars show it: from 0 to 1
    bool IsTopRanking() const { return !conditions.empty() && conditions.front().IsTopRanking(); }
    bool IsTopPercent() const { return !conditions.empty() && conditions.front().IsTopPercent(); }
    bool IsScoreRanking() const { return !conditions.empty() && conditions.front().IsScoreRanking(); }
    bool IsCoopRanking() const { return !coop_id.empty(); }
    bool IsScoreOrCoopRanking() const { return IsScoreRanking() || IsCoopRanking(); }
    bool IsEligible(const RwdStanding& standing) const { return AreMet(conditions, standing); }
    bool IsScoreEligible(double score, double& scoreReq) const;  // else the score that is asked for; -1 for none

    static RewardItem ParseReward(const engine::Json& reward);               // category NONE: no such thing
    static std::string PackRewards(const std::vector<RewardItem>& rewards);  // each followed by "#"
    static std::vector<RewardItem> UnPackRewards(std::string_view text);
};
