#pragma once
#include <string>
#include <vector>

#include "core/StoreTypes.h"
#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"

// A product as the platform's store describes it.
struct SKUDetails {
    std::string productId, title, description, type;
    std::string price;                         // a plain number in its currency
    std::string priceCurrencyCode;             // "USD"
    std::string priceWithLocalCurrencySymbol;  // to be shown
    FIELDS(productId, title, description, type, price, priceCurrencyCode, priceWithLocalCurrencySymbol)
};

ENUM(QVIAPErrorCodes, NONE, PURCHASED_FAILED = 3, INITIALIZATION_SUCCESS_WITH_ERROR, CRITICAL_INITIALIZATION_ERROR,
     PAYMENT_DISABLED_FROM_SETTINGS, CONSUME_LIMIT_ACCEED, ITEM_NOT_PURCHASED, ITEM_ALREADY_OWNED,
     NETWORK_NOT_CONNECTED, INTERNET_NOT_CONNECTED, PURCHASE_DETAILS_ARE_NOT_VALID)

// A purchase as the platform's store confirms it, or an attempt that came to nothing.
struct PurchaseDetails {
    std::string orderId, productId;
    std::string purchaseToken;  // one a purchase
    bool isPurchased = false;
    bool isPending = false;             // not paid yet: it comes again when it is, or not at all
    std::int64_t expiryTimeMillis = 0;  // of a subscription: until then it is paid
    std::string errorMsg;  // the store's own words: what he owns already needs another answer than a refusal
    QVIAPErrorCodes errCode = QVIAPErrorCodes::NONE;
    FIELDS(orderId, productId, purchaseToken, isPurchased, isPending, expiryTimeMillis, errorMsg, errCode)
};

// How one subscription gives way to another of its group: when the first has ended; at once, with the same day of
// payment; at once, and the difference is charged; at once, and what was paid lasts longer or shorter.
ENUM(QVProrationType, DEFAULT, DEFERRED, IMMEDIATE_WITHOUT_PRORATION, IMMEDIATE_AND_CHARGE_PRORATED_PRICE,
     IMMEDIATE_WITH_TIME_PRORATION)

// A platform's store for real money. The game asks the one that is connected; its answers come later, as the events.
class QVBillingClient {
public:
    static inline QVBillingClient* Instance = nullptr;  // a desktop has none, and nothing is sold for money
    static inline Event<const std::vector<SKUDetails>&> onSKUQueryComplete;
    static inline Event<const PurchaseDetails&> onPurchaseComplete;

    // All that is his: paid and not consumed, lasting, or subscribed and not ended.
    static inline Event<const std::vector<PurchaseDetails>&> onRestoreComplete;

    using Products = OrderedMap<std::string, QVPurchaseType>;
    virtual void QuerySKUDetails(const Products& products) = 0;
    virtual void PurchaseItem(const std::string& productId, QVPurchaseType type) = 0;
    virtual void UpgradeOrDowngradeSubscription(const std::string& newProductId, const std::string& oldProductId,
                                                QVProrationType rule) = 0;
    virtual void ConsumeItem(const std::string& productId, const std::string& purchaseToken) = 0;  // then sold again
    virtual void RestoreAlreadyPurchasedItems() = 0;
    virtual void ShowSubscription(const std::string& productId) = 0;  // where the player ends it

protected:
    ~QVBillingClient() = default;
};
