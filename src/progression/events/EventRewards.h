#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/Saved.h"

// One reward that an event still owes the player.
struct EventRewardInfo {
    std::string key, league_id;
    std::int64_t expiryTimestamp = 0;  // seconds since 1970; 0: none
    std::string extra;
    std::string soFar;  // what it would bring by now: should the player hear no more of it, that is his

    SAVED(key, league_id, expiryTimestamp, extra, soFar)
    std::string Pack() const;  // "key^league^expiry^extra^so far^"
    void Load(std::string_view text);
};

// What others have helped to earn is due when they are done, maybe while the player is away. It waits here, and whoever
// hands it over takes it out first: so it comes once.
class EventRewards {
public:
    std::vector<EventRewardInfo> Rewards;

    void Add(EventRewardInfo reward);  // unless one of its key is there
    bool HasReward(std::string_view key) const;
    bool ConsumeReward(std::string_view key);  // false: it was not there
    std::string Pack() const;                  // each followed by "#"
    void Load(std::string_view text);
};
