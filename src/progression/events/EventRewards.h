#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"

// One reward that an event still owes the player.
struct EventRewardInfo {
    std::string key, league_id;
    std::int64_t expiryTimestamp = 0;  // seconds since 1970; 0: none
    std::string extra;
    // The alliance's results when the game last saw them, as JSON; used once the alliance has deleted them.
    std::string soFar;

    FIELDS(key, league_id, expiryTimestamp, extra, soFar)
};

// Rewards that the player has earned together with others. They are due when the others have finished, perhaps while
// the player is away. Code that gives a reward removes it from this list first, so it is given only once.
class EventRewards {
public:
    std::vector<EventRewardInfo> Rewards;

    void Add(EventRewardInfo reward);  // does nothing if there is a reward with this key
    bool HasReward(std::string_view key) const;
    bool ConsumeReward(std::string_view key);  // removes the reward; false if it wasn't there
    std::string Pack() const;                  // each reward followed by "#"
    void Load(std::string_view text);
};
