#include "screens/store/PanelPopupStoreItemInfo.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UISteady.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "screens/items/ItemLook.h"
#include "screens/rewards/PanelPopupRewards.h"
#include "screens/store/PanelMenuStoreItem.h"
#include "screens/store/PanelPopupSubscriptionInfo.h"
#include "screens/store/StoreCounter.h"
#include "screens/store/StoreLook.h"
#include "ui/AmountSteps.h"
#include "ui/UISounds.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/PanelTooltipEvents.h"

LAYOUT_CLASS(PanelPopupStoreItemInfo);

static bool IsPack(const Ptr<StoreDataItem>& item) {
    return item->m_ItemCategory == eItemCategory::ITEM_BUNDLE || item->m_ItemCategory == eItemCategory::CONTAINER;
}

void PanelPopupStoreItemInfo::Open(const Ptr<StoreDataItem>& item, const std::string& title, bool isWanted) {
    if (!item || !PopupManager::Instance) return;
    Ptr<StoreDataItem> first = StoreDataItem::Chosen(item, 0);
    if (!first) return;
    // The layout for bundles only fits if all choices are bundles.
    const bool isBundle = IsPack(first) && std::ranges::all_of(item->m_Choices, IsPack);
    const char* layout = !isBundle                  ? "PanelPopupStoreItemInfo"
                         : first->m_IsSimpleDisplay ? "PanelPopupStoreBundleSimple"
                                                    : "PanelPopupStoreBundleInfo";
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupStoreItemInfo>(layout, "", {});
    if (!popup) return;
    constexpr double Look = 0.5;
    popup->_seenFrom = isWanted || first->m_OfferTag.empty() ? 0 : Time::Unscaled() + Look;
    popup->ShowPopup(item, title);
}

void PanelPopupStoreItemInfo::Suggest(const StoreDataItem& item, int packs) {
    for (const Ref<PopUpBase>& open : PopupManager::Instance->Queue())
        if (auto* popup = dynamic_cast<PanelPopupStoreItemInfo*>(open.Get()); popup && popup->_offered.Get() == &item)
            popup->SetAmount(packs);
}

void PanelPopupStoreItemInfo::ShowPopup(const Ptr<StoreDataItem>& item, const std::string& title) {
    _offered = item;
    _choice = item->selectedContainerBundle;
    _title = title;
    Choose(0);
}

void PanelPopupStoreItemInfo::Choose(int step) {
    if (step != 0) _title.clear();  // the title was that of the first choice
    int count = _offered->ChoiceCount();
    _choice = count > 0 ? (_choice + step + count) % count : 0;
    _offered->selectedContainerBundle = _choice;
    _itemStore = StoreDataItem::Chosen(_offered, _choice);
    objChoice->SetActive(count > 0);
    labelChoose->SetText(Localize("k_CONTAINER_CHOOSE_OFFER", count));
    SetAmount(1);
    Load();
}

void PanelPopupStoreItemInfo::ShowPopupOverride(const ItemInfo& info, const Currency& cost) {
    PanelPopupItemInfo::ShowPopup(info);
    SetActive(objSource, false);
    ShowAmount(false);
    StoreLook look;
    look.price = cost.Valid() ? FormatText("{0:n0}", cost.Amount) : Localize("k_BUTTON_FREE");
    if (cost.Valid()) look.priceIcon = ItemLook::GetCurrencyIcon(cost.Type, true);
    look.isFree = !cost.Valid();
    ShowPrice(look);
}

void PanelPopupStoreItemInfo::ShowPrice(const StoreLook& look) {
    price->Show(look);
    buttonCost->Get<UISprite>()->SetSprite(look.isFree ? "ButtonGreen" : "ButtonBlue");
}

void PanelPopupStoreItemInfo::Load() {
    _runs = StoreLook::Of(*_itemStore).runs;
    PanelPopupItemInfo::ShowPopup(_itemStore->Info(_choice));
    ShowRoom();
    ShowPicture();
    SetActive(objSource, false);
    SetActive(objBonus, _itemStore->IsValidBonusReward());
    SetActive(objVARDO, _itemStore->IsAdvertised());
    labelTitle->SetText(_title.empty() ? StoreLook::GetTitle(*_itemStore, _choice) : _title);
}

void PanelPopupStoreItemInfo::ShowRoom() {
    const ItemInfo info = _itemStore->Info(_choice);
    ShowHeld(PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->Count(info),
             ItemFamily::Unit(info).QuantityMax);
}

// Only gold and loot cases are shown with the store's own picture.
void PanelPopupStoreItemInfo::ShowPicture() {
    const bool isCase = _itemStore->m_ItemCategory == eItemCategory::GACHA;
    const bool hasOne = isCase || _itemStore->GetItemMatch(eItemCategory::CURRENCY, Number(eCurrency::Gold));
    const std::string picture = hasOne ? PanelMenuStoreItem::PictureOf(*_itemStore, "") : "";
    SetActive(spriteItem, !picture.empty());
    SetActive(objItem, picture.empty());
    if (spriteItem && !picture.empty()) spriteItem->SetSprite(picture);
}

void PanelPopupStoreItemInfo::RefreshPopup() {
    PanelPopupItemInfo::RefreshPopup();
    if (_itemStore) RestartRoutine("DelayedUpdateTimer", DelayedUpdateTimer());
}

