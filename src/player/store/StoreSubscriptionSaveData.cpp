#include "player/store/StoreSubscriptionSaveData.h"

#include <algorithm>

#include "config/GameSwitches.h"
#include "core/TextRecord.h"

namespace {
float HoursOfCollection() { return GameSwitches::Now().m_SubscriptionHours; }
}  // namespace

std::int64_t SavedSubscription::PeriodAt(std::int64_t time) const {
    return Period() > 0 ? (time - purchasedTimeInSec) / Period() : 0;
}

bool SavedSubscription::CanCollectTodaysReward(std::int64_t timeNow) const {
    return PeriodAt(rewardCollectedTime) < PeriodAt(timeNow);
}

std::int64_t SavedSubscription::GetNextCollectionTime(std::int64_t timeNow) const {
    return purchasedTimeInSec + (PeriodAt(timeNow) + 1) * Period();
}

std::int64_t SavedSubscription::GetEndTime() const {
    return isStoreSubscription && storeSubscriptionExpTime > 0 ? storeSubscriptionExpTime
                                                               : purchasedTimeInSec + days * Period();
}

eSubscriptionState SavedSubscription::GetStatus(std::int64_t timeNow) const {
    std::int64_t end = GetEndTime();
    if (isStoreSubscription) {
        if (timeNow >= end) return eSubscriptionState::INACTIVE;
        return CanCollectTodaysReward(timeNow) ? eSubscriptionState::COLLECT : eSubscriptionState::UPDATE_TIMER;
    }
    // The player got the first reward with the purchase, so the last one comes a period before the end.
    if (timeNow > end || rewardCollectedTime + Period() >= end) return eSubscriptionState::INACTIVE;
    if (CanCollectTodaysReward(timeNow)) return eSubscriptionState::COLLECT;
    return end < GetNextCollectionTime(timeNow) ? eSubscriptionState::INACTIVE : eSubscriptionState::UPDATE_TIMER;
}

SavedSubscription& StoreSubscriptionSaveData::AddSubscription(const std::string& productId, int days,
                                                              std::int64_t secsNow, bool isStoreSubscription) {
    SavedSubscription& subscription = m_SavedSubscriptions[productId] = {};
    subscription.productId = productId;
    subscription.purchasedTimeInSec = subscription.rewardCollectedTime = secsNow;
    subscription.days = days;
    subscription.collectionDuration = HoursOfCollection();
    subscription.isStoreSubscription = isStoreSubscription;
    return subscription;
}

void SavedSubscription::Follow(std::int64_t timeNow) {
    if (!isStoreSubscription) purchasedTimeInSec = std::min(purchasedTimeInSec, timeNow);
    rewardCollectedTime = std::min(rewardCollectedTime, timeNow);
}

std::vector<SavedSubscription*> StoreSubscriptionSaveData::GetActiveSubscriptions(std::int64_t secsNow) {
    std::vector<SavedSubscription*> active;
    for (auto& [id, subscription] : m_SavedSubscriptions) {
        subscription.Follow(secsNow);
        if (subscription.GetStatus(secsNow) != eSubscriptionState::INACTIVE) active.push_back(&subscription);
    }
    return active;
}

std::vector<SavedSubscription*> StoreSubscriptionSaveData::GetStoreSubscriptions() {
    std::vector<SavedSubscription*> paid;
    for (auto& [id, subscription] : m_SavedSubscriptions)
        if (subscription.isStoreSubscription) paid.push_back(&subscription);
    return paid;
}

void StoreSubscriptionSaveData::Change(std::string_view productId, const std::string& newId, int days) {
    const SavedSubscription* old = GetSubscription(productId);
    if (!old) return;
    SavedSubscription next = *old;
    next.productId = newId, next.days = days;
    Remove(productId);
    m_SavedSubscriptions[next.productId] = next;
}

void StoreSubscriptionSaveData::RemoveExpieredSubscriptions(std::int64_t secsNow) {
    for (auto at = m_SavedSubscriptions.begin(); at != m_SavedSubscriptions.end();) {
        const SavedSubscription& it = at->second;
        // A subscription that the platform renews stays even after its end, because the clock may be ahead.
        bool over = !it.isStoreSubscription && it.GetEndTime() < secsNow;
        at = over ? m_SavedSubscriptions.erase(at) : std::next(at);
    }
}

std::string StoreSubscriptionSaveData::Pack() const {
    std::string text;
    for (const auto& [id, subscription] : m_SavedSubscriptions) text += TextRecord::Pack(subscription, "|") + "40;";
    return text;
}

void StoreSubscriptionSaveData::Load(std::string_view data) {
    std::vector<SavedSubscription> read;
    TextRecord::LoadList(data, read, "40;", "|");
    m_SavedSubscriptions.clear();
    for (SavedSubscription& subscription : read) {
        subscription.collectionDuration = HoursOfCollection();
        if (!subscription.productId.empty() && !m_SavedSubscriptions.contains(subscription.productId))
            m_SavedSubscriptions[subscription.productId] = subscription;
    }
}
