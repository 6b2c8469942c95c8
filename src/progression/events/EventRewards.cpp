#include "progression/events/EventRewards.h"

#include <algorithm>

#include "core/TextRecord.h"

std::string EventRewardInfo::Pack() const { return TextRecord::JoinEnded("^", Saved()); }
void EventRewardInfo::Load(std::string_view text) { TextRecord::LoadEnded(text, "^", Saved()); }

void EventRewards::Add(EventRewardInfo reward) {
    if (!HasReward(reward.key)) Rewards.push_back(std::move(reward));
}
bool EventRewards::HasReward(std::string_view key) const {
    return std::ranges::find(Rewards, key, &EventRewardInfo::key) != Rewards.end();
}
bool EventRewards::ConsumeReward(std::string_view key) {
    return std::erase_if(Rewards, [&](auto& reward) { return reward.key == key; }) > 0;
}

std::string EventRewards::Pack() const {
    std::string text;
    for (const EventRewardInfo& reward : Rewards) text += reward.Pack() + "#";
    return text;
}
void EventRewards::Load(std::string_view text) {
    Rewards.clear();
    TextRecord::ForEachPiece(text, "#", [this](std::string_view piece) {
        if (!piece.empty()) Rewards.emplace_back().Load(piece);
    });
}
