#pragma once
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"

ENUM(LeaderBoardType, DAILY, WEEKLY, LIFETIME)
ENUM(LeaderBoardCategory, GLOBAL, FRIENDS, COUNTRY)

// What is asked for.
struct LeaderboardRequestData {
    std::string id, facebookId, countryCode;
    int count = 0;
    std::string friendList;  // ids between commas
    LeaderBoardCategory lbCategory = LeaderBoardCategory::GLOBAL;
    std::vector<LeaderBoardType> lbType;
};

// One row as it is shown.
struct LeaderboardPlayerDetail {
    std::string id, rank, score, name, countryCode;
    std::int64_t GetScore() const;
};

// The makers' simple leaderboards: scores by day, week and lifetime. No screen of the game shows them.
class LeaderboardManager {
public:
    using Rows = std::vector<LeaderboardPlayerDetail>;
    using Boards = OrderedMap<LeaderBoardType, Rows>;

    static void PostScore(const std::string& id, std::int64_t score, const std::string& userName,
                          const std::string& facebookId, const std::string& countryCode,
                          engine::Callback<bool> callback);
    // The highest first. The player's own row is always there, if need be in place of the last.
    static void GetLeaderboardFromServer(const std::string& userName, const std::string& userScore,
                                         const LeaderboardRequestData& request,
                                         engine::Callback<const Boards&> callback);
    static Rows GetLeaderboardFromCache(LeaderBoardCategory category, LeaderBoardType type);
    static Boards SortUserDetailsByScore(Boards boards, const LeaderboardPlayerDetail& player);
};
