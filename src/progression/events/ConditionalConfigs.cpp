#include "progression/events/ConditionalConfigs.h"

#include <algorithm>

#include "core/MatchTypes.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"

MinScoresConfig::MinScoresConfig(const Json& block)
    : minScoreForLB(block["minScoreForLB"].Double()), conditions(RwdCondition::ReadAll(block["cond"].Text())) {}

void VsThresholdData::CopyFrom(const Json& block) {
    auto forEach = [&block](const char* list, auto take) {
        for (const Json& entry : block[list].Items())
            if (!entry.Text().empty()) take(entry);
    };
    forEach("WinStreakThresholds_S", [this](auto& streak) { WinStreakThresholds_S.push_back(streak.Int(100'000)); });
    forEach("VsRatingThresholds_L", [this](auto& rating) { VsRatingThresholds_L.push_back(rating.Float(-1)); });
    forEach("AIConfig", [this](auto& text) {
        std::vector<std::string> parts = Split(text.Text(), '|');
        AIBehaviourList.push_back(ParseEnum(Trim(parts[0]), eAiBalanceInfo::B1_Normal));
        AIDifficulty.push_back(parts.size() > 1 ? ParseInt(parts[1]) : 0);
    });
    for (RwdCondition& condition : RwdCondition::ReadAll(block["cond"].Text()))
        conditions.push_back(std::move(condition));
}
