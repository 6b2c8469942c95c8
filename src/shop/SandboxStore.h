#pragma once
#include "engine/base/Tracked.h"
#include "platform/native/QVBillingClient.h"

// Replaces the platform's store for testing purchases. The player chooses how the store answers.
class SandboxStore : public QVBillingClient, public engine::Tracked {
public:
    static void Connect();  // connects this store or disconnects it, as the variable SANDBOX_STORE says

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
