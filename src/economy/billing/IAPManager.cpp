#include "economy/billing/IAPManager.h"

#include "config/Localization.h"
#include "core/GameClock.h"
#include "economy/RewardAnalyser.h"
#include "economy/billing/QVCurrencyUtil.h"
#include "economy/offers/OfferManager.h"
#include "economy/pricing/PricingItem.h"
#include "economy/store/StoreDataManager.h"
#include "economy/store/StoreDataProgression.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "plugins/manager/PluginsManager.h"
#include "save/PlayerData.h"
#include "save/PlayerProgressionData.h"
#include "save/PlayerSaveData.h"
#include "screens/events/PanelMenuStoreEvents.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelConnectingEvents.h"

// The tokens of purchases that were given are counted among the purchases, so that one save holds both.
static std::string PurchaseOfToken(const PurchaseDetails& purchase) { return "paid." + purchase.purchaseToken; }

IAPManager& IAPManager::Instance() {
    static IAPManager manager;
    return manager;
}

IAPManager::IAPManager() {
    QVBillingClient::onPurchaseComplete.Add(this, &IAPManager::OnPurchaseCompleted);
    QVBillingClient::onSKUQueryComplete.Add(this, [this](const std::vector<SKUDetails>& products) {
        for (const SKUDetails& product : products) m_IAPItemList[product.productId] = product;
        PanelMenuStoreEvents::OnStoreRefreshEvent();
    });
}

void IAPManager::Init(const StoreDataManager& store) {
    store_ = &store;
    if (!QVBillingClient::Instance) return;
    QVCurrencyUtil::Initialize();
    QVBillingClient::Products products;
    store.ForEachItem([&](const Ptr<StoreDataItem>& item) {
        if (item->GetItemCost(false).Type == eCurrency::InApp) products[item->m_ItemID] = item->m_PurchaseType;
    });
    if (!products.empty()) QVBillingClient::Instance->QuerySKUDetails(products);
    for (const PurchaseDetails& purchase : QVBillingClient::Instance->GetAllPurchasedItems())
        OnPurchaseCompleted(purchase);
}

void IAPManager::PurchaseIAPItem(const StoreDataItem& item, const Callback<bool>& answer) {
    if (!QVBillingClient::Instance) {
        PopupManager::Ask("PanelPopupOk", "purchase_fail",
                          {.title = Localize("k_PURCHASE_FAILURE_LABEL"),
                           .body = Localize("k_IAP_BLOCK_SETTINGS"),
                           .center = Localize("k_BUTTON_OK")});
        return answer(false);
    }
    asked_ = item.m_ItemID;
    answer_ = answer;
    PanelConnectingEvents::OnDisplayConnectEvent(Localize("k_CONNECT_MISC"));
    QVBillingClient::Instance->PurchaseItem(item.m_ItemID, item.m_PurchaseType);
}

void IAPManager::OnPurchaseCompleted(const PurchaseDetails& purchase) {
    const PlayerProgressionData* progression = PlayerProgressionData::Instance;
    bool known = progression && progression->m_StoreData->GetPurchaseCount(PurchaseOfToken(purchase), 0) > 0;
    bool given = purchase.isPurchased && !known && Deliver(purchase);
    if (given || known) QVBillingClient::Instance->ConsumeItem(purchase.productId, purchase.purchaseToken);
    bool isAnswer = !asked_.empty() && (purchase.productId == asked_ || purchase.productId.empty());
    if (!isAnswer) return;
    asked_.clear();
    PanelConnectingEvents::OnHideConnectEvent();
    if (!given) {
        bool off = purchase.errCode == QVIAPErrorCodes::PAYMENT_DISABLED_FROM_SETTINGS;
        PopupManager::Ask("PanelPopupOk", "purchase_fail",
                          {.title = Localize("k_PURCHASE_FAILURE_LABEL"),
                           .body = Localize(off ? "k_IAP_BLOCK_SETTINGS" : "k_PURCHASE_FAILURE_DESC"),
                           .center = Localize("k_BUTTON_OK")});
    }
    std::exchange(answer_, {})(given);
}

// False, and the purchase stays open with the store, when this version doesn't know the product.
bool IAPManager::Deliver(const PurchaseDetails& purchase) {
    Ptr<StoreDataItem> item = store_ ? store_->SearchStoreDataItem(purchase.productId) : nullptr;
    PlayerData* player = PlayerData::Instance;
    if (!item || !player || purchase.purchaseToken.empty()) {
        Log::Error("Billing", "a purchase of {} can't be given", purchase.productId);
        return false;
    }
    PlayerProgressionData::Instance->m_StoreData->SetPurchaseCount(PurchaseOfToken(purchase), 1, 0);
    RewardAnalyser::ProcessStoreItem(*item, 1, 0, StoreCustomer::Now());
    OfferManager::Instance().OnStoreItemPurchaseSuccess(*item, 1);
    player->m_lastSpentIAPDate = std::to_string(GameClock::Seconds());
    player->m_lastAmountSpent = GetIAPPriceInUSD(purchase.productId);
    player->m_totalAmountSpent += player->m_lastAmountSpent;
    player->m_lastIapItem = purchase.productId;
    if (PlayerSaveData* save = PlayerSaveData::Instance) {
        save->SetDirty(PlayerSaveData::MY_PLAYER | PlayerSaveData::PROGRESSION);
        save->Save(true, PluginsManager::GetVariableValue("IAP_FORCE_SERVER_ENABLED") != "0");
        PlayerSaveData::Flush();
    }
    PanelMenuStoreEvents::OnStoreItemPurchaseSuccessEvent(item, 1);
    PanelMenuStoreEvents::OnStoreRefreshEvent();
    return true;
}

// ---- Prices ----

std::string IAPManager::GetIAPPriceWithLocalCurrency(std::string_view id) const {
    const SKUDetails* product = m_IAPItemList.Find(id);
    return product ? product->priceWithLocalCurrencySymbol : "";
}
double IAPManager::GetIAPPriceInUSD(std::string_view id) const {
    const SKUDetails* product = m_IAPItemList.Find(id);
    return product ? QVCurrencyUtil::GetPriceInUSD(ParseDouble(product->price), product->priceCurrencyCode) : 0;
}