void PanelPopupStoreItemInfo::ShowAmount(bool several) {
    objAmount->SetActive(several);
    buttonCost->transform.SetLocalPosition({several ? costAside : 0, buttonCost->transform.LocalPosition().y, 0});
}

void PanelPopupStoreItemInfo::PlaceTimer(bool isAside) {
    const float end = labelOffer->Place().x + labelOffer->Size().x / 2;
    const float x = isAside ? timerAside : labelOffer->PrintedSize().x / 2 - end;
    objTimer->transform.SetLocalPosition({x, objTimer->transform.LocalPosition().y, 0});
}

void PanelPopupStoreItemInfo::SetAmount(int amount) {
    int most = StoreLook::Of(*_itemStore).most;
    if (const int left = _offered->GetState().unitsLeft; left >= 0) most = std::min(most, left);
    _amount = std::clamp(amount, 1, std::max(1, most));
    StoreLook look = StoreLook::Of(*_itemStore, _amount);
    // A container of several products has a required level and a purchase limit of its own.
    const StoreLook whole = StoreLook::Of(*_offered);
    if (look.canBuy && !whole.canBuy) look = whole;
    if (look.left.empty()) look.left = whole.left;
    enterSaysYes = look.isFree;
    labelAmount->SetNumber(_amount);
    bool several = most > 1 && look.canBuy;
    ShowAmount(several);
    ShowSteps(*widgetAmountSubtract, *widgetAmountAdd, _amount, 1, most);
    ShowPrice(look);
    objQuantityDiscount->Show(look);
    buttonCost->SetActive(look.canBuy);
    labelTag->SetText(look.tagAlt.empty() ? look.tag : look.tag + "  " + look.tagAlt);
    spriteTag->SetWidth(labelTag->PrintedSize().x + 50);
    objTag->SetActive(!look.tag.empty());
    labelOffer->SetText(look.terms);
    objTimer->SetActive(!look.terms.empty());
    PlaceTimer(!look.tag.empty() || objChoice->IsActive());
    labelLimit->SetText(look.left);
    labelRisen->SetText(look.risen);
    labelUnavailable->SetText(!look.lock.empty()
                                  ? Localize("k_XP_UNLOCK_MSG", std::max(_itemStore->m_PurchaseEligibleMinXpLevel,
                                                                         _offered->m_PurchaseEligibleMinXpLevel))
                                  : look.again);
}

// Keeps the popup about a product up to date. Closes it only if the product is no longer sold, not if its content or
// limit changes.
Routine PanelPopupStoreItemInfo::DelayedUpdateTimer() {
    while (_offered && _offered->GetItemValid()) {
        const ItemInfo now = _itemStore->Info(_choice);
        const bool changesRun = StoreLook::Of(*_itemStore).runs != _runs;
        if (now.Quantity != _info.Quantity || now.Value != _info.Value || changesRun) {
            Load();
            co_return;
        }
        SetAmount(_amount);
        ShowRoom();  // the end of a season pass changes the room in the inventory
        co_await RealSeconds(0.25f);
    }
    co_await EndOfFrame();
    if (_offered) TellEnded(*_offered);
    ClosePopup(true);
}

void PanelPopupStoreItemInfo::TellEnded(const StoreDataItem& item) {
    if (item.GetState().m_bIsProductVisble) return;
    PanelNotificationTextEvents::AttemptShowText(Localize("k_STORE_OFFER_ENDED"), 3);
    UISteady::Comes(UIRoot::Get().Object());  // whatever lies below the popup must not get the player's next press
}

void PanelPopupStoreItemInfo::OnButton_Purchase() {
    if (!_itemStore) {
        PopupManager::Instance->CallLater("Purchased", 0.1f, [] { UISounds::Play("Purchased"); });
        return ClosePopup(true);
    }
    if (Time::Unscaled() < _seenFrom) return;
    if (!StoreLook::Of(*_itemStore).canBuy || !StoreLook::Of(*_offered).canBuy) return;
    if (_itemStore->m_PurchaseType == QVPurchaseType::SUBSCRIPTION && !StoreLook::Of(*_itemStore).runs)
        return PanelPopupSubscriptionInfo::Open(_itemStore, this);
    const StorePurchase::Order order{_offered, _amount, _choice};
    ClosePopup(true);  // closes first, because the result opens a popup of its own
    StoreCounter::Buy(order);
}

void PanelPopupStoreItemInfo::OnButton_LimitInfo() {
    if (!_itemStore || labelLimit->Text().empty()) return;
    const StoreDataItem& limited = _itemStore->m_PurchaseLimitCount > 0 ? *_itemStore : *_offered;
    const bool isForMoney = limited.GetItemCost().Type == eCurrency::InApp;
    std::string text = Localize(isForMoney ? "k_IAP_PURCHASE_LIMIT_DISC" : "k_PURCHASE_LIMIT_DISC");
    std::int64_t left = limited.GetState().limitSecondsLeft;
    if (left > 0) text += " " + Localize("k_LIMIT_RESET_IN", QVAsyncTimer::ToldTime(left));
    constexpr float ToRead = 2.5f;  // seconds, enough to read the text
    PanelTooltipEvents::AttemptShowTooltip(&labelLimit->Object(), 0, text, 32, 512, 0, ToRead);
}

void PanelPopupStoreItemInfo::OnButton_Bonus() {
    PopupManager::Open<PanelPopupRewards>().ShowPopup(Localize("k_BONUS_REWARDS"), _itemStore->bonusRewardList, false);
}
