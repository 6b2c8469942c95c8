#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "player/items/ItemInfo.h"

class StoreDataItem;
class StoreDataManager;

int SubscriptionDays(const StoreDataItem& item);  // 0: it is none

// What the player's subscriptions bring him: the first share comes with the purchase, the others when he asks for them.
struct SubscriptionShare {
    std::vector<ItemInfo> items;     // given just now; to be shown
    std::int64_t secondsToNext = 0;  // 0: there is no next one

    // Gives all that is due, and saves. `productId`: of that subscription only.
    static SubscriptionShare Collect(const StoreDataManager& store, const std::string& productId = {});
};
