#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/StoreTypes.h"
#include "engine/base/Fields.h"

// A subscription. It gives something in each period of its duration. All times are seconds since 1970.
class SavedSubscription {
public:
    std::string productId;
    std::int64_t purchasedTimeInSec = 0;
    std::int64_t rewardCollectedTime = 0;
    int days = 0;                      // number of periods
    bool isStoreSubscription = false;  // the platform renews the subscription
    std::int64_t storeSubscriptionExpTime = 0;
    float collectionDuration = 24;  // hours in a period
    FIELDS_SOME(productId, purchasedTimeInSec, rewardCollectedTime, days, isStoreSubscription, storeSubscriptionExpTime)

    eSubscriptionState GetStatus(std::int64_t timeNow) const;
    bool CanCollectTodaysReward(std::int64_t timeNow) const;
    std::int64_t GetNextCollectionTime(std::int64_t timeNow) const;
    std::int64_t GetEndTime() const;
    void SetCollected(std::int64_t timeNow) { rewardCollectedTime = timeNow; }
    void Follow(std::int64_t timeNow);  // corrects times in the future, after the clock was set back

private:
    std::int64_t Period() const { return std::int64_t(collectionDuration * 3600); }
    std::int64_t PeriodAt(std::int64_t time) const;
};

class StoreSubscriptionSaveData {
public:
    // Replaces an earlier subscription of the same product.
    SavedSubscription& AddSubscription(const std::string& productId, int days, std::int64_t secsNow,
                                       bool isStoreSubscription);
    SavedSubscription* GetSubscription(std::string_view productId) { return m_SavedSubscriptions.Find(productId); }
    const SavedSubscription* GetSubscription(std::string_view productId) const {
        return m_SavedSubscriptions.Find(productId);
    }
    std::vector<SavedSubscription*> GetActiveSubscriptions(std::int64_t secsNow);
    std::vector<SavedSubscription*> GetStoreSubscriptions();
    void Remove(std::string_view productId) { m_SavedSubscriptions.erase(productId); }
    // Continues the subscription as another product.
    void Change(std::string_view productId, const std::string& newId, int days);
    void RemoveExpieredSubscriptions(std::int64_t secsNow);

    std::string Pack() const;
    void Load(std::string_view data);

private:
    OrderedMap<std::string, SavedSubscription> m_SavedSubscriptions;
};
