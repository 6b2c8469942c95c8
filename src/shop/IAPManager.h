#pragma once
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/base/Tracked.h"
#include "platform/native/QVBillingClient.h"
#include "player/store/StoreDataItem.h"

class StoreDataManager;

// Purchases with real money. Nothing is delivered before the platform's store has confirmed the payment. A purchase is
// first delivered and saved, and only then reported to the store as done.
class IAPManager : public engine::Tracked {
public:
    static IAPManager& Instance();

    void Init(const StoreDataManager& store);
    // `choice` is the chosen bundle of a container. `answer` gets everything that was delivered, or null if the
    // purchase wasn't completed.
    using Goods = std::vector<RewardItem>;
    void PurchaseIAPItem(const StoreDataItem& item, int choice, const Callback<const Goods*>& answer);

    // The product's price as the platform's store writes it. Empty if it isn't known yet.
    std::string GetIAPPriceWithLocalCurrency(std::string_view id) const;
    // The price raised by `discount` percent. Empty if `discount` isn't above 0, or if the price isn't known.
    std::string GetIAPPriceBefore(std::string_view id, float discount) const;
    double GetIAPPriceInUSD(std::string_view id) const;

private:
    IAPManager();
    void OnPurchaseCompleted(const PurchaseDetails& purchase);
    void OnRestored(const std::vector<PurchaseDetails>& owned);
    std::optional<Goods> Deliver(const PurchaseDetails& purchase, bool isAwaited);
    Goods Give(const StoreDataItem& item, int choice);
    void AddCatalogue();
    QVPurchaseType TypeOf(const std::string& productId) const;
    // The running subscription that this product would replace, or an empty text.
    std::string RunningOfGroup(const std::string& productId) const;
    QVBillingClient::Products m_types;
    std::vector<std::vector<std::string>> subscritionGroups;
    const StoreDataManager* store_ = nullptr;
    OrderedMap<std::string, SKUDetails> m_IAPItemList;
    std::string asked_;                  // the product that the player waits for
    std::set<std::string> unconfirmed_;  // bought products whose payment hasn't arrived
    Callback<const Goods*> answer_;
};
