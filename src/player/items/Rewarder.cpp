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

// By index, because claiming a reward may add the next one to the list.
void Rewarder::Attempt(const std::string& parameter) {
    for (std::size_t i = 0, count = rewards.size(); i < count; ++i) rewards[i]->Attempt(parameter);
}
void Rewarder::Claim(bool skip) {
    for (std::size_t i = 0, count = rewards.size(); i < count; ++i) rewards[i]->Claim(skip);
}

Rewarder::Rewards Rewarder::Deliverable() const {
    Rewards due;
    for (auto& reward : rewards)
        if (reward->IsDeliverable()) due.push_back(reward.get());
    return due;
}
