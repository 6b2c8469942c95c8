#pragma once
#include <string>
#include <vector>

#include "engine/base/JsonForward.h"
#include "online/records/RwdCondition.h"

// Some leaderboards of an event only give rewards to players who stand well enough on another one.
struct RewardEligibility {
    void Load(const engine::Json& rules);
    bool AsksCommonOpponents() const;

    struct Rule {
        // `rewards`: the table of rewards, as the event names it; `lb_tag`: the leaderboard that decides.
        std::string rewards, lb_tag;
        std::string coop_id;  // the shared opponent that must have fallen, if no leaderboard decides
        std::vector<RwdCondition> conditions;
    };
    std::vector<Rule> eligibility;
};
