#include "progression/events/RewardEligibility.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "engine/base/Text.h"

void RewardEligibility::Load(const Json& rules) {
    if (rules.Items().empty()) return;
    eligibility.clear();
    for (const Json& rule : rules.Items())
        eligibility.push_back({Trim(rule["rewards"].Text()), Trim(rule["lb_tag"].Text()), Trim(rule["coop_id"].Text()),
                               RwdCondition::ReadAll(rule["cond"].Text())});
}

bool RewardEligibility::AsksCommonOpponents() const {
    return std::ranges::any_of(eligibility, [](const Rule& rule) { return !rule.coop_id.empty(); });
}
