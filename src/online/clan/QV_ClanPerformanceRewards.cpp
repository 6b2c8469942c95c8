#include "online/clan/QV_ClanPerformanceRewards.h"

#include <cstring>

#include "core/GameClock.h"
#include "core/PauseLeft.h"
#include "engine/base/Guid.h"
#include "engine/base/Text.h"
#include "online/backend/WireText.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
#include "online/records/ProfileText.h"
#include "online/service/QV_SignedIn.h"

using Data = QV_AsyncClanData;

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
std::int64_t QV_ClanReward::TimeRemaining() const {
    bool ends = expireOn >= 1 && QV_SignedIn::IsInitialized();
    return ends ? expireOn - GameClock::Seconds() : 0;
}
void QV_ClanReward::Expire() {
    if (!IsExpired()) expireOn = GameClock::Seconds() - 1;
}

// ---- The alliance's ----

static constexpr const char* KeyPrefix = "PERFRWD::";  // also the lock of all changes
static constexpr std::int64_t TryPause = 5;            // seconds

std::string QV_ClanPerformanceRewards::GetKey(const std::string& id) { return id.empty() ? "" : KeyPrefix + id; }

void QV_ClanPerformanceRewards::Initialize(QV_Clan& clan) {
    if (clan_) return;
    clan_ = &clan;
    Data::OnClanSavedDataEvent.Add(this, [this](const QV_Clan& of) {
        if (clan_ && of.id == clan_->id) Follow(of.savedData);
    });
}

void QV_ClanPerformanceRewards::Clear() {
    if (!clan_) return;
    clan_ = nullptr;
    Data::OnClanSavedDataEvent.RemoveAll(this);
    rewards_.clear(), waiting_.clear(), underWay_.clear();
}

Ptr<QV_ClanReward> QV_ClanPerformanceRewards::AddReward(Ptr<QV_ClanReward> reward, bool syncToServer) {
    if (!clan_ || !reward || reward->id.empty()) return nullptr;
    if (auto known = GetReward(reward->id)) return known;
    if (syncToServer) {
        const std::string key = GetKey(reward->id);
        auto isWritten = [&](const TextMap& changes) { return !profile::Text(changes, key).empty(); };
        if (!reward->IsExpired() && !isWritten(waiting_) && !isWritten(underWay_)) waiting_[key] = reward->Pack();
        return reward;
    }
    return rewards_.emplace_back(reward);
}

void QV_ClanPerformanceRewards::Update() {
    if (!clan_ || !Data::Instance || IsBusy() || PauseLeft(notBefore_, TryPause) > 0) return;
    for (auto& reward : rewards_)
        if (reward->IsExpired()) waiting_[GetKey(reward->id)] = "";
    if (waiting_.empty()) return;
    underWay_ = std::exchange(waiting_, {});
    Data::Instance->Change({.lock = KeyPrefix,
                            .keys = {KeyPrefix},
                            .change = {this, [this](const QV_Clan&, TextMap& data) { data = underWay_; }},
                            .done = {this, &QV_ClanPerformanceRewards::OnWritten}});
}

// What could not be written waits for the next time; a newer change of the same reward wins.
void QV_ClanPerformanceRewards::OnWritten(ClanChange::Outcome outcome) {
    for (auto& [key, packed] : std::exchange(underWay_, {}))
        if (outcome != ClanChange::Written && !waiting_.contains(key)) waiting_[key] = packed;
    if (!waiting_.empty()) notBefore_ = GameClock::Seconds() + TryPause;
}

// The shared data are the truth: what they hold is here, and nothing else.
void QV_ClanPerformanceRewards::Follow(const TextMap& data) {
    std::erase_if(rewards_, [&](auto& reward) {
        const std::string* packed = data.Find(GetKey(reward->id));
        return !packed || packed->empty();
    });
    for (auto& [key, packed] : data) {
        if (!key.starts_with(KeyPrefix) || packed.empty() || GetReward(key.substr(std::strlen(KeyPrefix)))) continue;
        rewards_.push_back(Make<QV_ClanReward>(packed));
    }
}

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
