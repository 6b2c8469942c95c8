#include "progression/events/ConditionalConfigs.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "progression/MatchTypes.h"

MinScoresConfig::MinScoresConfig(const Json& block)
    : minScoreForLB(block["minScoreForLB"].Double()), conditions(RwdCondition::ReadAll(block["cond"].Text())) {}

void VsThresholdData::CopyFrom(const Json& block) {
    auto addOnce = [](auto& list, auto value) {
        if (std::ranges::count(list, value) == 0) list.push_back(value);
    };
    for (const Json& streak : block["WinStreakThresholds_S"].Items())
        addOnce(WinStreakThresholds_S, streak.Int(100'000));  // never reached
    for (const Json& rating : block["VsRatingThresholds_L"].Items()) addOnce(VsRatingThresholds_L, rating.Float(-1));
    for (const Json& text : block["AIConfig"].Items()) {
        std::vector<std::string> parts = Split(text.Text(), '|');
        AIBehaviourList.push_back(ParseEnum(Trim(parts[0]), eAiBalanceInfo::B1_Normal));
        AIDifficulty.push_back(parts.size() > 1 ? ParseInt(parts[1]) : 0);
    }
    for (RwdCondition& condition : RwdCondition::ReadAll(block["cond"].Text()))
        conditions.push_back(std::move(condition));
}
