#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "player/pricing/PricingItem.h"

// A price sheet. Each product has a price for everybody, under "0", and may have others for groups of players.
class PricingItemCollection {
public:
    std::vector<int> userCohortIds;  // the player's groups; the first one that has a price counts
    double serverItemVersion = 0;
    bool error = false;
    bool shouldMergeWithLocalData = false;  // the sheet only changes some prices of the one that the game has already
    bool withBoosts = false;                // a boost without a price here costs what its catalogue row says
    OrderedMap<std::string, OrderedMap<std::string, Ptr<PricingItem>>> items;
    FIELDS(userCohortIds, serverItemVersion, error, shouldMergeWithLocalData, withBoosts, items)

    bool IsValid() const { return !error && !items.empty(); }
    Ptr<PricingItem> GetItem(std::string_view itemName) const;  // null if the product has no price
    void Merge(const PricingItemCollection& newer);
};
