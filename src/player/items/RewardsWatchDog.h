#pragma once
#include <functional>
#include <string>

#include "online/records/QV_Types.h"

struct QV_LeagueRewardData;

// League rewards that could not be given yet. It offers them again every minute, as long as there are any.
class RewardsWatchDog {
public:
    void AddRewards(const List<QV_LeagueRewardData>& rewards);  // those that are still due, each once
    void Update(const std::function<void(const List<QV_LeagueRewardData>&)>& offer);

private:
    List<QV_LeagueRewardData> Rewards;
    double prevTimestamp = 0;  // of the last offer, in the program's running time; 0: nothing waits
};
