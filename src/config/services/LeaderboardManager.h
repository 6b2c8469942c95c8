#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

ENUM(LeaderBoardType, DAILY, WEEKLY, LIFETIME)
ENUM(LeaderBoardCategory, GLOBAL, FRIENDS, COUNTRY)

struct LeaderboardPlayerDetail {
    std::string id, name, countryCode;
    int rank = 0;  // 0 if the player isn't in the part that was sent
    std::int64_t score = 0;
    bool isBot = false;
};

// The players with the most wins of the day, the week and all time. The game sends the player's total, and the service
// works out the wins of the day and the week.
class LeaderboardManager {
public:
    using Boards = std::map<LeaderBoardType, std::vector<LeaderboardPlayerDetail>>;  // best players first
    struct Player {
        std::string id, name, countryCode;
        std::int64_t score = 0;
    };

    static void PostScore(const Player& player, engine::Callback<bool /*the service has stored it*/> callback);
    // Each board contains the player, if necessary instead of its last entry. Calls `callback` with an empty map if the
    // service doesn't answer.
    static void GetLeaderboardFromServer(const Player& player, LeaderBoardCategory category,
                                         engine::Callback<const Boards&> callback,
                                         const std::vector<std::string>& friends = {});
};
