#include "progression/events/EventRewards.h"

#include <algorithm>

#include "core/TextRecord.h"

void EventRewards::Add(EventRewardInfo reward) {
    if (!HasReward(reward.key)) Rewards.push_back(std::move(reward));
}
bool EventRewards::HasReward(std::string_view key) const {
    return std::ranges::find(Rewards, key, &EventRewardInfo::key) != Rewards.end();
}
bool EventRewards::ConsumeReward(std::string_view key) {
    return std::erase_if(Rewards, [&](auto& reward) { return reward.key == key; }) > 0;
}

std::string EventRewards::Pack() const { return TextRecord::PackList(Rewards, "#", "^"); }
void EventRewards::Load(std::string_view text) { TextRecord::LoadList(text, Rewards, "#", "^"); }
