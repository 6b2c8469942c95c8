#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "player/pricing/PricingItem.h"

// A price sheet: of each product one record for everybody, "0", and others for groups of players.
class PricingItemCollection {
public:
    std::vector<int> userCohortIds;  // the groups that this player belongs to, the first counts most
    double serverItemVersion = 0;
    bool error = false;
    bool shouldMergeWithLocalData = false;  // it lists only what has changed
    bool withBoosts = false;                // a boost that it lacks has the price that its own row names
    OrderedMap<std::string, OrderedMap<std::string, Ptr<PricingItem>>> items;
    FIELDS(userCohortIds, serverItemVersion, error, shouldMergeWithLocalData, withBoosts, items)

    bool IsValid() const { return !error && !items.empty(); }
    Ptr<PricingItem> GetItem(std::string_view itemName) const;  // none when it is not priced
    void Merge(const PricingItemCollection& newer);
};
