#include "online/clan/QV_ClanPerformanceRewards.h"

#include "engine/base/Text.h"
#include "online/backend/WireText.h"
#include "online/clan/QV_Clan.h"
#include "online/service/QV_AsyncMultiplayer.h"

Event<> QV_ClanPerformanceRewards::OnRefreshRewards;
Event<Ptr<QV_ClanReward>> QV_ClanPerformanceRewards::OnRewardAdded;
Event<const std::vector<std::string>&> QV_ClanPerformanceRewards::OnRewardExpired;

QV_ClanReward::QV_ClanReward(std::string id, std::string customData, std::string type, std::int64_t expireOn)
    : id(id.empty() ? NewGuidDigits() : std::move(id)),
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
    return expireOn >= 1 && QV_AsyncMultiplayer::IsInitialized() && QV_AsyncMultiplayer::TimeInSeconds() > expireOn;
}
std::int64_t QV_ClanReward::TimeRemaining() const {
    bool ends = expireOn >= 1 && QV_AsyncMultiplayer::IsInitialized();
    return ends ? expireOn - QV_AsyncMultiplayer::TimeInSeconds() : 0;
}
void QV_ClanReward::Expire() {
    if (!IsExpired()) expireOn = QV_AsyncMultiplayer::TimeInSeconds() - 1;
}

void QV_ClanPerformanceRewards::Initialize(QV_Clan& clan) { clan_ = &clan; }
void QV_ClanPerformanceRewards::Clear() { clan_ = nullptr, rewards_.clear(); }

Ptr<QV_ClanReward> QV_ClanPerformanceRewards::GetReward(const std::string& id) const {
    for (auto& reward : rewards_)
        if (reward->id == id) return reward;
    return nullptr;
}
List<QV_ClanReward> QV_ClanPerformanceRewards::GetRewards(const std::string& type, const std::string& idPrefix) const {
    List<QV_ClanReward> found;
    for (auto& reward : rewards_)
        if (reward->type == type && reward->id.starts_with(idPrefix)) found.push_back(reward);
    return found;
}
