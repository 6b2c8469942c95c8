#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"

struct EventRewardInfo {
    std::string key, league_id;
    std::int64_t expiryTimestamp = 0;  // end of the alliance event's set, in seconds since 1970; 0: none
    std::string extra;
    // The alliance's results when the game last saw them, as JSON; used once the alliance has deleted them.
    std::string soFar;

    FIELDS(key, league_id, expiryTimestamp, extra, soFar)
};

// Rewards that the player has earned together with other players. They are due when those have finished.
class EventRewards {
public:
    std::vector<EventRewardInfo> Rewards;

    void Add(EventRewardInfo reward);  // does nothing if there is a reward with this key
    bool HasReward(std::string_view key) const;
    bool ConsumeReward(std::string_view key);  // removes the reward; false if it wasn't there
    std::string Pack() const;
    void Load(std::string_view text);
};
