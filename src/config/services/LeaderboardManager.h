#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

ENUM(LeaderBoardType, DAILY, WEEKLY, LIFETIME)
ENUM(LeaderBoardCategory, GLOBAL, FRIENDS, COUNTRY)

// A row of a board.
struct LeaderboardPlayerDetail {
    std::string id, name, countryCode;
    int rank = 0;  // 0: not among those that were sent
    std::int64_t score = 0;
    bool isBot = false;
};

// Who has won most: today, this week and ever. The player sends how much he has won in all; the service knows when.
// Friends are those whom he has in the game, so no other network is asked for names or pictures.
class LeaderboardManager {
public:
    using Boards = std::map<LeaderBoardType, std::vector<LeaderboardPlayerDetail>>;  // the best first
    struct Player {
        std::string id, name, countryCode;
        std::int64_t score = 0;
    };

    static void PostScore(const Player& player, engine::Callback<bool /*it arrived*/> callback);
    // He stands in each of them, in place of the last one where he isn't among the best. None: no answer came.
    static void GetLeaderboardFromServer(const Player& player, LeaderBoardCategory category,
                                         engine::Callback<const Boards&> callback,
                                         const std::vector<std::string>& friends = {});
};
