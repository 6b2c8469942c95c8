#pragma once
#include <string>
#include <vector>

#include "online/backend/ServiceCall.h"
#include "platform/native/QVBillingClient.h"

// A store for testing. It answers like a real one but takes no money.
struct GetSandboxProducts {
    static constexpr ServiceCall Way{GET, "sandbox/products", "products"};
    using Reply = std::vector<SKUDetails>;
    FIELDS_SOME()
};
struct GetSandboxPurchases {  // purchases that aren't consumed yet or are permanent, and running subscriptions
    static constexpr ServiceCall Way{GET, "sandbox/purchases", "purchases"};
    using Reply = std::vector<PurchaseDetails>;
    FIELDS_SOME()
};
struct BuyInSandbox {
    static constexpr ServiceCall Way{POST, "sandbox/buy", "purchase"};
    using Reply = PurchaseDetails;
    std::string product_id;
    std::string instead_of;
    std::string rule;               // how to replace `instead_of`: a QVProrationType
    std::int64_t seconds_late = 0;  // seconds until the purchase counts as paid
    FIELDS(product_id, instead_of, rule, seconds_late)
};
struct ConsumeInSandbox {
    static constexpr ServiceCall Way{POST, "sandbox/consume"};
    using Reply = Done;
    std::string token;
    FIELDS(token)
};
struct EndInSandbox {  // the subscription isn't renewed any more
    static constexpr ServiceCall Way{POST, "sandbox/end"};
    using Reply = Done;
    std::string product_id;
    FIELDS(product_id)
};
