#pragma once
#include <functional>

#include "online/records/QV_Types.h"

struct QV_LeagueRewardData;

// League rewards that couldn't be given yet. They are offered again every minute.
class RewardsWatchDog {
public:
    void AddRewards(const List<QV_LeagueRewardData>& rewards);  // adds rewards that are still due, each only once
    void Update(const std::function<void(const List<QV_LeagueRewardData>&)>& offer);

private:
    List<QV_LeagueRewardData> Rewards;
    double prevTimestamp = 0;  // the program's running time from which the minute counts; 0 if nothing waits
};
