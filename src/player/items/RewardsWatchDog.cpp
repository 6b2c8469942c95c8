#include "player/items/RewardsWatchDog.h"

#include <algorithm>

#include "engine/scene/Time.h"
#include "online/records/QV_League.h"

void RewardsWatchDog::AddRewards(const List<QV_LeagueRewardData>& rewards) {
    for (auto& reward : rewards)
        if (!reward->bIsRewarded && std::ranges::none_of(Rewards, [&](auto& known) { return known->ID == reward->ID; }))
            Rewards.push_back(reward);
    if (prevTimestamp == 0 && !Rewards.empty()) prevTimestamp = Time::Unscaled();
}

void RewardsWatchDog::Update(const std::function<void(const List<QV_LeagueRewardData>&)>& offer) {
    if (prevTimestamp == 0 || Time::Unscaled() - prevTimestamp <= 60) return;
    std::erase_if(Rewards, [](auto& reward) { return reward->bIsRewarded; });
    prevTimestamp = Rewards.empty() ? 0 : Time::Unscaled();
    if (!Rewards.empty()) offer(List<QV_LeagueRewardData>(Rewards));
}
