#include "screens/store/StoreLook.h"

#include <algorithm>
#include <cmath>

#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInfo.h"
#include "player/items/Warehouse.h"
#include "player/pricing/PricingItem.h"
#include "player/store/StoreDataManager.h"
#include "player/store/StoreSubscriptionSaveData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/items/ItemLook.h"
#include "shop/FilmProducts.h"
#include "shop/IAPManager.h"
#include "shop/Subscriptions.h"

static std::string AmountText(double value) { return FormatText("{0:n0}", StoreDataItem::WholeCoins(value)); }

StoreLook StoreLook::Of(const StoreDataItem& item, int count, const StoreCustomer& customer) {
    StoreLook look;
    StoreItemState state = item.GetState(customer);
    look.title = GetTitle(item);
    const StoreDataItem& sold = item.Marked();
    const StoreItemState soldState = sold.GetState(customer);
    look.canBuy = state.m_bIsPurschaseEnabled && soldState.m_bIsPurschaseEnabled && soldState.unitsLeft != 0 &&
                  state.unitsLeft != 0 && !item.IsLevelLocked(customer);
    look.ShowPrice(sold, soldState, count, customer);
    look.ShowTags(sold, soldState, item.m_CustomTag);
    if (item.m_PurchaseLimitCount > 0) look.ShowLimit(item, state);
    else look.ShowLimit(sold, soldState);
    if (item.IsLevelLocked(customer)) look.lock = Localize("k_EVENT_UNLOCKED_LEVEL", item.m_PurchaseEligibleMinXpLevel);
    look.ShowTimer(item, state, customer.now);
    if (SubscriptionDays(item) > 0) look.ShowSubscription(item, state, customer);
    return look;
}

std::vector<ItemInfo> StoreLook::RobotsIn(const Gacha& loot) {
    std::vector<ItemInfo> robots = loot.GetGachaInfo();
    std::erase_if(robots, [](const ItemInfo& info) { return !info.IsRobot(); });
    StableSort(robots, std::greater(), &ItemInfo::Subtype2);
    return robots;
}

std::vector<ItemInfo> StoreLook::RobotsIn(const StoreDataItem& item) {
    if (item.IsRobot()) return {ItemInfo(item)};
    if (item.m_ItemCategory != eItemCategory::GACHA) return {};
    auto loot = Warehouse::Instance().MyGachaWarehouse->GetGachaReference(GachaType(item.m_subType1));
    return loot ? RobotsIn(*loot) : std::vector<ItemInfo>();
}

std::string StoreLook::GetTitle(const StoreDataItem& item, int choice) {
    auto at = std::size_t(choice);
    if (item.m_ItemCategory == eItemCategory::CONTAINER && at < item.containerBundleNameDescList.size())
        return Localize(item.containerBundleNameDescList[at]);
    if (item.IsRobot())
        if (auto robot = CharMasterCollection::Instance().GetCharacter(eCharacterNames(item.m_subType1),
                                                                       eRarity(item.m_subType2), false))
            return robot->GetNameDisplay();
    // The title says how much money it is, because the picture doesn't.
    if (item.IsMoney() && !item.m_Icon.empty() && !item.IsOnlyForFilms())
        return AmountText(item.GetQuantity()) + " " + ItemLook::GetTitle(ItemInfo(item));
    return item.PackName.empty() ? ItemLook::GetTitle(ItemInfo(item)) : Localize(item.PackName);
}

void StoreLook::ShowPrice(const StoreDataItem& item, const StoreItemState& state, int count,
                          const StoreCustomer& customer) {
    Currency cost = item.GetTotalCost(std::max(1, count), customer);
    most = item.GetMostAtOnce(customer);
    if (cost.Type == eCurrency::InApp) {
        price = IAPManager::Instance().GetIAPPriceWithLocalCurrency(item.m_ItemID);
        if (price.empty()) price = Localize("k_GET_TEXT");
        const bool isSlashed = !StoreDataManager::Instance || !StoreDataManager::Instance->m_DisableSlashedPricing;
        if (state.m_bPriceDiscountActive && isSlashed)
            priceBefore = IAPManager::Instance().GetIAPPriceBefore(item.m_ItemID, item.GetItemDiscount());
    } else if (cost.Type == eCurrency::Reward) {
        price = Localize("k_BUTTON_FREE");
        isFree = true;
    } else if (cost.Type != eCurrency::None) {
        price = AmountText(cost.Amount);
        priceIcon = ItemLook::GetCurrencyIcon(cost.Type, true);
        if (state.m_bPriceDiscountActive)
            priceBefore = AmountText(item.GetItemCost(false, customer).Amount * float(count));
        double first = item.GetItemCost(true, customer).Amount;
        if (cost.Amount > first * count && state.limitSecondsLeft > 0)
            risen = Localize("k_STORE_RISEN", AmountText(first), QVAsyncTimer::ToldTime(state.limitSecondsLeft));
    } else {
        canBuy = false;
    }
}

