#include "shop/Subscriptions.h"

#include "core/GameClock.h"
#include "player/items/EconomyEvents.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/Warehouse.h"
#include "player/store/BundleCollection.h"
#include "player/store/StoreDataManager.h"
#include "player/store/StoreSubscriptionSaveData.h"
#include "progression/PlayerProgressionData.h"
#include "save/PlayerSaveData.h"

int SubscriptionDays(const StoreDataItem& item) {
    if (item.m_inhouseSubscription) return item.m_inhouseSubscriptionDays;
    return item.m_PurchaseType == QVPurchaseType::SUBSCRIPTION ? item.m_SubscriptionDays : 0;
}

// Expired subscriptions are kept for a year. The clock may be ahead, and they continue when it is set right.
static constexpr std::int64_t Year = 366 * 86400;

SubscriptionShare SubscriptionShare::Collect(const StoreDataManager& store, const std::string& productId) {
    SubscriptionShare share;
    std::int64_t now = GameClock::Seconds();
    StoreSubscriptionSaveData& saved = *PlayerProgressionData::Instance->m_SubscriptionData;
    for (SavedSubscription* subscription : saved.GetActiveSubscriptions(now)) {
        if (!productId.empty() && subscription->productId != productId) continue;
        Ptr<StoreDataItem> item = store.GetBoughtItem(subscription->productId);
        auto pack = item ? Warehouse::Instance().BundleCollection->GetBundlePack(item->m_subType1) : nullptr;
        if (!pack || subscription->GetStatus(now) != eSubscriptionState::COLLECT) continue;
        for (const Ptr<GachaItem>& part : pack->GetBundleItemList())
            if (part->isRecursive) {
                RewardAnalyser::ProcessItem(*part);
                share.items.emplace_back(*part);
                EconomyEvents::OnSubscriptionCollected(*subscription, *part);
            }
        subscription->SetCollected(now);
        // `secondsToNext` is that of the first subscription with further rewards.
        if (share.secondsToNext == 0 && subscription->GetStatus(now) == eSubscriptionState::UPDATE_TIMER)
            share.secondsToNext = subscription->GetNextCollectionTime(now) - now;
    }
    saved.RemoveExpieredSubscriptions(now - Year);
    if (PlayerSaveData* save = PlayerSaveData::Instance; save && !share.items.empty()) {
        save->SetDirty(PlayerSaveData::PROGRESSION);
        save->Save();
    }
    return share;
}
