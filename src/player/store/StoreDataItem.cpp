#include "player/store/StoreDataItem.h"

#include <algorithm>

#include "core/ItemCategory.h"
#include "platform/native/QVBillingClient.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Gacha.h"
#include "player/items/ItemFamily.h"
#include "player/items/PlayerWallet.h"
#include "player/items/PrizeWorth.h"
#include "player/items/SeasonPass.h"
#include "player/items/TimedItems.h"
#include "player/items/Warehouse.h"
#include "player/offers/OfferDay.h"
#include "player/pricing/PricingItem.h"
#include "player/store/BundleCollection.h"
#include "player/store/IncrementalPricing.h"
#include "player/store/StoreDataProgression.h"
#include "player/store/StoreSubscriptionSaveData.h"

bool StoreDataItem::IsContainer() const {
    return m_ItemCategory == eItemCategory::CONTAINER || m_ItemCategory == eItemCategory::CONTAINER_OFFER;
}

Ptr<StoreDataItem> StoreDataItem::Chosen(const Ptr<StoreDataItem>& item, int choice) {
    if (!item || item->m_ItemCategory != eItemCategory::CONTAINER_OFFER) return item;
    bool isThere = choice >= 0 && choice < int(item->m_Choices.size());
    return isThere ? item->m_Choices[std::size_t(choice)] : nullptr;
}

const StoreDataItem& StoreDataItem::Marked() const {
    if (m_Choices.empty()) return *this;
    const auto marked = std::size_t(selectedContainerBundle);
    return *m_Choices[marked < m_Choices.size() ? marked : 0];
}

bool StoreDataItem::IsValidBonusReward() const {
    return m_IsBonusReward && std::ranges::any_of(bonusRewardList, [](const RewardItem& item) {
               return item.m_ItemCategory != eItemCategory::NONE;
           });
}

eItemInfoExtraType StoreDataItem::GetExtraInfo(const std::vector<Ptr<GachaItem>>& items) {
    bool pass = std::ranges::any_of(
        items, [](const Ptr<GachaItem>& item) { return item->m_ItemCategory == eItemCategory::SEASON_PASS; });
    return pass ? eItemInfoExtraType::SEASON_PASS : eItemInfoExtraType::NONE;
}

StoreItemState StoreDataItem::GetState(const StoreCustomer& customer) const {
    StoreItemState state;
    if (!m_StoreItemRef) return state;
    std::int64_t now = customer.now;
    bool released = m_ReleaseTime <= now;  // true for -1, which means that the product is released
    bool inWindow = m_StartTime <= now && now <= m_EndTime;
    state.m_bPriceDiscountActive = m_StoreItemRef->IsOnDiscount();
    state.m_bQtyBonusActive = m_QtyBonus > 0;
    state.m_bIsProductVisble = true;
    state.m_bIsPurschaseEnabled = released;
    if (!released) state.secondsLeft = m_ReleaseTime - now;

    bool* ruled = m_eItemTimerType == eItemTimerType::PRICE_DISCOUNT   ? &state.m_bPriceDiscountActive
                  : m_eItemTimerType == eItemTimerType::QUANTITY_BONUS ? &state.m_bQtyBonusActive
                                                                       : nullptr;
    if (ruled) {
        *ruled = inWindow;
        if (inWindow) state.secondsLeft = m_EndTime - now;
    } else if (m_eItemTimerType == eItemTimerType::VISIBILITY) {
        bool open = m_ReleaseTime == -1 ? inWindow : released && now <= m_EndTime;
        if (open) state.secondsLeft = m_EndTime - now;
        state.m_bIsProductVisble = open || (!released && now < m_EndTime);
    }
    state.m_bQtyBonusActive &= m_QtyBonus > 0;  // the timer may limit a bonus that the product doesn't have
    if (m_dayOfWeek != WeekDays::None) {
        if (OfferDay::ShiftedTime(now).DayOfWeek() != Number(m_dayOfWeek)) state.m_bIsProductVisble = false;
        else if (const auto rest = OfferDay::SecondsLeft(now);
                 state.secondsLeft == 0 || (released && rest < state.secondsLeft))
            state.secondsLeft = rest;
    }

    const SavedSubscription* subscription =
        customer.subscriptions ? customer.subscriptions->GetSubscription(m_ItemID) : nullptr;
    if (subscription) {
        state.m_subscriptionState = subscription->GetStatus(now);
        state.nextCollection = subscription->GetNextCollectionTime(now) - now;
        if (state.m_subscriptionState != eSubscriptionState::INACTIVE) state.m_bIsProductVisble = true;
    }
    state.m_bIsPurschaseEnabled &= state.m_bIsProductVisble;

    if (m_PurchaseLimitCount >= 0) {
        std::int64_t period = GetPurchaseLimitId(now);
        int bought = customer.purchases ? customer.purchases->GetPurchaseCount(m_ItemID, period) : 0;
        state.unitsLeft = std::max(0, m_PurchaseLimitCount - bought);
        if (m_PurchaseLimitDurationHrs > 0) state.limitSecondsLeft = period - now;
    }
    return state;
}

