#pragma once
#include <memory>
#include <string_view>

#include "player/pricing/PricingItemCollection.h"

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
