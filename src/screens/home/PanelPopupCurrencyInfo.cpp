#include "screens/home/PanelPopupCurrencyInfo.h"

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/PlayerWallet.h"
#include "screens/frame/UIManager.h"
#include "screens/items/ItemLook.h"
#include "screens/items/PanelPopupItemInfo.h"
#include "screens/squad/PanelPopupRepair.h"

LAYOUT_CLASS(PanelPopupCurrencyInfoObject);
LAYOUT_CLASS(PanelPopupCurrencyInfo);

void PanelPopupCurrencyInfoObject::EnableCurrency(eCurrency currency) {
    _currency = currency;
    ItemInfo info(currency);
    spriteCurrency->SetSprite(ItemLook::GetCurrencyIcon(currency, true));
    labelName->SetText(ItemLook::GetTitle(info));
    labelInfo->SetText(ItemLook::GetDesc(info));
    labelCurrency->SetText(FormatText("{0:n0}", PlayerData::Instance->m_wallet->Balance(currency)));
}

void PanelPopupCurrencyInfoObject::Bound() {
    PlayerWallet::OnCurrencyChangeEvent.Add(this, [this](eCurrency currency, std::int64_t, int) {
        if (currency == _currency) EnableCurrency(currency);
    });
}

void PanelPopupCurrencyInfoObject::OnButton_Select() {
    PanelPopupItemInfo::Open({_currency, int(PlayerData::Instance->m_wallet->Balance(_currency))});
}

void PanelPopupCurrencyInfo::OnButton_Boosts() {
    ClosePopup(true);
    UIManager::Instance->ShowItems({}, eItemsState::CURRENCY);
}

void PanelPopupCurrencyInfo::Open(const std::vector<eCurrency>& currencies) {
    auto& popup = PopupManager::Open<PanelPopupCurrencyInfo>();
    for (eCurrency currency : currencies) {
        Layout::Make<PanelPopupCurrencyInfoObject>(*popup.gridCurrency).EnableCurrency(currency);
    }
    popup.gridCurrency->Reposition();
    int boosts = PlayerData::Instance->m_PlayerInventory->GetOwnedCurrencyBoostCount();
    popup.objBoostBadge->SetActive(boosts > 0);
    popup.labelBoosts->SetNumber(boosts);
    // Five rows fit; more are drawn smaller.
    TweenScale::Begin(&popup.gridCurrency->Object(), 0, std::min(5 / float(currencies.size()), 1.f));
}
