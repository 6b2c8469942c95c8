#include "online/clan/QV_ClanPerformanceRewards.h"

#include <algorithm>

#include "core/GameClock.h"
#include "engine/base/Guid.h"
#include "engine/base/Text.h"
#include "online/backend/QV_SignedIn.h"

QV_ClanReward::QV_ClanReward(std::string id, std::string customData, std::string type, std::int64_t expireOn)
    : id(id.empty() ? NewGuid() : std::move(id)),
      type(std::move(type)),
      customData(std::move(customData)),
      expireOn(expireOn) {}
QV_ClanReward::QV_ClanReward(const std::string& packed) {
    std::vector<std::string> parts = Split(packed, "|<|");
    parts.resize(4);
    id = parts[0], expireOn = ParseLong(parts[1]), customData = parts[2], type = parts[3];
}
std::string QV_ClanReward::Pack() const { return fmt::format("{}|<|{}|<|{}|<|{}|<|", id, expireOn, customData, type); }

bool QV_ClanReward::IsExpired() const {
    return expireOn >= 1 && QV_SignedIn::IsInitialized() && GameClock::Seconds() > expireOn;
}

std::string QV_ClanPerformanceRewards::GetKey(const std::string& id) { return id.empty() ? "" : KeyPrefix + id; }

TextMap QV_ClanPerformanceRewards::Expired() const {
    TextMap expired;
    for (auto& reward : rewards_)
        if (reward->IsExpired()) expired[GetKey(reward->id)] = "";
    return expired;
}

void QV_ClanPerformanceRewards::Follow(const TextMap& data) {
    std::erase_if(rewards_, [&](auto& reward) {
        const std::string* packed = data.Find(GetKey(reward->id));
        return !packed || packed->empty();
    });
    for (auto& [key, packed] : data) {
        auto isIts = [&key](auto& reward) { return GetKey(reward->id) == key; };
        if (key.starts_with(KeyPrefix) && !packed.empty() && std::ranges::none_of(rewards_, isIts))
            rewards_.push_back(Make<QV_ClanReward>(packed));
    }
}

List<QV_ClanReward> QV_ClanPerformanceRewards::GetRewards(const std::string& type) const {
    List<QV_ClanReward> found;
    for (auto& reward : rewards_)
        if (reward->type == type) found.push_back(reward);
    return found;
}
