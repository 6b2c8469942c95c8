#pragma once
#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/CharacterTypes.h"
#include "core/Currency.h"
#include "core/StoreTypes.h"
#include "engine/base/Ptr.h"
#include "player/items/ItemInfo.h"
#include "player/items/RewardItem.h"
#include "player/store/StoreCustomer.h"

class PricingItem;
enum class eItemCategory : int;

struct StoreItemState {
    bool m_bIsProductVisble = false;
    bool m_bIsPurschaseEnabled = false;   // false before the product's release, and while the product isn't visible
    bool m_bPriceDiscountActive = false;  // the discount in the price sheet applies
    bool m_bQtyBonusActive = false;
    std::int64_t secondsLeft = 0;  // until the release or the end; 0 without a timer
    int unitsLeft = -1;            // packs that the player may still buy; -1: no limit
    // Seconds until the purchases count from 0 again. 0 if that is never, or without a limit.
    std::int64_t limitSecondsLeft = 0;
    eSubscriptionState m_subscriptionState = eSubscriptionState::INACTIVE;
    std::int64_t nextCollection = 0;  // seconds until a subscription gives something again
};

// A product: what it gives, and when and to whom it is shown. Many screens share one object.
class StoreDataItem : public ItemBase {
public:
    StoreDataItem() = default;
    StoreDataItem(eItemCategory type, int type1, int type2) : ItemBase(type), m_subType1(type1), m_subType2(type2) {}

    // The content of one pack. For a container, `choice` is the number of the bundle that the player has chosen.
    ItemInfo Info(int choice = 0) const;
    explicit operator ItemInfo() const { return Info(); }

    Ptr<PricingItem> m_StoreItemRef;  // prices of the product; without them it isn't for sale
    std::string PackName;             // text key of the product's name; with "_Description" that of its description
    std::string m_ItemID;             // such as "zelt2.heal_revive_kit.heal_kit_xl"
    std::string m_Icon;               // sprite or web address
    QVPurchaseType m_PurchaseType = QVPurchaseType::NONE;
    int m_SubscriptionDays = 0;
    bool m_IsFeatured = false;
    bool m_HideItem = false;
    bool m_PopupItem = true;  // a tap on the product's tile opens the info popup first
    // If both are true, the player can only get the product by watching a sponsor's film.
    bool m_AdOnlyItem = false, m_IsAvailableOnAds = false;
    int m_subType1 = 0, m_subType2 = 0;
    std::int64_t m_ReleaseTime = -1;                // seconds since 1970; -1: it is released
    std::int64_t m_StartTime = -1, m_EndTime = -1;  // of the timer, in seconds since 1970
    eItemTimerType m_eItemTimerType = eItemTimerType::NONE;
    int m_QtyBonus = 0;                   // additional units in a pack while the bonus applies
    std::string m_CustomTag;              // label on the product's tile, such as "HOT"
    int m_PurchaseLimitCount = -1;        // the most purchases within a period; -1: no limit
    int m_PurchaseLimitDurationHrs = -1;  // length of the period; below 1 it never ends
    std::int64_t m_PurchaseLimitId = 0;   // identifies a period that never ends
    std::string m_incrementalPriceGroup;
    int m_PurchaseEligibleMinXpLevel = -1, m_PurchaseEligibleMaxXpLevel = -1;
    bool m_forceDisplay_minXP = false;  // players below the lowest level see the product, but can't buy it
    ePlayerSpendingType m_playerSpenderType = ePlayerSpendingType::ALL;
    int m_spendingMin = 0, m_spendingMax = 0;
    int m_InstallDaysMin = -1, m_InstallDaysMax = -1;
    WeekDays m_dayOfWeek = WeekDays::None;
    eRarity m_charRarity = eRarity::NONE;  // if m_charRank is below 0: only for players without a robot of this rarity
    eCharacterColors m_charColor{-1};      // the class of the robot that players must lack; below 1: any class
    // If this is above 0 and `m_charColor` is a class: only for players who lack a robot of that class and of the
    // rarity `m_charRarity` at the rank below this one.
    int m_charRank = -1;
    std::vector<eTierOfCountry> countryTierList;  // empty: all countries
    bool m_inhouseSubscription = false;           // paid once, and gives something each day
    int m_inhouseSubscriptionDays = 0;
    bool m_VARDO_IsOfferItem = false;
    bool m_VARDO_IsOfferItemVisible = false;
    bool m_VARDO_KeepInStore = false;
    int m_NewsFeedID = -1;                 // id of the news that advertise the product
    std::string m_OfferTag;                // the offer that the product belongs to: "daily" or "INGAME_OFFER_7"
    std::vector<int> containerBundleList;  // for a container: the bundles that the buyer chooses from
    // For a container of products. The buyer chooses one, at its own price.
    std::vector<Ptr<StoreDataItem>> m_Choices;
    std::vector<std::string> containerBundleImageList, containerBundleBannerImageList, containerBundleNameDescList;
    int selectedContainerBundle = 0;  // the choice in a container that the player looked at last
    bool m_IsBonusReward = false;
    std::vector<RewardItem> bonusRewardList;
    bool m_SetPurchaseCurrency = false;  // use the price in m_PurchaseCurrency
    eCurrency m_PurchaseCurrency = eCurrency::None;
    bool m_IsSimpleDisplay = false;
    FIELDS_SOME(m_ItemCategory, PackName, m_ItemID, m_Icon, m_PurchaseType, m_SubscriptionDays, m_IsFeatured,
                m_HideItem, m_PopupItem, m_AdOnlyItem, m_IsAvailableOnAds, m_subType1, m_subType2, m_ReleaseTime,
                m_StartTime, m_EndTime, m_eItemTimerType, m_QtyBonus, m_CustomTag, m_PurchaseLimitCount,
                m_PurchaseLimitDurationHrs, m_PurchaseLimitId, m_incrementalPriceGroup, m_PurchaseEligibleMinXpLevel,
                m_PurchaseEligibleMaxXpLevel, m_forceDisplay_minXP, m_playerSpenderType, m_spendingMin, m_spendingMax,
                m_InstallDaysMin, m_InstallDaysMax, m_dayOfWeek, m_charRarity, m_charColor, m_charRank, countryTierList,
                m_inhouseSubscription, m_inhouseSubscriptionDays, m_VARDO_IsOfferItem, m_VARDO_IsOfferItemVisible,
                m_VARDO_KeepInStore, m_NewsFeedID, m_OfferTag, containerBundleList, containerBundleImageList,
                containerBundleBannerImageList, containerBundleNameDescList, m_IsBonusReward, bonusRewardList,
                m_SetPurchaseCurrency, m_PurchaseCurrency, m_IsSimpleDisplay)

