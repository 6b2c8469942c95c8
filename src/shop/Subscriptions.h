#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "player/items/ItemInfo.h"

class StoreDataItem;
class StoreDataManager;

int SubscriptionDays(const StoreDataItem& item);  // 0 if it is no subscription

// What the player's subscriptions give. The first reward comes with the purchase, the others when `Collect` is called.
struct SubscriptionShare {
    std::vector<ItemInfo> items;     // for showing them; the player has them already
    std::int64_t secondsToNext = 0;  // 0 if nothing was due, or if there is no next reward

    // Gives the rewards that are due, and saves. With `productId`, only that of this subscription.
    static SubscriptionShare Collect(const StoreDataManager& store, const std::string& productId = {});
};
