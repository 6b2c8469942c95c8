#include "analytics/PlayerState.h"
#include "analytics/RewardTexts.h"
#include "core/BoostTypes.h"
#include "core/ItemCategory.h"
#include "engine/base/MainThread.h"
#include "engine/scene/Loop.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/items/Boosts.h"
#include "player/items/EconomyEvents.h"
#include "player/items/HealReviveKits.h"
#include "player/items/SpecialCurrencyManager.h"
#include "player/items/Warehouse.h"
#include "player/offers/OfferWarehouse.h"
#include "player/pricing/PricingItem.h"
#include "player/store/BundleCollection.h"
#include "player/store/BundleTypes.h"
#include "player/store/StoreDataManager.h"
#include "player/store/StoreSubscriptionSaveData.h"
#include "progression/PlayerProgressionData.h"
#include "screens/frame/UIManager.h"
#include "screens/home/UIFeed.h"
#include "screens/loot/PanelMenuLootEvents.h"
#include "screens/store/PanelPopupUpgradeOffer.h"
#include "shop/IAPManager.h"
#include "shop/StorePurchase.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/PanelMenuHomeEvents.h"
#include "ui/events/PanelMenuStoreEvents.h"
#include "ui/events/TutorialEvents.h"

namespace QVA {
namespace {

struct Offer {
    std::string event = "Store";
    std::string tag;      // the offer's tag in the reports, or the length of a subscription in days
    std::string section;  // section of the store; empty for offers that belong to none
};

std::string ShownSection(std::string_view shown = GetPage("STORE")) {
    const StoreDataManager& goods = *StoreDataManager::Instance;
    for (int i = 0; const StoreSection* section = goods.GetStoreSectionData(i); ++i)
        if (section->m_StoreSectionID == shown) return Bars(shown, i);
    return {};
}

// The offers that the player has last opened from the home screen: one that shows a robot, and one on a banner.
std::string featured, onBanner;

// A limited offer may let the player choose between two products.
bool IsOneOfTwo(const StoreDataItem& item) {
    const auto& offers = OfferWarehouse::Instance().m_IngameOfferCollection->m_IngameOfferItemList;
    auto offer = std::ranges::find(offers, item.m_OfferTag, [](auto& it) { return it->Tag(); });
    return offer != offers.end() && (*offer)->m_lstStoreDataItem.size() > 1;
}

// The event, tag and section that a report names for the sale of this product.
Offer KindOf(const StoreDataItem& item) {
    bool isFeatured = !featured.empty() && item.m_ItemID == featured;
    if (isFeatured || item.m_OfferTag.find("WR_LOOTCASE") != std::string::npos)
        return {"Buy_Wrestler_Lootcase", isFeatured ? "WR_LOOTCASE_newsfeed" : "WR_LOOTCASE", ""};
    if (item.m_OfferTag == "daily") return {"Daily_Offers", item.m_OfferTag, ""};
    if (!item.m_OfferTag.empty())
        return {IsOneOfTwo(item) ? "InGame_Offers_Dual" : "InGame_Offers", item.m_OfferTag, ""};
    if (item.m_inhouseSubscription || item.m_PurchaseType == QVPurchaseType::SUBSCRIPTION) {
        int days = item.m_inhouseSubscription ? item.m_inhouseSubscriptionDays : item.m_SubscriptionDays;
        return {"Subscription", std::to_string(days), ""};
    }
    // Outside the store, the player comes from no section.
    return {"Store", "", UIManager::StateMenu() == UIManager::MenuState::STORE ? ShownSection() : ""};
}

constexpr const char* Banner = "BANNER_OFFER_newsfeed";

// Everything that is sold on a banner counts as a limited offer.
Offer OfferOf(const StoreDataItem& item) {
    bool fromBanner = !onBanner.empty() && item.m_ItemID == onBanner;
    return fromBanner ? Offer{"InGame_Offers", Banner, ""} : KindOf(item);
}
bool IsOfMoment(const Offer& offer) { return offer.event.starts_with("InGame_Offers"); }

bool IsSubscription(const Offer& offer) { return offer.event == "Subscription"; }

const SavedSubscription* SubscriptionOf(const StoreDataItem& item) {
    return PlayerProgressionData::Instance->m_SubscriptionData->GetSubscription(item.m_ItemID);
}

std::string WayHere() { return GetSourceScreen(false, Form::Short); }

// Fills the five places for the way on which the player came to this page.
void SetWay(Places& places, const std::string& way) {
    static constexpr int slots[] = {8, 11, 12, 13, 14};
    std::vector<std::string> steps = Split(way, '|');
    for (std::size_t i = 0; i < std::min(steps.size(), std::size(slots)); ++i) places.Set(slots[i], steps[i]);
}

Places Entry(const Offer& offer, const std::string& product, bool onlyName) {
    Places places(
        {{0, offer.section.empty() ? GetCurrentScreen(true) : offer.section}, {1, product}, {6, GetXPLevel()}},
        Places::Record);
    std::string tag = IsSubscription(offer) || offer.tag.empty() ? "" : "_" + offer.tag;
    SetWay(places, WayHere() + tag + "|" + GetCurrentScreen(onlyName));
    return places;
}

// Reports the starter pack, an offer at the end of the lessons, whatever currency it costs.
void TellStarterPack(const StoreDataItem& item, const char* status) {
    auto isIt = [&item](const Ptr<StoreDataItem>& part) { return part->m_ItemID == item.m_ItemID; };
    for (const auto& offer : OfferWarehouse::Instance().m_IngameOfferCollection->m_IngameOfferItemList)
        if (offer->m_OfferPlacement == eIngameOfferPlacement::FTUE_END && !item.m_OfferTag.empty() &&
            std::ranges::any_of(offer->m_lstStoreDataItem, isIt))
            return Send("FTUE", {{0, "StarterPack"}, {1, status}, {8, GetXPLevel()}});
}

void StoreTabButtonClicks(std::string_view section) {
    Places places({{0, ShownSection(section)}, {6, GetXPLevel()}}, Places::Record);
    SetWay(places, WayHere());
    Send("Store", places);
}

// Reports that the player opens or closes the popup that explains a product, or offers a choice of two.
void OnItemAttemptPurchase(const std::vector<Ptr<StoreDataItem>>& shown, bool isClosed) {
    if (shown.empty()) return;
    const StoreDataItem& item = *shown.front();
    const std::string product = shown.size() > 1 ? Bars(item.m_ItemID, shown[1]->m_ItemID) : item.m_ItemID;
    if (isClosed) TellStarterPack(item, "Close");
    Offer offer = OfferOf(item);
    if (IsSubscription(offer) && SubscriptionOf(item)) return;
    Places places = Entry(offer, product, false);
    places.Set(2, isClosed ? "Close" : "");
    if (IsSubscription(offer)) places.Set(9, Bars(product, offer.tag));
    Send(offer.event, places);
}

void OnLootcase_Reward_Viewed(const StoreDataItem& item) {
    Places places({{0, item.m_ItemID}, {6, GetXPLevel()}}, Places::Record);
    SetWay(places, WayHere());
    Send(IsOfMoment(OfferOf(item)) ? "InGameOffer" : "Store", places);
}

enum class Sale { Game, Bundle, Real };  // bought with the game's money, as part of a pack, or with real money

bool IsNamedIn(Sale sale, eItemCategory category) {
    using I = eItemCategory;
    if (category == I::CONTAINER) return sale == Sale::Real;
    if (category == I::SEASON_PASS || category == I::GACHA_REROLL) return sale != Sale::Real;
    return category == I::ITEM_BUNDLE || IsNamed(category);
}

// The name of a bought item. If the player has chosen one of several products, it is the chosen one.
std::string WhatIs(const ItemInfo& item, Sale sale) {
    using I = eItemCategory;
    if (!IsNamedIn(sale, item.Item)) return {};
    std::string name = GetItemNames(item.Item, item.Subtype1, item.Subtype2);
    switch (item.Item) {
        case I::CHARACTERS:
            return GetCharacterInfo(
                PlayerData::Instance->GetOwnedCharacterDetails(eCharacterNames(item.Subtype1), eRarity(item.Subtype2))
                    .Get());
        case I::CHAR_LEVELUP_MATERIAL:
        case I::CHAR_RANKUP_MATERIAL:
            return sale == Sale::Game ? name : Bars(item.Item, name);
        case I::CONTAINER:
            return Value(eBundleCollectionType(item.Value)).Text();
        case I::GACHA_REROLL:
            return Value(item.Item).Text();
        default:
            return IsMaterial(item.Item) ? Bars(item.Item, name) : name;
    }
}

std::string StrengthOf(const ItemInfo& item) {
    if (item.Item == eItemCategory::HEAL_REVIVE_KIT) return std::to_string(item.Value);
    auto boost = item.Item == eItemCategory::BOOSTS ? BoostCollection::GetBoostByKey(eBoostID(item.Subtype1)) : nullptr;
    return boost ? NumberText(boost->m_Param1) : "";
}

std::string OwnedOf(const ItemInfo& item, Sale sale) {
    using I = eItemCategory;
    if (item.IsRobot()) {
        auto owned = PlayerData::Instance->GetOwnedCharacter(eCharacterNames(item.Subtype1), eRarity(item.Subtype2));
        return owned && owned->Quantity() > 1 ? "Owned" : "UnOwned";
    }
    static constexpr I always[] = {I::CHAR_LEVELUP_MATERIAL, I::CHAR_RANKUP_MATERIAL, I::HEAL_REVIVE_KIT, I::BOOSTS,
                                   I::ENERGY_REFILLS};
    bool isCounted =
        std::ranges::count(always, item.Item) || (sale != Sale::Real && item.Item == I::GACHA_REROLL) ||
        (sale != Sale::Game && (IsMaterial(item.Item) || item.Item == I::AUTO_WIN_TICKET || item.Item == I::XP));
    return isCounted ? std::to_string(GetItemQuantity(item)) : "";
}

void SendBought(const std::string& event, Places places, const ItemInfo& item, int count) {
    if (!item.IsMoney()) return Send(event, places);
    Send(event, places.Set(25, "Source"), Source(eCurrency(item.Subtype1), count));
}

// For a limited offer, the seconds that it is still available. For a subscription, which one it is.
std::string TimeOf(const Offer& offer, const StoreDataItem& item) {
    if (IsOfMoment(offer)) return offer.tag == Banner ? "" : std::to_string(item.GetState().secondsLeft);
    if (!IsSubscription(offer)) return "";
    const SavedSubscription* saved = SubscriptionOf(item);
    return Bars(saved ? fmt::format("{}_{}", saved->productId, saved->purchasedTimeInSec) : "", offer.tag);
}

Places Bought(const Offer& offer, const std::string& product, const ItemInfo& item, int count, Sale sale) {
    return Entry(offer, product, true)
        .Set(2, "Successful")
        .Set(3, WhatIs(item, sale))
        .Set(4, count)
        .Set(5, sale == Sale::Bundle ? "" : StrengthOf(item))
        .Set(7, OwnedOf(item, sale));
}

void OnBundle(const Offer& offer, const StoreDataItem& item, const ItemInfo& bought) {
    bool isChoice = bought.Item == eItemCategory::CONTAINER;
    if (!isChoice && bought.Item != eItemCategory::ITEM_BUNDLE) return;
    int type = isChoice ? bought.Value : bought.Subtype1;
    auto pack = Warehouse::Instance().BundleCollection->GetBundlePack(type);
    if (!pack) return;
    // The contents of a chosen pack are reported as bought in the store, wherever the choice was offered.
    const Offer seen = isChoice ? Offer{"Store", offer.tag, ""} : offer;
    for (const auto& part : pack->GetBundleItemList()) {
        Places places = Bought(seen, item.m_ItemID, ItemInfo(*part), part->m_quantity, Sale::Bundle);
        places.Set(5, isChoice ? Value(eBundleCollectionType(type)) : "").Set(9, TimeOf(seen, item));
        SendBought(seen.event, places, ItemInfo(*part), part->m_quantity);
    }
}

void On_BonusReward(const Offer& offer, const StoreDataItem& item) {
    TellStarterPack(item, "Bought");
    if (!item.IsValidBonusReward()) return;
    for (const RewardItem& bonus : item.bonusRewardList)
        Send(IsOfMoment(offer) ? "InGame_Offers_Bonus_Reward" : "Store_Bonus_Reward",
             {{0, item.m_ItemID},
              {1, bonus.m_ItemCategory},
              {2, GetSubTypeName(1, bonus.m_ItemCategory, bonus.m_subType1, bonus.m_subType2)},
              {3, GetSubTypeName(2, bonus.m_ItemCategory, bonus.m_subType1, bonus.m_subType2)},
              {4, PanelMenuItemObject::GetTitle(ItemInfo(bonus))},
              {5, bonus.m_quantity}});
}

// Whether the popup with this name is open, even behind another one.
bool IsOpen(std::string_view name) {
    return PopupManager::Instance && std::ranges::any_of(PopupManager::Instance->Queue(), [name](auto& popup) {
               return popup && popup->Object().name == name;
           });
}

// Reports help that was bought where it is needed, and not in the store. Returns true if this was the case.
bool OnBoughtOnTheWay(const StorePurchase& purchase) {
    using I = eItemCategory;
    const ItemInfo& item = purchase.info;
    bool isGift = purchase.price.Type == eCurrency::Reward;
    // The amount that was really paid for all units.
    Money money = isGift ? Money() : Sink(purchase.price.Type, std::int64_t(purchase.price.Amount));
    const bool isEnergy = item.Item == I::ENERGY_REFILLS;
    const bool isOnTheWay =
        (isEnergy && IsOpen("PanelPopupEnergyInfo")) || (item.Item == I::BOOSTS && IsOpen("PanelPopupRepair"));
    if (UIManager::StateMenu() == UIManager::MenuState::STORE && !isOnTheWay) return false;
    if (isEnergy)
        Send("Energy_Recharge",
             {{0, "Recharge"},
              {1, PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT)->m_EnergyLevel},
              {3, eEnergyRefillsTypes(item.Subtype1)},
              {4, purchase.order.count},
              {6, GetXPLevel()}},
             money);
    if (item.Item != I::HEAL_REVIVE_KIT && item.Item != I::BOOSTS && item.Item != I::VERSUS_BOOST) return isEnergy;
    bool isKit = item.Item == I::HEAL_REVIVE_KIT;
    bool isRevive = isKit && HealthReviveKitCollection::GetHealKitRevive(eHealKitType(item.Subtype1));
    int bought =
        purchase.goods.empty() ? purchase.order.count : purchase.goods[0].m_quantity;  // a pack may hold several units
    Send(!isKit     ? "Boost"
         : isRevive ? "Revive"
                    : "Heal",
         {{1, "Buy"},
          {2, Bars(GetSourceScreen(true), GetModePlace())},
          {3, GetItemNames(item.Item, item.Subtype1, -1)},
          {4, Bars(std::max(0, PlayerData::Instance->m_PlayerInventory->Count(item) - bought), bought)},
          {6, GetXPLevel()}},
         money);
    return true;
}

void On_ItemPurchasedGameCurrency(const StorePurchase& purchase) {
    const StoreDataItem& item = *purchase.order.item;
    Offer offer = OfferOf(item);
    OnBundle(offer, item, purchase.info);
    On_BonusReward(offer, item);
    if (OnBoughtOnTheWay(purchase) && offer.event == "Store") return;
    Places places =
        Bought(offer, item.m_ItemID, purchase.info, purchase.order.count * purchase.info.Quantity, Sale::Game);
    places.Set(9, item.GetItemDiscount()).Set(25, "Sink");
    Send(offer.event, places, Sink(purchase.price.Type, std::int64_t(purchase.price.Amount)));
}

std::optional<PurchaseDetails> refusal;  // the platform store's latest refusal

void TellReceipt(const Offer& offer, const StoreDataItem& item, const ItemInfo& info, const char* status) {
    int quantity = item.m_StoreItemRef ? item.m_StoreItemRef->quantity : 0;
    Places places({{0, offer.section.empty() ? GetCurrentScreen(true) : offer.section},
                   {1, item.m_ItemID},
                   {2, status},
                   {3, IAPManager::Instance().GetIAPPriceInUSD(item.m_ItemID)},
                   {4, quantity ? item.m_QtyBonus * 100 / quantity : 0},
                   {5, item.IsContainer() ? Value(eBundleCollectionType(info.Value)) : ""},
                   {6, GetXPLevel()}});
    Send(offer.event, places, {eCurrency::InApp, ""});
}

void On_ItemPurchasedGameIAP(const StoreDataItem& item, int count, int choice) {
    Offer offer = OfferOf(item);
    const PlayerData& player = *PlayerData::Instance;
    ItemInfo bought = item.Info(choice);
    OnBundle(offer, item, bought);
    On_BonusReward(offer, item);
    TellReceipt(offer, item, bought, "Succesful_Receipt");
    bought.Quantity = count * item.GetQuantity();
    Places places = Bought(offer, item.m_ItemID, bought, bought.Quantity, Sale::Real);
    SendBought(offer.event, places.Set(9, TimeOf(offer, item)), bought, bought.Quantity);
    Send("Transaction_History", {{0, GetXPLevel()},
                                 {1, player.m_sessionCount},
                                 {2, player.m_lastSpentIAPDate},
                                 {3, item.m_ItemID},
                                 {4, IAPManager::Instance().GetIAPPriceWithLocalCurrency(item.m_ItemID)},
                                 {5, player.m_totalAmountSpent},
                                 {6, GetModeStatus()},
                                 {7, Money::BalanceOf(eCurrency::Cash)},
                                 {8, Money::BalanceOf(eCurrency::Gold)}});
}

void On_ItemPurchasedFailed(const StorePurchase& purchase) {
    const bool isReal = purchase.price.Type == eCurrency::InApp;
    const auto why = std::exchange(refusal, std::nullopt);
    if (!purchase.order.item || (isReal && !why)) return;  // the platform's store was never asked
    const StoreDataItem& item = *purchase.order.item;
    Offer offer = OfferOf(item);
    TellStarterPack(item, "Failed");
    if (isReal) TellReceipt(offer, item, purchase.info, "Unsuccessful_Receipt");
    Places places = Entry(offer, item.m_ItemID, false);
    places.Set(2, "UnSuccessful").Set(6, "");
    if (isReal) places.Set(3, why->errorMsg).Set(4, why->errCode);
    if (IsSubscription(offer)) places.Set(9, Bars(item.m_ItemID, offer.tag));
    Send(offer.event, places);
}

void OnHelpOffer(const PanelPopupUpgradeOffer& popup, PopupButtonClick answer) {
    bool isTitle = popup.Object().name == "PanelPopupTitleOffer",
         isBought = answer == PopupButtonClick::RightButtonClick;
    std::string event = isTitle ? "Title_Match_Offer" : "Upgrade_Offer_On_Loss";
    const UpgradeOfferItem& offer = popup.Offered();
    if (isBought)
        for (const RewardItem& reward : offer.RewardsItemList) {
            Offer seen{event, "", GetCurrentScreen()};
            SendBought(event, Bought(seen, "", ItemInfo(reward), reward.m_quantity, Sale::Bundle), ItemInfo(reward),
                       reward.m_quantity);
        }
    bool goesOn = isTitle && answer == PopupButtonClick::LeftButtonClick,
         lacksGold = answer == PopupButtonClick::CenterButtonClick;
    Send(event,
         {{0, GetCurrentScreen()},
          {2, isBought    ? "Successful"
              : goesOn    ? "Continue"
              : lacksGold ? "UnSuccessful"
                          : "Close"},
          {6, GetXPLevel()},
          {8, GetSourceScreen() + "|" + GetCurrentScreen(true)}},
         isBought ? Sink(eCurrency::Gold, offer.CostTotal) : Money{});
}

void OnSpecialCurrencyConversion(eCurrency currency, const SpecialCurrencyManager::Slot& slot) {
    // Many special currencies share two wallets, so the report names the currency by its own number.
    SendText("Special_Currency_Conv_From",
             Places{{0, slot.convertedName}, {1, slot.startTime}, {2, slot.endTime}, {10, "Sink"}}.Text(),
             {eCurrency(slot.currencyId), slot.oldAmt, "", Money::BalanceOf(currency)});
    Send("Special_Currency_Conv_To", {{0, slot.currencyId}, {1, slot.oldAmt}, {2, slot.convertedName}},
         Source(slot.convertedCurrency, slot.convertedAmt));
}

std::vector<Ptr<StoreDataItem>> seen;

void Explain(std::vector<Ptr<StoreDataItem>> items) {
    seen = std::move(items);
    OnItemAttemptPurchase(seen, false);
}

const Topic store([] {
    engine::OnReset([] { seen.clear(), featured.clear(), onBanner.clear(); });
    When(PanelMenuHomeEvents::OnFeedOpened, [](const Ptr<UIFeed>& feed) {
        const bool isRobot = feed->category == UIFeedCategory::FEATURE && feed->navigate == UIFeedNavigation::NONE;
        featured = isRobot ? feed->packname : "", onBanner = isRobot ? "" : feed->packname;
    });
    When(QVBillingClient::onPurchaseComplete, [](const PurchaseDetails& purchase) {
        if (!purchase.isPurchased) refusal = purchase;
    });
    When(MenuEvents::OnPageShown, [](std::string_view screen, std::string_view page) {
        // If a link opens a product, the page that the store has shown before appears for one frame. It must not be
        // reported.
        auto tell = [page = std::string(page)] {
            if (page == GetPage("STORE")) StoreTabButtonClicks(page);
        };
        if (screen == "STORE") MainThread::Post(tell);
    });
    When(PanelMenuStoreEvents::OnStoreAttemptInfoEvent, [](const Ptr<StoreDataItem>& item, bool, auto&&) {
        if (item) Explain({item});
    });
    When(PanelMenuStoreEvents::OnStoreBundleChoiceEvent,
         [](const Ptr<StoreDataItem>& one, const Ptr<StoreDataItem>& other, auto&&) {
             if (one && other) Explain({one, other});
         });
    When(PanelMenuLootEvents::OnLootChancesShownEvent, [](GachaType type) {
        const bool isOpen = IsOpen("PanelPopupStoreItemInfo") || IsOpen("PanelPopupStoreBundleInfo") ||
                            IsOpen("PanelPopupStoreBundleChoice");
        const bool isSeen = isOpen && !seen.empty() && seen.front()->GetItemMatch(eItemCategory::GACHA, Number(type));
        auto item = isSeen ? seen.front()
                           : StoreDataManager::Instance->GetStoreDataItem(ItemInfo(eItemCategory::GACHA, Number(type)));
        if (item) OnLootcase_Reward_Viewed(*item);
    });
    When(MenuEvents::OnPopupAnswered, [](const PopUpBase& popup, PopupButtonClick answer) {
        if (auto* offer = dynamic_cast<const PanelPopupUpgradeOffer*>(&popup)) OnHelpOffer(*offer, answer);
        if (!popup.Object().name.starts_with("PanelPopupStore")) return;
        const auto shown = std::exchange(seen, {});
        if (answer == PopupButtonClick::CloseButtonClick) OnItemAttemptPurchase(shown, true);
    });
    When(EconomyEvents::OnPurchase, [](const StorePurchase& purchase) {
        bool isReal = purchase.price.Type == eCurrency::InApp;
        if (!purchase.Bought()) On_ItemPurchasedFailed(purchase);
        else if (!isReal) On_ItemPurchasedGameCurrency(purchase);
    });
    // A purchase with real money is reported when the player gets the goods, which may be at a later start of the game.
    When(PanelMenuStoreEvents::OnStoreItemPurchaseSuccessEvent,
         [](const Ptr<StoreDataItem>& item, int count, int choice) {
             if (item->GetItemCost(false).Type == eCurrency::InApp) On_ItemPurchasedGameIAP(*item, count, choice);
         });
    When(SpecialCurrencyManager::OnConverted, OnSpecialCurrencyConversion);
});

}  // namespace
}  // namespace QVA
