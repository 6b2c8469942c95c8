#include <algorithm>
#include <vector>

#include "config/Localization.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/store/StoreDataItem.h"
#include "player/store/StoreDataManager.h"
#include "ui/PopUpBase.h"

// A popup for developers: which times, discounts and bonuses apply to a product now.
class ItemStore : public PopUpBase {
    HANDLER(OnButton_Next);
    VALUE(std::string, product);
    VALUE(std::string, ReleaseTime);
    VALUE(std::string, PriceDiscountTime);
    VALUE(std::string, PriceDicountStatus);
    VALUE(std::string, BonusTime);
    VALUE(std::string, BonusStatus);
    VALUE(std::string, VisbilityTime);
    VALUE(std::string, VisbilityStatus);

    void PrepareEnablePanel(bool) override { OnButton_Next(); }
    void Init(const std::string& time, const StoreDataItem& storeItem);
};
LAYOUT_CLASS(ItemStore);

void ItemStore::OnButton_Next() {
    std::vector<Ptr<StoreDataItem>> timed;
    StoreDataManager::Instance->ForEachProduct([&](const Ptr<StoreDataItem>& item) {
        const bool isOfDay = item->m_dayOfWeek != WeekDays::None;
        if (isOfDay || item->m_eItemTimerType != eItemTimerType::NONE || item->m_ReleaseTime >= 0)
            timed.push_back(item);
    });
    if (timed.empty()) return;
    auto now = std::ranges::find(timed, product, &StoreDataItem::m_ItemID);
    const StoreDataItem& next = now == timed.end() || now + 1 == timed.end() ? *timed.front() : **(now + 1);
    Init(QVAsyncTimer::FormattedTime(next.GetState().secondsLeft), next);
}

void ItemStore::Init(const std::string& time, const StoreDataItem& storeItem) {
    const StoreItemState state = storeItem.GetState();
    auto told = [](const char* key, bool flag) { return Localize(key) + (flag ? " True" : " False"); };
    product = storeItem.m_ItemID;
    ReleaseTime = PriceDiscountTime = BonusTime = VisbilityTime = "";
    PriceDicountStatus = told("k_DISCOUNT_PRICE", state.m_bPriceDiscountActive);
    BonusStatus = told("k_BONUS", state.m_bQtyBonusActive);
    VisbilityStatus =
        told("k_VISIBILITY", state.m_bIsProductVisble) + " / " + told("k_PURCHASABLE", state.m_bIsPurschaseEnabled);
    if (!state.m_bIsProductVisble) return;
    ReleaseTime = state.m_bIsPurschaseEnabled ? Localize("k_LIVE") : time;
    if (storeItem.m_eItemTimerType == eItemTimerType::PRICE_DISCOUNT) {
        PriceDicountStatus = told("k_DISCOUNT_ON_PRICE", state.m_bPriceDiscountActive);
        if (state.m_bPriceDiscountActive) PriceDiscountTime = time;
    } else if (storeItem.m_eItemTimerType == eItemTimerType::QUANTITY_BONUS) {
        BonusStatus = told("k_BONUS_STATUS", state.m_bQtyBonusActive);
        if (state.m_bQtyBonusActive) BonusTime = time;
    } else if (storeItem.m_eItemTimerType == eItemTimerType::VISIBILITY || storeItem.m_dayOfWeek != WeekDays::None)
        VisbilityTime = time;
}
