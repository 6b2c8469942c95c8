#pragma once
#include "engine/base/Tracked.h"
#include "platform/native/QVBillingClient.h"

// Stands in for a platform's store, so that purchases can be tried. It says that no money is taken, and lets the player
// choose how the store answers.
class SandboxStore : public QVBillingClient, public engine::Tracked {
public:
    static void Connect();  // while the variable SANDBOX_STORE is "1"

    void QuerySKUDetails(const Products& products) override;
    void PurchaseItem(const std::string& productId, QVPurchaseType type) override;
    void UpgradeOrDowngradeSubscription(const std::string& newProductId, const std::string& oldProductId,
                                        QVProrationType rule) override;
    void ConsumeItem(const std::string& productId, const std::string& purchaseToken) override;
    void RestoreAlreadyPurchasedItems() override;
    void ShowSubscription(const std::string& productId) override;

private:
    void Ask(const std::string& productId, const std::string& instead, QVProrationType rule);
    void Buy(const std::string& productId, const std::string& instead, QVProrationType rule, int secondsLate);
};