    bool GetItemMatch(std::string_view productID) const { return m_ItemID == productID; }
    bool GetItemMatch(eItemCategory type, int subType1) const {
        return m_ItemCategory == type && (subType1 == -1 || subType1 == m_subType1);
    }
    // Containers let the buyer choose one of several things. `Chosen` returns the product that is then bought.
    bool IsContainer() const;
    int ChoiceCount() const { return int(std::max(containerBundleList.size(), m_Choices.size())); }
    static Ptr<StoreDataItem> Chosen(const Ptr<StoreDataItem>& item, int choice);
    const StoreDataItem& Marked() const;  // the selected product of a container, otherwise the item itself
    bool IsValidBonusReward() const;
    bool IsAdvertised() const { return m_VARDO_IsOfferItem && m_VARDO_IsOfferItemVisible; }
    static eItemInfoExtraType GetExtraInfo(const std::vector<Ptr<class GachaItem>>& items);

    StoreItemState GetState(const StoreCustomer& customer = StoreCustomer::Now()) const;
    // A product stays visible if it is only sold out for the present period. With `featured`, it must be in the store's
    // first section.
    bool GetItemValid(bool featured = false, const StoreCustomer& customer = StoreCustomer::Now()) const;
    bool IsOnlyForFilms() const { return m_AdOnlyItem && m_IsAvailableOnAds; }
    // The product is shown, but only for sale at a higher level.
    bool IsLevelLocked(const StoreCustomer& customer = StoreCustomer::Now()) const;
    // The product is free or due from a subscription, and not taken yet.
    bool IsWaitingGift(const StoreCustomer& customer = StoreCustomer::Now()) const;
    int GetQuantity(const StoreCustomer& customer = StoreCustomer::Now()) const;
    int GetMostAtOnce(const StoreCustomer& customer = StoreCustomer::Now()) const;  // the most packs in one purchase

    // Without a price, the currency is None. A discount may lead to fractions of a coin.
    Currency GetItemCost(bool discount = true, const StoreCustomer& customer = StoreCustomer::Now()) const;
    static std::int64_t WholeCoins(double amount);
    // The price of `count` packs. It may rise with each pack (see IncrementalPricing).
    Currency GetTotalCost(int count, const StoreCustomer& customer = StoreCustomer::Now()) const;
    int GetPMTCost(eCurrency currency) const;
    float GetItemDiscount() const;  // in percent

    // Identifies the period whose purchases count together.
    std::int64_t GetPurchaseLimitId(std::int64_t now) const;
};
