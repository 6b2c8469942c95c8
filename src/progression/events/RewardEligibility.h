#pragma once
#include <string>
#include <vector>

#include "online/records/RwdCondition.h"

class EventData;
namespace engine {
class Json;
}

// Which boards of an event pay only to players who stand well enough on another one.
class RewardEligibility {
public:
    void Load(const engine::Json& rules);
    bool IsEligible(const EventData& event, const std::string& lb_id) const;
    bool AsksCommonOpponents() const;

private:
    struct Rule {
        std::string rewards, lb_tag;  // the guarded table, as an event names it, and the board that is asked
        std::string coop_id;          // or the common opponent who must have fallen
        std::vector<RwdCondition> conditions;
    };
    std::vector<Rule> eligibility;
};
