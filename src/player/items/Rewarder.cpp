#include "player/items/Rewarder.h"

#include "engine/base/Log.h"

// Rewards that are available at the start aren't reported.
void Rewarder::Start() {
    Log::Info("Rewarder", "Loaded : {}, rewardsAvaliable= {}", rewards.size(), rewardsAvaliable());
    poller.Add([this] { return rewardsAvaliable(); }, [this](bool available) { RewardAvaliblity(available); });
}

void Rewarder::TimelyUpdate(double deltaSeconds) {
    for (auto& reward : rewards) reward->Update(deltaSeconds);
    poller.Poll();
}

void Rewarder::ClaimAvaliablity() {
    if (Rewards due = Deliverable(); !due.empty()) RewardDelivery(due);
}

Rewarder::Rewards Rewarder::Deliverable() const {
    Rewards due;
    for (auto& reward : rewards)
        if (reward->IsDeliverable()) due.push_back(reward.get());
    return due;
}
