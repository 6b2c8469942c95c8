#pragma once
#include <string>
#include <vector>

#include "online/records/RwdCondition.h"

namespace engine {
class Json;
}

// Some leaderboards of an event only give rewards to players who stand well enough on another one. These are the rules
// for that.
struct RewardEligibility {
    void Load(const engine::Json& rules);
    bool AsksCommonOpponents() const;

    struct Rule {
        std::string rewards, lb_tag;  // the table of rewards, as the event names it, and the leaderboard that decides
        std::string coop_id;          // the shared opponent that must have fallen, if no leaderboard decides
        std::vector<RwdCondition> conditions;
    };
    std::vector<Rule> eligibility;
};
