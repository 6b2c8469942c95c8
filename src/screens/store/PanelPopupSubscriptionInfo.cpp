#include "screens/store/PanelPopupSubscriptionInfo.h"

#include "config/Localization.h"
#include "platform/native/QVBillingClient.h"
#include "screens/start/PanelPopupEula.h"
#include "screens/store/StoreLook.h"
#include "shop/Subscriptions.h"
#include "ui/events/PanelMenuStoreEvents.h"

LAYOUT_CLASS(PanelPopupSubscriptionInfo);

void PanelPopupSubscriptionInfo::Open(const Ptr<StoreDataItem>& item, PopUpBase* explained) {
    auto& popup = PopupManager::Open<PanelPopupSubscriptionInfo>();
    popup._explained = explained;
    popup.ShowPopup(item);
}

// The game's own subscriptions end by themselves. Those of a platform's store continue until the player cancels them in
// that store.
void PanelPopupSubscriptionInfo::ShowPopup(const Ptr<StoreDataItem>& item) {
    _item = item;
    StoreLook look = StoreLook::Of(*item);
    labelInfo->SetText(Localize(item->m_inhouseSubscription ? "k_IOS_BEFORE_SUBSCRIPTION_NON_AUTO_RENEW"
                                : look.runs                 ? "k_ANDROID_AFTER_SUBSCRIPTION_AUTO_RENEW"
                                                            : "k_ANDROID_BEFORE_SUBSCRIPTION_AUTO_RENEW") +
                       "\n" + Localize("k_SUBSCRIPTION_MISSED_DAY"));
    buttonIAP->SetActive(!look.runs && look.canBuy);
    buttonManage->SetActive(look.runs && !item->m_inhouseSubscription && QVBillingClient::Instance);
    labelIAPPrice->SetText(look.price + "/" + Localize("k_subscription_days", SubscriptionDays(*item)));
    SetActive(spriteIAPPrice, !look.priceIcon.empty());
    if (!look.priceIcon.empty()) spriteIAPPrice->SetSprite(look.priceIcon);
}

void PanelPopupSubscriptionInfo::OnButton_Subscribe() {
    Ptr<StoreDataItem> item = _item;
    PopupManager::Close(_explained.Get());
    ClosePopup(true);
    PanelMenuStoreEvents::OnStoreAttemptPurchaseEvent(item, 1);
}

void PanelPopupSubscriptionInfo::OnButton_Manage() {
    std::string id = _item->m_ItemID;
    ClosePopup(true);
    QVBillingClient::Instance->ShowSubscription(id);
}

void PanelPopupSubscriptionInfo::OnButton_Privacy() {
    PanelPopupEula::Open("k_EULA_PRIVACY_BUT", "k_EULA_PRIVACY_DESC");
}
void PanelPopupSubscriptionInfo::OnButton_eula() { PanelPopupEula::Open("k_EULA_ENDUSER_BUT", "k_EULA_ENDUSER_DESC"); }
