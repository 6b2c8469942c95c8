#pragma once
#include <functional>

#include "online/records/QV_Types.h"

struct QV_LeagueRewardData;

// League rewards that couldn't be given yet. They are offered again every minute.
class RewardsWatchDog {
public:
    void AddRewards(const List<QV_LeagueRewardData>& rewards);
    void Update(const std::function<void(const List<QV_LeagueRewardData>&)>& offer);

private:
    List<QV_LeagueRewardData> Rewards;
    // When the present minute of waiting began, in seconds since the program's start; 0 if no rewards wait.
    double prevTimestamp = 0;
};
