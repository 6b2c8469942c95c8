#pragma once
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/base/Tracked.h"
#include "platform/native/QVBillingClient.h"
#include "player/store/StoreDataItem.h"

class StoreDataManager;

// Purchases with real money. Nothing is given without the store's confirmation, and each confirmed purchase once: it is
// given and saved first, and only then told the store as done. What was paid when the program ended is given at its
// next start, and he is told of it. Lasting goods and subscriptions stay with the store, which tells at each start what
// is still his.
class IAPManager : public engine::Tracked {
public:
    static IAPManager& Instance();

    // Asks the platform for its prices, and for what is paid and not given yet. The goods are those of `store`.
    void Init(const StoreDataManager& store);
    // `choice`: of a container's bundles. The answer is what has come of it, one by one; null: nothing was bought.
    using Goods = std::vector<RewardItem>;
    void PurchaseIAPItem(const StoreDataItem& item, int choice, const Callback<const Goods*>& answer);

    // Of a product, as the store tells them; empty until it has.
    std::string GetIAPPriceWithLocalCurrency(std::string_view id) const;
    std::string GetIAPPriceBefore(std::string_view id, float discount) const;  // which is taken from it, in percent
    double GetIAPPriceInUSD(std::string_view id) const;

private:
    IAPManager();
    void OnPurchaseCompleted(const PurchaseDetails& purchase);
    void OnRestored(const std::vector<PurchaseDetails>& owned);
    std::optional<Goods> Deliver(const PurchaseDetails& purchase, bool isAwaited);
    Goods Give(const StoreDataItem& item, int choice);
    void AddCatalogue();
    QVPurchaseType TypeOf(const std::string& productId) const;
    std::string RunningOfGroup(const std::string& productId) const;  // the subscription that this one replaces
    QVBillingClient::Products m_types;
    std::vector<std::vector<std::string>> subscritionGroups;
    const StoreDataManager* store_ = nullptr;  // the hub's
    OrderedMap<std::string, SKUDetails> m_IAPItemList;
    std::string asked_;                  // the product that the player waits for
    std::set<std::string> unconfirmed_;  // products that he has bought, and whose payment hasn't arrived
    Callback<const Goods*> answer_;
};
