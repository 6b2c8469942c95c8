/*
 * Keeps a list of rewards in memory and hands out the data of each by its index, marking it as
 * claimed so that a second attempt gives null.
 */
#include "online/records/QV_Rewards.h"

#include "core/GameClock.h"

bool QV_Reward::IsExpired(std::int64_t now) {
    // A reward still holds in the very second of expireOn. Without data the flag stays as it was.
    if (rewardData) bExpired = rewardData->expireOn < now;
    return bExpired;
}

void QV_Rewards::AddReward(Ptr<QV_Reward> reward) {
    if (reward) rewardList.push_back(reward);
}
Ptr<QV_Reward> QV_Rewards::GetReward(int index) const {
    return index >= 0 && std::size_t(index) < rewardList.size() ? rewardList[std::size_t(index)] : nullptr;
}
Ptr<QV_RewardData> QV_Rewards::CollectReward(int index) {
    Ptr<QV_Reward> reward = GetReward(index);
    // Called only to refresh bExpired; the result doesn't prevent collecting.
    if (reward) reward->IsExpired(GameClock::Seconds());
    if (!reward || !reward->IsValid()) return nullptr;
    reward->bClaimed = true;
    // Empty data stands in for missing data, because null means that nothing was collected.
    return reward->rewardData ? reward->rewardData : Make<QV_RewardData>();
}
void QV_Rewards::CheckForExpiry(std::int64_t now) {
    for (auto& reward : rewardList) reward->IsExpired(now);
}
bool QV_Rewards::IsExpired(int index, std::int64_t now) const {
    Ptr<QV_Reward> reward = GetReward(index);
    return reward && reward->IsExpired(now);
}
