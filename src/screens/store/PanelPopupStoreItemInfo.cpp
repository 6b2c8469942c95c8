#include "screens/store/PanelPopupStoreItemInfo.h"

#include <algorithm>

#include "config/Localization.h"
#include "screens/rewards/PanelPopupRewards.h"
#include "screens/store/StoreCounter.h"
#include "screens/store/StoreLook.h"

LAYOUT_CLASS(PanelPopupStoreItemInfo);

void PanelPopupStoreItemInfo::Open(const Ptr<StoreDataItem>& item, const std::string& title) {
    if (!item || !PopupManager::Instance) return;
    bool isBundle =
        item->m_ItemCategory == eItemCategory::ITEM_BUNDLE || item->m_ItemCategory == eItemCategory::CONTAINER;
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupStoreItemInfo>(
        isBundle ? "PanelPopupStoreBundleInfo" : "PanelPopupStoreItemInfo", "", {});
    if (popup) popup->ShowPopup(item, title);
}

void PanelPopupStoreItemInfo::ShowPopup(const Ptr<StoreDataItem>& item, const std::string& title) {
    _itemStore = item;
    SetAmount(1);
    Load();
    if (!title.empty()) labelTitle->SetText(title);
}

void PanelPopupStoreItemInfo::Load() {
    PanelPopupItemInfo::ShowPopup(ItemInfo(*_itemStore, _choice));
    SetActive(objSource, false);  // it comes from here
    SetActive(objBonus, _itemStore->IsValidBonusReward());
    labelTitle->SetText(StoreLook::GetTitle(*_itemStore, _choice));
}

void PanelPopupStoreItemInfo::RefreshPopup() {
    PanelPopupItemInfo::RefreshPopup();
    RestartRoutine("DelayedUpdateTimer", DelayedUpdateTimer());
}

void PanelPopupStoreItemInfo::SetAmount(int amount) {
    int most = StoreLook::Of(*_itemStore).most;
    _amount = std::clamp(amount, 1, std::max(1, most));
    StoreLook look = StoreLook::Of(*_itemStore, _amount);
    labelAmount->SetNumber(_amount);
    objAmount->SetActive(most > 1 && look.canBuy);
    widgetAmountSubtract->SetAlpha(_amount > 1 ? 1 : 0.25f);
    widgetAmountAdd->SetAlpha(_amount < most ? 1 : 0.25f);
    price->Show(look);
    buttonCost->SetActive(look.canBuy || look.runs);
    labelTag->SetText(look.tagAlt.empty() ? look.tag : look.tag + "  " + look.tagAlt);
    spriteTag->SetWidth(labelTag->PrintedSize().x + 50);
    objTag->SetActive(!look.tag.empty());
    labelOffer->SetText(look.ends);
    objTimer->SetActive(!look.ends.empty());
    labelLimit->SetText(look.left);
    labelUnavailable->SetText(!look.lock.empty() ? Localize("k_XP_UNLOCK_MSG", _itemStore->m_PurchaseEligibleMinXpLevel)
                              : !look.again.empty() ? Localize("k_LIMIT_RESET_IN") + " " + look.again
                                                    : "");
}

Routine PanelPopupStoreItemInfo::DelayedUpdateTimer() {
    while (_itemStore && _itemStore->GetItemValid()) {
        SetAmount(_amount);
        co_await RealSeconds(0.25f);
    }
    co_await EndOfFrame();
    ClosePopup(true);
}

void PanelPopupStoreItemInfo::OnButton_Subtract() { SetAmount(_amount - 1); }
void PanelPopupStoreItemInfo::OnButton_Add() { SetAmount(_amount + 1); }

void PanelPopupStoreItemInfo::OnButton_Purchase() {
    if (!StoreLook::Of(*_itemStore).canBuy) return;
    StorePurchase::Order order{_itemStore, _amount, _choice};
    ClosePopup(true);
    StoreCounter::Buy(order);
}

void PanelPopupStoreItemInfo::OnButton_Bonus() {
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupRewards>("PanelPopupRewards", "", {});
    if (popup) popup->ShowPopup(Localize("k_BONUS_REWARDS"), _itemStore->bonusRewardList, false);
}
