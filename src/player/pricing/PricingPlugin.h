#pragma once
#include <memory>
#include <string_view>

#include "player/pricing/PricingItemCollection.h"

// The current prices: from the service if it answers, otherwise from its last answer, otherwise those shipped with the
// game.
class PricingPlugin {
public:
    static PricingPlugin& Instance();

    // IsRefreshing becomes false even if the service doesn't answer.
    void RefreshPricingItems(int timeoutInSec);
    bool IsRefreshing() const { return refreshing_ > 0; }
    bool IsInitialized() const { return sheet_ && sheet_->IsValid(); }
    Ptr<PricingItem> GetItem(std::string_view itemName) const { return sheet_ ? sheet_->GetItem(itemName) : nullptr; }

    void UseShipped();
    void Use(std::shared_ptr<const PricingItemCollection> sheet) { sheet_ = std::move(sheet); }
    const PricingItemCollection* Sheet() const { return sheet_.get(); }

private:
    std::shared_ptr<const PricingItemCollection> sheet_;
    int refreshing_ = 0;
};