std::int64_t StoreDataItem::GetPurchaseLimitId(std::int64_t now) const {
    if (m_PurchaseLimitDurationHrs < 1) return m_PurchaseLimitId;
    // A product for one day of the week follows the day of the daily offer, which ends hours after midnight.
    const std::int64_t behind = m_dayOfWeek == WeekDays::None ? 0 : now - OfferDay::ShiftedTime(now).UnixSeconds();
    return StoreDataProgression::GetPurchaseExpireTime(m_PurchaseLimitDurationHrs, now - behind) + behind;
}

namespace {

bool Within(int value, int least, int most) { return (least < 0 || value >= least) && (most < 0 || value <= most); }

bool IsOfSegment(const StoreDataItem& item, double spent) {
    if (item.m_playerSpenderType == ePlayerSpendingType::NPU) return spent <= 0;
    if (item.m_playerSpenderType == ePlayerSpendingType::ALL) return true;
    return spent > item.m_spendingMin && (item.m_spendingMax == 0 || spent <= item.m_spendingMax);
}

// Some products are only for players who lack a certain robot, or who lack it at a certain rank. True for all other
// products.
bool LacksRobot(const StoreDataItem& item, const PlayerData* player) {
    if (Number(item.m_charRarity) < 0 || !player) return true;
    if (Number(item.m_charColor) > 0 && item.m_charRank > 0)
        return !player->DoesContainCharacter(item.m_charRarity, item.m_charColor, item.m_charRank - 1);
    if (item.m_charRank >= 0) return true;
    return Number(item.m_charColor) > 0
               ? !player->DoesContainCharacterWithRarityAndClass(item.m_charRarity, item.m_charColor)
               : !player->DoesContainCharacterWithRarity(item.m_charRarity);
}

}  // namespace

// Cash for gold is hidden from players who own more than twenty times as much.
static bool IsTrifle(const StoreDataItem& item, const StoreCustomer& customer) {
    constexpr std::int64_t Most = 20;
    return item.m_ItemCategory == eItemCategory::CURRENCY && eCurrency(item.m_subType1) == eCurrency::Cash &&
           item.GetItemCost(false, customer).Type == eCurrency::Gold && customer.player &&
           customer.player->m_wallet->Cash() > Most * item.GetQuantity(customer);
}

// A season pass is sold during its season to players without one, and an outfit to players who lack it.
static bool HasUseFor(const StoreDataItem& item, const PlayerData* player) {
    if (item.m_ItemCategory == eItemCategory::CHAR_OUTFIT)
        return !(player && player->m_PlayerInventory->Count({item.m_ItemCategory, item.m_subType1}));
    if (item.m_ItemCategory != eItemCategory::SEASON_PASS) return true;
    eSeasonPassType running = Warehouse::Instance().MySeasonPassCollection->GetActiveSeasonPassType();
    return eSeasonPassType(item.m_subType1) == running && !(player && player->m_PlayerInventory->GetSeasonPassOwned());
}

static bool HoldsSomething(const StoreDataItem& item) {
    auto isKnown = [](int bundle) { return bool(Warehouse::Instance().BundleCollection->GetBundlePack(bundle)); };
    if (item.m_ItemCategory == eItemCategory::CONTAINER) return std::ranges::all_of(item.containerBundleList, isKnown);
    if (item.m_ItemCategory == eItemCategory::ITEM_BUNDLE) return isKnown(item.m_subType1);
    return !ItemFamily::Of(item.m_ItemCategory) ||
           ItemFamily::Find({item.m_ItemCategory, item.m_subType1, item.m_subType2});
}

bool StoreDataItem::IsLevelLocked(const StoreCustomer& customer) const {
    return m_forceDisplay_minXP && customer.level < m_PurchaseEligibleMinXpLevel;
}

bool StoreDataItem::GetItemValid(bool featured, const StoreCustomer& customer) const {
    if ((featured && !m_IsFeatured) || m_HideItem || !m_StoreItemRef || !m_StoreItemRef->IsOnSale()) return false;
    if (IsOnlyForFilms() && !(StoreCustomer::HasFilm && StoreCustomer::HasFilm(*this))) return false;
    eCurrency currency = GetItemCost(false, customer).Type;
    if (currency == eCurrency::None && !IsOnlyForFilms()) return false;
    if (currency == eCurrency::InApp && !QVBillingClient::Instance) return false;
    if (m_VARDO_IsOfferItem && !m_VARDO_KeepInStore && !m_VARDO_IsOfferItemVisible) return false;
    int least = m_forceDisplay_minXP ? -1 : m_PurchaseEligibleMinXpLevel;
    if (!Within(customer.level, least, m_PurchaseEligibleMaxXpLevel)) return false;
    if (!Within(customer.installDays, m_InstallDaysMin, m_InstallDaysMax)) return false;
    if (!IsOfSegment(*this, customer.amountSpent) || !LacksRobot(*this, customer.player)) return false;
    if (!HasUseFor(*this, customer.player) || !HoldsSomething(*this) || IsTrifle(*this, customer)) return false;
    if (!countryTierList.empty() && std::ranges::find(countryTierList, customer.countryTier) == countryTierList.end())
        return false;
    StoreItemState state = GetState(customer);
    bool soldOut = state.unitsLeft == 0 && m_PurchaseLimitDurationHrs < 1;
    bool collects = state.m_subscriptionState != eSubscriptionState::INACTIVE;
    bool chooses =
        m_ItemCategory != eItemCategory::CONTAINER_OFFER ||
        std::ranges::any_of(m_Choices, [&](auto& product) { return product->GetItemValid(false, customer); });
    return state.m_bIsProductVisble && chooses && (!soldOut || collects);
}

