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
#include "player/items/RewardItem.h"
#include "player/store/StoreCustomer.h"

class PricingItem;
enum class eItemCategory : int;

// What holds for a product at one moment, for one player.
struct StoreItemState {
    bool m_bIsProductVisble = false;
    bool m_bIsPurschaseEnabled = false;   // false while its release is awaited
    bool m_bPriceDiscountActive = false;  // the price sheet's discount counts
    bool m_bQtyBonusActive = false;       // a pack holds more
    std::int64_t secondsLeft = 0;         // of the timer to show: until the release, or the end; 0 without one
    int unitsLeft = -1;                   // that he may still buy; -1: as many as he likes
    std::int64_t limitSecondsLeft = 0;    // until he may buy again; 0 when that is never, or there is no limit
    eSubscriptionState m_subscriptionState = eSubscriptionState::INACTIVE;
    std::int64_t nextCollection = 0;  // seconds until a subscription brings something again
};

// A product: what is given, to whom it is shown, and when. Many screens share one, and none writes into it. What a
// purchase decides (how many, which of several, from where) belongs to the purchase: StorePurchase.
class StoreDataItem : public ItemBase {
public:
    StoreDataItem() = default;
    StoreDataItem(eItemCategory type, int type1, int type2) : ItemBase(type), m_subType1(type1), m_subType2(type2) {}

    Ptr<PricingItem> m_StoreItemRef;  // its prices. Without them it is not for sale
    std::string PackName;             // the key of a name; "_Description" makes it that of its text
    std::string m_ItemID;             // "zelt2.heal_revive_kit.heal_kit_xl"
    std::string m_Icon;               // a picture of its own, or its web address
    QVPurchaseType m_PurchaseType = QVPurchaseType::NONE;  // for the platform's store
    int m_SubscriptionDays = 0;                            // likewise
    bool m_IsFeatured = false;                             // also listed in the first section
    bool m_HideItem = false;
    bool m_PopupItem = true;                                 // its tile opens the info popup first
    bool m_AdOnlyItem = false, m_IsAvailableOnAds = false;   // a sponsor's film brings it: only that, or also
    int m_subType1 = 0, m_subType2 = 0;                      // what exactly, as in ItemInfo
    std::int64_t m_ReleaseTime = -1;                         // seconds since 1970; -1, as when none is named: it is out
    std::int64_t m_StartTime = -1, m_EndTime = -1;           // of its timer
    eItemTimerType m_eItemTimerType = eItemTimerType::NONE;  // what the timer rules
    int m_QtyBonus = 0;                                      // more in a pack, while that counts
    std::string m_CustomTag;                                 // "HOT", on the tile
    int m_PurchaseLimitCount = -1;                           // purchases a period; -1: no limit
    int m_PurchaseLimitDurationHrs = -1;                     // of the period; below 1 it never ends
    std::int64_t m_PurchaseLimitId = 0;                      // names a period that never ends
    std::string m_incrementalPriceGroup;                     // how the price rises within a period
    int m_PurchaseEligibleMinXpLevel = -1, m_PurchaseEligibleMaxXpLevel = -1;
    bool m_forceDisplay_minXP = false;  // shown, and locked, also below the lowest level
    ePlayerSpendingType m_playerSpenderType = ePlayerSpendingType::ALL;
    int m_spendingMin = 0, m_spendingMax = 0;
    int m_InstallDaysMin = -1, m_InstallDaysMax = -1;
    WeekDays m_dayOfWeek = WeekDays::None;        // sold on that day only
    eRarity m_charRarity = eRarity::NONE;         // for players without such a robot
    eCharacterColors m_charColor{-1};             // likewise; below 1: of any class
    int m_charRank = -1;                          // for players who don't own it at one rank below
    std::vector<eTierOfCountry> countryTierList;  // none: all
    bool m_inhouseSubscription = false;           // paid once; brings something each day
    int m_inhouseSubscriptionDays = 0;
    bool m_VARDO_IsOfferItem = false;  // advertised beside the player's name
    bool m_VARDO_IsOfferItemVisible = false;
    bool m_VARDO_KeepInStore = false;
    int m_NewsFeedID = -1;                 // of the news that advertises it
    std::string m_OfferTag;                // the offer that it belongs to: "daily", "INGAME_OFFER_7"
    std::vector<int> containerBundleList;  // of a container: the bundles that the buyer chooses from
    // Of a container of products: their ids are in the list of images, and each is bought as itself, at its own price.
    std::vector<Ptr<StoreDataItem>> m_Choices;
    std::vector<std::string> containerBundleImageList, containerBundleBannerImageList, containerBundleNameDescList;
    int selectedContainerBundle = 0;  // that the player has looked at last
    bool m_IsBonusReward = false;
    std::vector<RewardItem> bonusRewardList;  // given on top
    bool m_SetPurchaseCurrency = false;       // of several prices, that in m_PurchaseCurrency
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
    // Of several things one is chosen: so many, and the product that is bought then.
    bool IsContainer() const;
    int ChoiceCount() const { return int(std::max(containerBundleList.size(), m_Choices.size())); }
    static Ptr<StoreDataItem> Chosen(const Ptr<StoreDataItem>& item, int choice);
    const StoreDataItem& Marked() const;  // of a container of products the one that he has marked, else itself
    bool IsValidBonusReward() const;
    bool IsAdvertised() const { return m_VARDO_IsOfferItem && m_VARDO_IsOfferItemVisible; }  // on the home screen
    static eItemInfoExtraType GetExtraInfo(const std::vector<Ptr<class GachaItem>>& items);  // what a pack holds

    // --- for a player, at a moment
    StoreItemState GetState(const StoreCustomer& customer = StoreCustomer::Now()) const;
    // Listed; with `featured` in the first section. What is sold out for the day stays listed.
    bool GetItemValid(bool featured = false, const StoreCustomer& customer = StoreCustomer::Now()) const;
    bool IsOnlyForFilms() const { return m_AdOnlyItem && m_IsAvailableOnAds; }
    bool IsLevelLocked(const StoreCustomer& customer = StoreCustomer::Now()) const;  // listed, for a higher level
    bool IsWaitingGift(const StoreCustomer& customer = StoreCustomer::Now()) const;  // he has only to take it
    int GetQuantity(const StoreCustomer& customer = StoreCustomer::Now()) const;     // what a pack holds
    int GetMostAtOnce(const StoreCustomer& customer = StoreCustomer::Now()) const;   // packs in one purchase

    // --- prices. Currency None: it has none, and can't be bought
    // A discount may leave parts of a coin. They count in the sum of several units, of which only whole coins are paid.
    Currency GetItemCost(bool discount = true, const StoreCustomer& customer = StoreCustomer::Now()) const;
    static std::int64_t WholeCoins(double amount);
    Currency GetTotalCost(int count, const StoreCustomer& customer = StoreCustomer::Now()) const;  // as it rises
    int GetPMTCost(eCurrency currency) const;
    float GetItemDiscount() const;  // in percent

    // The period in which purchases count together.
    std::int64_t GetPurchaseLimitId(std::int64_t now) const;
};
