/*
 * Plays the part of the billing client with a popup and calls to the game's own service. A
 * purchase runs from Ask, where the tester picks the outcome, to Buy and then to
 * onPurchaseComplete. Payments that come late, and purchases whose answer was lost, arrive through
 * RestoreAlreadyPurchasedItems instead.
 */
#include "shop/SandboxStore.h"

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "config/PluginsManager.h"
#include "online/backend/Ask.h"
#include "online/records/SandboxCalls.h"
#include "shop/IAPManager.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelConnectingEvents.h"

static constexpr int PaymentDelay = 60;  // seconds; lets developers try what happens if a payment arrives late

void SandboxStore::Connect() {
    // The store lives until the program ends, so calls that are still open don't lose it when it
    // is disconnected.
    static SandboxStore store;
    bool isOn = GameSwitches::Now().m_SandboxStore;
    if (isOn) Instance = &store;
    else if (Instance == &store) Instance = nullptr;
}

// The service decides which products exist, so the requested list is ignored. If the call fails,
// no result is reported.
void SandboxStore::QuerySKUDetails(const Products&) {
    AskService(GetSandboxProducts{}, {this, [](auto& products) {
                                          if (products) onSKUQueryComplete(*products);
                                      }});
}

void SandboxStore::PurchaseItem(const std::string& productId, QVPurchaseType) {
    // A plain purchase replaces no subscription, which the empty text tells the service.
    Ask(productId, "", QVProrationType::DEFAULT);
}
void SandboxStore::UpgradeOrDowngradeSubscription(const std::string& newProductId, const std::string& oldProductId,
                                                  QVProrationType rule) {
    Ask(newProductId, oldProductId, rule);
}

void SandboxStore::Ask(const std::string& productId, const std::string& instead, QVProrationType rule) {
    // Takes the connecting panel away while the tester chooses. Buy shows a waiting panel again.
    PanelConnectingEvents::OnHideConnectEvent();
    PopupTexts texts{
        .title = Localize("k_SANDBOX_TITLE"),
        .body = Localize("k_SANDBOX_BODY", productId, IAPManager::Instance().GetIAPPriceWithLocalCurrency(productId)),
        .center = Localize("k_SANDBOX_PAY"),
        .closeButton = true,
        .inFront = true};
    PopupManager::Ask("PanelPopupSandboxStore", "", texts,
                      {this, [=, this](const std::string&, PopupButtonClick button, PopUpBase* popup) {
                           using enum PopupButtonClick;
                           if (button != CloseButtonClick) PopupManager::Close(popup);
                           // The center button pays at once, the left one after PaymentDelay. Both
                           // leave the report of the result to Buy.
                           if (button == CenterButtonClick) return Buy(productId, instead, rule, 0);
                           if (button == LeftButtonClick) return Buy(productId, instead, rule, PaymentDelay);
                           bool isRefused = button == RightButtonClick;
                           // Refusing and closing are reported too, because the caller still waits
                           // for an answer. The right button gives PURCHASED_FAILED, and closing
                           // gives ITEM_NOT_PURCHASED.
                           onPurchaseComplete({.productId = productId,
                                               .errorMsg = isRefused ? "refused" : "cancelled",
                                               .errCode = isRefused ? QVIAPErrorCodes::PURCHASED_FAILED
                                                                    : QVIAPErrorCodes::ITEM_NOT_PURCHASED});
                       }});
}

// Without an answer, the purchase counts as pending, because the player may have paid.
static PurchaseDetails Refused(const std::string& productId, const OBException& error) {
    // The service's error E_OWNED gets a code of its own, so that the game can tell an owned
    // product from a failed payment.
    const bool isOwned = error.err_str == "E_OWNED";
    return {.productId = productId,
            .isPending = error.IsLost(),
            .errorMsg = error.err_msg,
            .errCode = isOwned ? QVIAPErrorCodes::ITEM_ALREADY_OWNED : QVIAPErrorCodes::PURCHASED_FAILED};
}

// If the answer is lost, the purchase is found when purchases are restored.
void SandboxStore::Buy(const std::string& productId, const std::string& instead, QVProrationType rule,
                       int secondsLate) {
    PanelConnectingEvents::ShowWaiting();
    // The delay is handed to the service. The answer may therefore come before the payment does,
    // marked as pending.
    AskService(BuyInSandbox{productId, instead, std::string(NameOf(rule)), secondsLate},
               {this, [=, this](auto& purchase) {
                    onPurchaseComplete(purchase ? *purchase : Refused(productId, purchase.Error()));
                    // Looks again one second after the payment is due: after 61 seconds for a late
                    // payment, or after 1 second if the answer to an immediate one was lost. A
                    // clear refusal needs no second look.
                    if (purchase.IsLost() || (purchase && purchase->isPending))
                        PluginsManager::Initialize().CallLater("sandbox", float(secondsLate) + 1,
                                                               [this] { RestoreAlreadyPurchasedItems(); });
                }});
}

// The token alone identifies the purchase for the service. The answer isn't looked at.
void SandboxStore::ConsumeItem(const std::string&, const std::string& purchaseToken) {
    AskService(ConsumeInSandbox{purchaseToken});
}

void SandboxStore::RestoreAlreadyPurchasedItems() {
    AskService(GetSandboxPurchases{}, {this, [](auto& purchases) {
                                           // A failed call reports nothing, because an empty list
                                           // would look as if the player owned no purchases.
                                           if (purchases) onRestoreComplete(*purchases);
                                       }});
}

void SandboxStore::ShowSubscription(const std::string& productId) {
    PopupManager::Ask(
        "PanelPopupYesNo", "",
        {.title = Localize("k_SANDBOX_TITLE"), .body = Localize("k_SANDBOX_END", productId), .inFront = true},
        {this, [=, this](const std::string&, PopupButtonClick button, PopUpBase* popup) {
             PopupManager::Close(popup);
             // Only the right button ends the subscription; the others just close the popup.
             if (button != PopupButtonClick::RightButtonClick) return;
             // Restores whatever the service answers, so the game learns the real state even if
             // the subscription couldn't be ended.
             AskService(EndInSandbox{productId}, {this, [this](auto&) { RestoreAlreadyPurchasedItems(); }});
         }});
}