bool StoreDataItem::IsWaitingGift(const StoreCustomer& customer) const {
    StoreItemState state = GetState(customer);
    if (state.m_subscriptionState != eSubscriptionState::INACTIVE)
        return state.m_subscriptionState == eSubscriptionState::COLLECT;
    return GetItemCost(true, customer).Type == eCurrency::Reward && state.m_bIsPurschaseEnabled &&
           state.unitsLeft != 0 && !IsLevelLocked(customer);
}

std::int64_t StoreDataItem::WholeCoins(double amount) { return std::int64_t(amount + 0.001); }

int StoreDataItem::GetMostAtOnce(const StoreCustomer& customer) const {
    constexpr int MaxPacks = 99;
    bool once = m_inhouseSubscription || m_ItemCategory == eItemCategory::SEASON_PASS ||
                m_ItemCategory == eItemCategory::BADGE || m_ItemCategory == eItemCategory::ALLIANCE_POINT_MULTIPLIER ||
                m_ItemCategory == eItemCategory::CHAR_OUTFIT;
    eCurrency currency = GetItemCost(false, customer).Type;
    if (once || currency == eCurrency::Reward || currency == eCurrency::InApp) return 1;
    int left = GetState(customer).unitsLeft;
    return left >= 0 ? std::min(left, MaxPacks) : MaxPacks;
}

ItemInfo StoreDataItem::Info(int choice) const {
    ItemInfo info = ItemInfo::Counted(m_ItemCategory, m_subType1, m_subType2, GetQuantity());
    bool isThere = choice >= 0 && choice < int(containerBundleList.size());
    if (info.Item == eItemCategory::CONTAINER && isThere) info.Value = containerBundleList[std::size_t(choice)];
    return info;
}

int StoreDataItem::GetQuantity(const StoreCustomer& customer) const {
    int quantity = m_StoreItemRef ? std::max(1, m_StoreItemRef->quantity) : 1;
    // Free money is worth more at a higher account level.
    if (IsMoney() && GetItemCost(false, customer).Type == eCurrency::Reward)
        quantity = MoneyFor(eCurrency(m_subType1), GrownPrize({eCurrency(m_subType1), quantity}).m_quantity,
                            PrizeMinutes::OfSession);
    return GetState(customer).m_bQtyBonusActive ? quantity + m_QtyBonus : quantity;
}

float StoreDataItem::GetItemDiscount() const { return m_StoreItemRef ? m_StoreItemRef->Discount() : 0; }

int StoreDataItem::GetPMTCost(eCurrency currency) const {
    return m_StoreItemRef ? m_StoreItemRef->GetPrice_Int(currency) : 0;
}

Currency StoreDataItem::GetItemCost(bool discount, const StoreCustomer& customer) const {
    if (!m_StoreItemRef) return {};
    if (!m_Choices.empty()) return Marked().GetItemCost(discount, customer);
    Currency cost = m_StoreItemRef->Cost();
    if (m_SetPurchaseCurrency && GetPMTCost(m_PurchaseCurrency) >= 1)
        cost = {m_PurchaseCurrency, double(GetPMTCost(m_PurchaseCurrency))};
    if (discount && cost.Type != eCurrency::Reward && GetState(customer).m_bPriceDiscountActive)
        cost.Amount *= 1 - GetItemDiscount() / 100;
    return cost;
}

Currency StoreDataItem::GetTotalCost(int count, const StoreCustomer& customer) const {
    if (!m_Choices.empty()) return Marked().GetTotalCost(count, customer);
    Currency cost = GetItemCost(true, customer);
    int bought = 0;
    if (m_PurchaseLimitCount >= 0 && customer.purchases)
        bought = customer.purchases->GetPurchaseCount(m_ItemID, GetPurchaseLimitId(customer.now));
    std::string_view group = m_PurchaseLimitCount >= 0 ? std::string_view(m_incrementalPriceGroup) : "";
    cost.Amount = Warehouse::Instance().m_IncrementalPricing->GetIncrementalCost(group, bought, count, cost.Amount);
    if (cost.Type != eCurrency::InApp) cost.Amount = float(std::max<std::int64_t>(1, WholeCoins(cost.Amount)));
    return cost;
}
