#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "economy/pricing/PricingItem.h"
#include "engine/base/Ptr.h"

// A price sheet: of each product one record for everybody, "0", and others for groups of players.
class PricingItemCollection {
public:
    std::vector<int> userCohortIds;  // the groups that this player belongs to, the first counts most
    double serverItemVersion = 0;
    bool error = false;
    bool shouldMergeWithLocalData = false;  // it lists only what has changed
    OrderedMap<std::string, OrderedMap<std::string, Ptr<PricingItem>>> items;
    FIELDS(userCohortIds, serverItemVersion, error, shouldMergeWithLocalData, items)

    bool IsValid() const { return !error && !items.empty(); }
    Ptr<PricingItem> GetItem(std::string_view itemName) const;  // none when it is not priced
    void Merge(const PricingItemCollection& newer);
};

// The prices of this run: the service's, else those that came last, else those that the game ships.
class PricingPlugin {
public:
    static PricingPlugin& Instance();

    // Asks the service; it ends in every case.
    void RefreshPricingItems(int timeoutInSec);
    bool IsRefreshing() const { return refreshing_ > 0; }
    bool IsInitialized() const { return sheet_ && sheet_->IsValid(); }
    Ptr<PricingItem> GetItem(std::string_view itemName) const { return sheet_ ? sheet_->GetItem(itemName) : nullptr; }

    // For tools and tests: the shipped sheet, or another one, at once.
    void UseShipped();
    void Use(std::shared_ptr<const PricingItemCollection> sheet) { sheet_ = std::move(sheet); }
    const PricingItemCollection* Sheet() const { return sheet_.get(); }

private:
    std::shared_ptr<const PricingItemCollection> sheet_;
    int refreshing_ = 0;
};
