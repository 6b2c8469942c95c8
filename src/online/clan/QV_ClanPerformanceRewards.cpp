#include "online/clan/QV_ClanPerformanceRewards.h"

#include <algorithm>

#include "core/GameClock.h"
#include "core/PauseLeft.h"
#include "engine/base/Guid.h"
#include "engine/base/Text.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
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

// ---- The alliance's rewards ----

static constexpr const char* KeyPrefix = "PERFRWD::";
static constexpr const char* DeletionLock = "PERFRWD::Expired::";
static constexpr std::int64_t TryPause = 5;  // seconds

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
    rewards_.clear(), isBusy_ = false;
}

// Deletes expired rewards from the shared data. They stay in the list until the service has confirmed it. A failure is
// tried again.
void QV_ClanPerformanceRewards::Update() {
    if (!clan_ || !Data::Instance || isBusy_ || PauseLeft(notBefore_, TryPause) > 0) return;
    TextMap expired;
    for (auto& reward : rewards_)
        if (reward->IsExpired()) expired[GetKey(reward->id)] = "";
    if (expired.empty()) return;
    isBusy_ = true;
    Data::Instance->Change({.lock = DeletionLock,
                            .keys = {KeyPrefix},
                            .change = [expired](const QV_Clan&, TextMap& data) { data = expired; },
                            .done = {this, [this](ClanChange::Outcome) {
                                         isBusy_ = false;
                                         notBefore_ = GameClock::Seconds() + TryPause;
                                     }}});
}

// Makes the list equal to the shared data.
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