void StoreLook::ShowTags(const StoreDataItem& item, const StoreItemState& state, const std::string& customTag) {
    std::string saving;
    if (state.m_bPriceDiscountActive) saving = Localize("k_STORE_DISCOUNT", int(item.GetItemDiscount()));
    else if (state.m_bQtyBonusActive && item.m_StoreItemRef->quantity > 0 && item.IsAdvertised())
        saving = Localize("k_STORE_DISCOUNT_QTY", item.m_QtyBonus * 100 / item.m_StoreItemRef->quantity);
    if (state.m_bQtyBonusActive && item.m_StoreItemRef->quantity > 0)
        countBefore = (item.IsMoney() ? "" : "x") + AmountText(item.m_StoreItemRef->quantity);
    tag = customTag.empty() ? saving : customTag.starts_with("k_") ? Localize(customTag) : customTag;
    if (!customTag.empty()) tagAlt = saving;
}

void StoreLook::ShowTimer(const StoreDataItem& item, const StoreItemState& state, std::int64_t now) {
    if (state.secondsLeft <= 0) return;
    ends = QVAsyncTimer::FormattedTime(state.secondsLeft);
    if (item.m_ReleaseTime > now)  // a product that isn't on sale yet shows this text in place of the button
        return void(again = Localize("k_STORE_BEGINS", QVAsyncTimer::FormattedTime(item.m_ReleaseTime - now)));
    const char* reduced = state.unitsLeft == 1 ? "k_STORE_ENDS_DISCOUNT_ONE" : "k_STORE_ENDS_DISCOUNT";
    const bool endsPrice = state.m_bPriceDiscountActive && item.m_eItemTimerType != eItemTimerType::QUANTITY_BONUS;
    const char* text = endsPrice ? reduced : state.m_bQtyBonusActive ? "k_STORE_ENDS_BONUS" : "k_STORE_ENDS";
    terms = Localize(text, ends);
}

void StoreLook::ShowLimit(const StoreDataItem& item, const StoreItemState& state) {
    std::int64_t film = item.IsOnlyForFilms() ? SecondsUntilFilm(item) : 0;
    if (film > 0) again = Localize("k_LIMIT_RESET_IN", QVAsyncTimer::FormattedTime(film));
    if (item.m_PurchaseLimitCount < 1) return;
    if (item.m_PurchaseLimitCount > 1)
        left = FormatText("{0}/{1} ", state.unitsLeft, item.m_PurchaseLimitCount) + Localize("k_PURCHASE_LIMIT");
    // Until the player has bought the product, the text needn't say when the limit is reset.
    const bool hasBought = state.unitsLeft < item.m_PurchaseLimitCount;
    if (hasBought && state.unitsLeft > 0 && state.limitSecondsLeft > 0 && risen.empty())
        risen = Localize("k_LIMIT_RESET_IN", QVAsyncTimer::FormattedTime(state.limitSecondsLeft));
    if (state.unitsLeft != 0 || state.limitSecondsLeft <= 0) return;
    const bool isReplaced = state.secondsLeft > 0 && state.secondsLeft <= state.limitSecondsLeft;
    again = Localize(isReplaced ? "k_LIMIT_NEXT_IN" : "k_LIMIT_RESET_IN",
                     QVAsyncTimer::FormattedTime(state.limitSecondsLeft));
}

void StoreLook::ShowSubscription(const StoreDataItem& item, const StoreItemState& state,
                                 const StoreCustomer& customer) {
    left = Localize("k_subscription_days", SubscriptionDays(item));
    runs = state.m_subscriptionState != eSubscriptionState::INACTIVE;
    if (!runs) return;
    isFree = collects = canBuy = state.m_subscriptionState == eSubscriptionState::COLLECT;
    price = collects ? Localize("k_BUTTON_COLLECT")
                     : Localize("k_COLLECT_IN") + " " + QVAsyncTimer::FormattedTime(state.nextCollection);
    for (auto* text : {&priceIcon, &priceBefore, &risen, &tag, &tagAlt, &left, &again, &ends, &terms}) text->clear();
    if (!collects) again = std::exchange(price, {});  // there is no button until the next reward can be collected
    if (const auto* running = customer.subscriptions->GetSubscription(item.m_ItemID)) {
        double seconds = double(running->GetEndTime() - customer.now);
        int days = int(std::ceil(seconds / (double(running->collectionDuration) * 3600)));
        // Days that still bring rewards.
        left = Localize("k_SUBSCRIPTION_DAYS_REMAINING", std::max(0, collects ? days : days - 1));
    }
}
