#pragma once
#include <string>
#include <vector>

#include "core/StoreTypes.h"
#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"

struct SKUDetails {
    std::string productId, title, description, type;
    std::string price;                         // a plain number, without the currency
    std::string priceCurrencyCode;             // such as "USD"
    std::string priceWithLocalCurrencySymbol;  // the text to show
    FIELDS(productId, title, description, type, price, priceCurrencyCode, priceWithLocalCurrencySymbol)
};

ENUM(QVIAPErrorCodes, NONE, PURCHASED_FAILED = 3, INITIALIZATION_SUCCESS_WITH_ERROR, CRITICAL_INITIALIZATION_ERROR,
     PAYMENT_DISABLED_FROM_SETTINGS, CONSUME_LIMIT_ACCEED, ITEM_NOT_PURCHASED, ITEM_ALREADY_OWNED,
     NETWORK_NOT_CONNECTED, INTERNET_NOT_CONNECTED, PURCHASE_DETAILS_ARE_NOT_VALID)

// The state of a purchase with the platform's store.
struct PurchaseDetails {
    std::string orderId, productId;
    std::string purchaseToken;  // different for each purchase
    bool isPurchased = false;
    // Not known to be paid. The store reports the purchase again once it is.
    bool isPending = false;
    std::int64_t expiryTimeMillis = 0;  // end of a subscription that was paid for
    std::string errorMsg;
    QVIAPErrorCodes errCode = QVIAPErrorCodes::NONE;
    FIELDS(orderId, productId, purchaseToken, isPurchased, isPending, expiryTimeMillis, errorMsg, errCode)
};

ENUM(QVProrationType, DEFAULT, DEFERRED, IMMEDIATE_WITHOUT_PRORATION, IMMEDIATE_AND_CHARGE_PRORATED_PRICE,
     IMMEDIATE_WITH_TIME_PRORATION)

// The platform's store for purchases with real money. Its answers arrive later, as the events below.
class QVBillingClient {
public:
    static inline QVBillingClient* Instance = nullptr;  // null if no store is connected
    static inline Event<const std::vector<SKUDetails>&> onSKUQueryComplete;
    static inline Event<const PurchaseDetails&> onPurchaseComplete;

    // All purchases that aren't used up, even unpaid ones, and the current subscriptions.
    static inline Event<const std::vector<PurchaseDetails>&> onRestoreComplete;

    using Products = OrderedMap<std::string, QVPurchaseType>;
    virtual void QuerySKUDetails(const Products& products) = 0;
    virtual void PurchaseItem(const std::string& productId, QVPurchaseType type) = 0;
    virtual void UpgradeOrDowngradeSubscription(const std::string& newProductId, const std::string& oldProductId,
                                                QVProrationType rule) = 0;
    // Marks a purchase as used up, so that the product can be bought again.
    virtual void ConsumeItem(const std::string& productId, const std::string& purchaseToken) = 0;
    virtual void RestoreAlreadyPurchasedItems() = 0;
    // Shows the page on which the player can end the subscription.
    virtual void ShowSubscription(const std::string& productId) = 0;

protected:
    ~QVBillingClient() = default;
};
