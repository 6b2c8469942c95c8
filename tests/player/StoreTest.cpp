#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>

#include "Test.h"
#include "alliance/economy/DonationRequestData.h"
#include "config/GameSwitches.h"
#include "config/GameVariableAPI.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/BoostTypes.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/Theme.h"
#include "platform/internet/Online.h"
#include "player/MaterialNeed.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/SquadUpgrade.h"
#include "player/TutorialProgressionData.h"
#include "player/items/Boosts.h"
#include "player/items/Gacha.h"
#include "player/items/HealReviveKits.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/SeasonPass.h"
#include "player/items/UpgradeMaterials.h"
#include "player/items/Warehouse.h"
#include "player/items/XpLevels.h"
#include "player/offers/OfferManager.h"
#include "player/offers/OfferRules.h"
#include "player/offers/OfferSaveData.h"
#include "player/offers/OfferWarehouse.h"
#include "player/offers/UpgradeOffer.h"
#include "player/pricing/PricingPlugin.h"
#include "player/store/BundleCollection.h"
#include "player/store/IncrementalPricing.h"
#include "player/store/StoreDataManager.h"
#include "player/store/StoreDataProgression.h"
#include "player/store/StoreSubscriptionSaveData.h"
#include "progression/PlayerProgressionData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "robots/CharacterRank.h"
#include "screens/items/ItemLook.h"
#include "screens/store/StoreLook.h"
#include "shop/IAPManager.h"
#include "shop/ItemShop.h"
#include "shop/StorePurchase.h"
#include "shop/Subscriptions.h"
#include "shop/adverts/AdMonetizationVariables.h"
#include "ui/events/PanelMenuStoreEvents.h"

namespace {

using Result = StorePurchase::Result;
constexpr std::int64_t Day = 86400, Monday = 4 * Day;  // the fifth day of 1970

// A player with the shipped store, on a Monday at noon.
class Store : public testing::Test {
protected:
    Store() {
        At(Monday + Day / 2);
        Random::Game.Seed(3);
        PricingPlugin::Instance().UseShipped();
        Start();
    }
    ~Store() override { GameClock::SetTest(0); }

    void Start() {
        player.reset(), progress.reset();
        player.emplace(), progress.emplace();
        player->InitialiazeTeamSystem();
        player->m_wallet->Initialize();
        player->m_intallDate = std::to_string(Monday);
        progress->m_tutorial->SetTutorialCompleteAll();
        store.Initialize();
    }
    // The developers' switches, with the values that the game is shipped with.
    struct ShippedSwitches : GameSwitches {
        ShippedSwitches() { switches_ = this; }
        ~ShippedSwitches() { switches_ = nullptr; }
    };
    std::optional<ShippedSwitches> switches;
    void LoadVariables() {
        bool ready = false;
        GameVariableAPI::Initialize(
            "English", false, [&] { ready = true; }, false);
        ASSERT_TRUE(RunUntil([&] { return ready; }, 20));
        switches.emplace();
    }
    void At(std::int64_t time) { GameClock::SetTest(now = time); }
    void Give(std::int64_t cash, std::int64_t gold) {
        player->m_wallet->m_Currencies[eCurrency::Cash] = cash, player->m_wallet->m_Currencies[eCurrency::Gold] = gold;
    }
    // A product with these fields of the catalogue and of the price sheet. If the catalogue names no other item, it is
    // a repair kit.
    Ptr<StoreDataItem> Product(const char* catalogue, const char* prices) {
        auto item = Make<StoreDataItem>();
        item->m_ItemCategory = eItemCategory::HEAL_REVIVE_KIT;
        item->m_ItemID = "kit";
        EXPECT_TRUE(ReadJson(catalogue, *item));
        item->m_StoreItemRef = Make<PricingItem>();
        item->m_StoreItemRef->isOnSell = true;
        EXPECT_TRUE(ReadJson(prices, *item->m_StoreItemRef));
        StoreDataManager::SetParam1Parameters(*item);
        StoreDataManager::SetParam2Parameters(*item);
        return item;
    }
    static Result Buy(const Ptr<StoreDataItem>& item, int count = 1) {
        Result result = Result::BUSY;
        StorePurchase::Attempt({item, count}, [&](const StorePurchase& purchase) { result = purchase.result; });
        return result;
    }
    int Kits() const {
        return player->m_PlayerInventory->Count({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT});
    }

    std::int64_t now = 0;
    std::optional<PlayerData> player;
    std::optional<PlayerProgressionData> progress;
    StoreDataManager store;
};

// ---- Tests of the products ----

// How much cash the player gets on average if he turns all that this item gives into cash.
double SellingValue(const ItemInfo& info, double count);

double CaseValue(GachaType type) {
    static std::map<GachaType, double> known;
    auto [at, isNew] = known.emplace(type, 0);
    constexpr int draws = 4000;
    ItemInventory drawing;
    Ptr<Gacha> gacha = Warehouse::Instance().MyGachaWarehouse->GetGachaReference(type);
    for (int i = 0; isNew && i < draws; ++i)
        if (LootRoll roll = drawing.ProcessGacha(*gacha, -1, {}))
            at->second += SellingValue(ItemInfo(*roll.item), roll.item->m_quantity) / draws;
    return at->second;
}

double BundleValue(int bundle) {
    double value = 0;
    for (const Ptr<GachaItem>& item : Warehouse::Instance().BundleCollection->GetBundlePack(bundle)->m_BundleItems)
        value += SellingValue(ItemInfo(*item), item->m_quantity);
    return value;
}

double SellingValue(const ItemInfo& info, double count) {
    switch (info.Item) {
        case eItemCategory::CURRENCY:
            return count * (eCurrency(info.Subtype1) == eCurrency::Gold ? 200 : 1);
        case eItemCategory::CHAR_LEVELUP_MATERIAL:
        case eItemCategory::CHAR_RANKUP_MATERIAL:
        case eItemCategory::HEAL_REVIVE_KIT:
        case eItemCategory::BOOSTS:
        case eItemCategory::ENERGY_REFILLS:
            return count * ItemFamily::Find(info)->m_SellingCost;
        case eItemCategory::GACHA:
            return count * CaseValue(GachaType(info.Subtype1));
        case eItemCategory::ITEM_BUNDLE:
            return count * BundleValue(info.Subtype1);
        default:
            return 0;  // robots, passes and the like can't be sold
    }
}

// Each product must have a price, a name, a picture and a text. Buying a product and selling its content must not earn
// the player anything.
TEST_F(Store, EveryProductIsCompleteAndCannotBeResoldAtAProfit) {
    std::vector<Ptr<StoreDataItem>> goods;
    store.ForEachItem([&](const auto& item) { goods.push_back(item); });
    for (const auto& offer : OfferWarehouse::Instance().m_DailyOfferCollection->m_StoreDailyOfferItemList)
        goods.push_back(offer->m_StoreDataItem);
    for (const auto& offer : OfferWarehouse::Instance().m_IngameOfferCollection->m_IngameOfferItemList)
        goods.insert(goods.end(), offer->m_lstStoreDataItem.begin(), offer->m_lstStoreDataItem.end());
    // Some boosts have their price in the catalogue instead of the price sheet.
    const auto boosts = Warehouse::All<BoostBase>();
    EXPECT_EQ(goods.size(),
              PricingPlugin::Instance().Sheet()->items.size() +
                  std::size_t(std::ranges::count_if(boosts, [](auto& one) { return one->m_Price.Valid(); })))
        << "the price sheet has a price without a product";

    const auto& groups = Warehouse::Instance().m_IncrementalPricing->m_PriceTierLst;
    double cashPerGold = double(GameVariables::Instance().PlayerWallet.GoldToCash);
    for (const Ptr<StoreDataItem>& item : goods) {
        SCOPED_TRACE(item->m_ItemID);
        StoreDataManager::BindPrices(*item);
        if (item->m_AdOnlyItem) continue;  // paid with a sponsor's film
        ASSERT_TRUE(item->m_StoreItemRef);
        // Whether the product costs real money. The amount is only known with a connection to the platform's store.
        bool isForMoney = item->m_StoreItemRef->GetPrice(eCurrency::InApp) > 0;
        Currency cost = item->GetItemCost(true);
        ASSERT_TRUE(isForMoney ? cost.Type == eCurrency::InApp
                               : cost.Type == eCurrency::Reward || Currencies::Has(cost.Type));

        ItemInfo info(*item);
        bool isPack = info.Item == eItemCategory::ITEM_BUNDLE;
        bool isChoice = !item->containerBundleList.empty() || !item->containerBundleImageList.empty();
        EXPECT_TRUE(!(isPack || isChoice) || !item->PackName.empty());
        bool named = isChoice ? Localization::Has(item->PackName)
                     : isPack ? bool(Warehouse::Instance().BundleCollection->GetBundlePack(info.Subtype1))
                              : !ItemLook::GetTitle(info).empty();
        EXPECT_TRUE(named);
        for (const std::string& key : {item->PackName, item->PackName + (isPack ? "_Description" : "")})
            EXPECT_TRUE(key.empty() || Localization::Has(key)) << key;
        std::string icon = item->m_Icon.empty() ? ItemLook::GetIcon(info) : item->m_Icon;
        bool hasPortrait = info.IsRobot();
        EXPECT_TRUE(hasPortrait || (icon != "Check" && Theme::HasSprite(icon))) << icon;
        EXPECT_TRUE(item->m_incrementalPriceGroup.empty() ||
                    std::ranges::count(groups, item->m_incrementalPriceGroup, &PriceTier::TierName));

        if (isForMoney) continue;
        double paid = cost.Amount * (cost.Type == eCurrency::Gold ? cashPerGold : 1);
        double value = SellingValue(info, item->GetQuantity());
        bool gift = cost.Type == eCurrency::Reward;  // free, but only once
        // Other currencies can only be won in the game, so products for them can't turn money into more money.
        bool isWon = cost.Type != eCurrency::Gold && cost.Type != eCurrency::Cash && cost.Type != eCurrency::MatchChips;
        EXPECT_TRUE(gift ? item->m_PurchaseLimitCount == 1 : isWon || value <= paid) << value << " for " << paid;
        // Energy must not cost less than the gold that it brings in fights.
        EXPECT_TRUE(gift || info.Item != eItemCategory::ENERGY_REFILLS || cost.Amount >= 12);
    }
}

// Sections and groups must have names, and each day of the week must have a free product.
TEST_F(Store, EachDayEverySectionHasProductsAndOneProductIsFree) {
    for (const StoreSection& section : store.m_StoreData.m_StoreSectionList) {
        EXPECT_TRUE(Localization::Has(section.m_StoreSectionID)) << section.m_StoreSectionID;
        for (const StoreSectionGroup& group : section.m_StoreSectionGroup)
            EXPECT_TRUE(Localization::Has(group.m_StoreGroupID)) << group.m_StoreGroupID;
    }
    LoadVariables();
    for (int day = 0; day < 7; ++day) {
        At(Monday + day * Day + Day / 2);
        int gifts = 0;
        store.ForEachItem(
            [&](const auto& item) { gifts += item->GetItemValid() && item->GetItemCost().Type == eCurrency::Reward; });
        EXPECT_EQ(gifts, 1) << day;
        EXPECT_TRUE(OfferManager::Instance().GetDailyOffer()) << day;
        for (std::size_t i = 0; i < store.m_StoreData.m_StoreSectionList.size(); ++i)
            EXPECT_TRUE(store.GetStoreSectionValid(int(i))) << i << " on day " << day;
    }
}

// ---- Tests: when, for whom and at what price a product is sold ----

TEST_F(Store, TimersDecideWhenAProductIsVisibleSoldAndDiscounted) {
    struct {
        const char* what;
        const char* extra1;  // {S}: ten seconds ago, {E}: in an hour, {F}: in two hours, {R}: the release
        std::int64_t release;
        bool visible, purchasable, discount, bonus;
        std::int64_t left;
    } cases[] = {
        {"no timer", "-1;NO;NONE;;;50", -1, true, true, true, true, 0},
        {"released later", "{R};NO;NONE;;;0", 90, true, false, true, false, 90},
        {"in its window", "-1;NO;VISIBILITY;{S};{E};0", -1, true, true, true, false, 3600},
        {"before its window", "-1;NO;VISIBILITY;{E};{F};0", -1, false, false, true, false, 0},
        {"after its window", "-1;NO;VISIBILITY;5;{S};0", -1, false, false, true, false, 0},
        {"discount is over", "-1;NO;PRICE_DISCOUNT;5;{S};7", -1, true, true, false, true, 0},
        {"a timer for a bonus of 0", "-1;NO;QUANTITY_BONUS;{S};{E};", -1, true, true, true, false, 3600},
        {"bonus before the release", "{R};NO;QUANTITY_BONUS;{S};{E};7", 60, true, false, true, true, 3600},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.what);
        std::string extra = c.extra1;
        for (auto [mark, time] :
             {std::pair("{S}", now - 10), {"{E}", now + 3600}, {"{F}", now + 7200}, {"{R}", now + c.release}})
            extra = engine::Replace(extra, mark, std::to_string(time));
        Ptr<StoreDataItem> item = Product(
            "{}", fmt::format(R"({{"isDiscounted": true, "discountAmount": "20", "currencies": "{{\"gold\": 250}}",
                                 "extras": {{"Extra_1": "{}"}}}})",
                              extra)
                      .c_str());
        StoreItemState state = item->GetState();
        EXPECT_EQ(state.m_bIsProductVisble, c.visible);
        EXPECT_EQ(state.m_bIsPurschaseEnabled, c.purchasable);
        EXPECT_EQ(state.m_bPriceDiscountActive, c.discount);
        EXPECT_EQ(state.m_bQtyBonusActive, c.bonus);
        EXPECT_EQ(state.secondsLeft, c.left);
        EXPECT_EQ(item->GetItemValid(), c.visible);
        EXPECT_EQ(item->GetItemCost(true).Amount, c.discount ? 200 : 250);
    }
}

TEST_F(Store, FractionsOfACoinAreAddedBeforeRoundingDown) {
    const char* halved = R"({"isDiscounted": true, "discountAmount": "50", "currencies": {"GOLD": 25}})";
    for (auto [count, paid] : {std::pair(1, 12), {2, 25}, {3, 37}})
        EXPECT_EQ(Product("{}", halved)->GetTotalCost(count).Amount, paid) << count;
}

TEST_F(Store, ProductsAreOnlyShownToPlayersWhoMeetTheirConditions) {
    struct {
        const char* catalogue;
        bool valid;
    } cases[] = {
        {R"({})", true},
        {R"({"m_HideItem": true})", false},
        {R"({"m_ItemCategory": "ITEM_BUNDLE", "m_subType1": 67})", true},
        {R"({"m_ItemCategory": "ITEM_BUNDLE", "m_subType1": 9999})", false},  // an unknown bundle
        {R"({"m_PurchaseEligibleMinXpLevel": 10})", false},
        {R"({"m_PurchaseEligibleMinXpLevel": 10, "m_forceDisplay_minXP": true})", true},
        {R"({"m_PurchaseEligibleMaxXpLevel": 0})", false},
        {R"({"m_InstallDaysMin": 1})", false},
        {R"({"m_playerSpenderType": "PU"})", false},
        {R"({"m_playerSpenderType": "NPU"})", true},
        {R"({"m_charRarity": "STAR_1"})", false},
        {R"({"m_charRarity": "STAR_4"})", true},
        {R"({"countryTierList": [1, 2]})", false},
        {R"({"m_dayOfWeek": "Monday"})", true},
        {R"({"m_dayOfWeek": "Tuesday"})", false},
        {R"({"m_AdOnlyItem": true, "m_IsAvailableOnAds": true})", false},
    };
    player->AddedCharactersToOwnedList(eCharacterNames::UNIT_K7R, eRarity::STAR_1, 1);
    for (auto& c : cases)
        EXPECT_EQ(Product(c.catalogue, R"({"currencies": {"CASH": 5}})")->GetItemValid(), c.valid) << c.catalogue;

    EXPECT_FALSE(Product("{}", R"({"currencies": {"IAP": 1}})")->GetItemValid())
        << "without a platform's store, nothing is sold for real money";
    EXPECT_FALSE(Product("{}", R"({"currencies": {"CASH": 0}})")->GetItemValid())
        << "a product without a price must be hidden";

    // The store's day begins at six in the morning. Products for one day of the week return a week later.
    Ptr<StoreDataItem> onMonday = Product(R"({"m_dayOfWeek": "Monday"})", R"({"currencies": {"CASH": 5}})");
    for (int week = 0; week < 3; ++week) {
        At(Monday + 7 * Day * week + Day + 5 * 3600);  // Tuesday at five in the morning
        EXPECT_EQ(onMonday->GetState().secondsLeft, 3600);
        At(now + 3600);
        EXPECT_FALSE(onMonday->GetItemValid());
    }
}

TEST_F(Store, ExperienceBoostsAreNotOfferedAtTheHighestLevel) {
    auto isUseless = [](const ItemInfo& item) {
        return item.Item == eItemCategory::BOOSTS &&
               BoostCollection::GetBoostByKey(eBoostID(item.Subtype1))->m_eBoostType == eBoostType::XP_BOOST;
    };
    player->m_XpLevels->Initialize();
    const int highest = player->m_XpLevels->GetXpLevelMax();
    for (int level : {highest - 1, highest}) {
        player->m_XpLevels->m_CurrentXpLevel = level;
        int sold = 0, drawn = 0;
        for (int day = 0; day < 7; ++day) {
            At(Monday + day * Day + Day / 2);
            store.ForEachItem([&](auto& item) { sold += item->GetItemValid() && isUseless(ItemInfo(*item)); });
        }
        for (auto& pool : Warehouse::Instance().MyGachaWarehouse->m_GachaPoolCollectionList)
            for (auto& item : GachaItem::ForLevel(pool.m_GachaItem, level)) drawn += isUseless(ItemInfo(*item));
        EXPECT_EQ(sold > 0, level < highest);
        EXPECT_EQ(drawn > 0, level < highest);
    }
    // Bundles have the same content at all levels. So they must not contain an experience boost, which is useless at
    // the highest level.
    for (auto& bundle : Warehouse::Instance().BundleCollection->m_BundlePackCollectionList)
        for (auto& item : bundle->m_BundleItems) EXPECT_FALSE(isUseless(ItemInfo(*item))) << bundle->m_ItemKey;
}

TEST_F(Store, AnUnreadableFieldOfAProductLeavesItsOtherFieldsIntact) {
    ExpectError("\"soon\" is not understood");
    Ptr<StoreDataItem> item = Product(
        "{}",
        R"({"currencies": {"CASH": 5}, "extras": {"Extra_1": "soon;YES;NONE;;;;HOT;3;;;;;;24", "Extra_2": "PU;10;0"}})");
    EXPECT_TRUE(item->m_IsFeatured);
    EXPECT_EQ(item->m_CustomTag, "HOT");
    EXPECT_EQ(item->m_PurchaseLimitCount, 3);
    EXPECT_EQ(item->m_PurchaseLimitDurationHrs, 24);
    EXPECT_EQ(item->m_playerSpenderType, ePlayerSpendingType::PU);
}

TEST_F(Store, AnEmptyFieldInThePriceSheetRemovesTheCataloguesValue) {
    const char* limited = R"({"m_PurchaseLimitCount": 5, "m_PurchaseEligibleMinXpLevel": 9, "m_IsFeatured": true})";
    Ptr<StoreDataItem> lifted = Product(limited, R"({"extras": {"Extra_1": "-1;;NONE;;;;;;;;;;;;"}})");
    EXPECT_EQ(lifted->m_PurchaseLimitCount, -1);
    EXPECT_EQ(lifted->m_PurchaseEligibleMinXpLevel, -1);
    EXPECT_FALSE(lifted->m_IsFeatured);
    EXPECT_EQ(Product(limited, R"({"extras": {"Extra_1": "-1"}})")->m_PurchaseLimitCount, 5)
        << "a missing field must leave the value as it is";
}

// A kit gets dearer with each one that the player buys. Even the tenth of a smaller size must cost less than the first
// of the next size.
TEST_F(Store, ALargerKitNeverCostsLessThanASmallerOne) {
    constexpr int kinds = 4;  // number of sizes of each kind of kit
    for (int first = 0; first < Number(eHealKitType::MAX_COUNT); first += kinds)
        for (int size = 1; size < kinds; ++size) {
            auto price = [&](int type, int bought) {
                Ptr<StoreDataItem> kit;
                store.ForEachItem([&](const auto& item) {
                    ItemInfo sold(*item);
                    if (sold.Item == eItemCategory::HEAL_REVIVE_KIT && sold.Subtype1 == type) kit = item;
                });
                StoreDataManager::BindPrices(*kit);
                return Warehouse::Instance().m_IncrementalPricing->GetIncrementalCost(
                    kit->m_incrementalPriceGroup, bought, 1, kit->GetItemCost(true).Amount);
            };
            EXPECT_LT(price(first + size - 1, 9), price(first + size, 0)) << NameOf(eHealKitType(first + size));
        }
}

TEST(Pricing, ThePriceRisesWithEachUnitUpToTheLastStep) {
    IncrementalPricing pricing;
    pricing.m_PriceTierLst = {{"a", false, {120, 150, 200}}, {"b", true, {1.2f, 1.5f}}};
    EXPECT_EQ(pricing.GetIncrementalCost("a", 1, 3, 100), 470);
    EXPECT_EQ(pricing.GetIncrementalCost("b", 0, 4, 100), 100 + 120 + 150 + 150);
    EXPECT_EQ(pricing.GetIncrementalCost("A", 0, 2, 100), 200);
}

TEST(Pricing, PlayersGetThePricesOfTheirGroup) {
    PricingItemCollection sheet, newer;
    ASSERT_TRUE(ReadJson(R"({"userCohortIds": [0, 5, 3], "items": {"kit": {"0": {"quantity": 1}, "3": {"quantity": 3}},
                                                               "box": {"0": {"quantity": 7}}}})",
                         sheet));
    EXPECT_EQ(sheet.GetItem("kit")->quantity, 3);
    EXPECT_FALSE(sheet.GetItem("none"));
    ASSERT_TRUE(ReadJson(R"({"serverItemVersion": 4, "items": {"kit": {"0": {"quantity": 9}}}})", newer));
    sheet.Merge(newer);
    EXPECT_EQ(sheet.GetItem("kit")->quantity, 9);
    EXPECT_EQ(sheet.GetItem("box")->quantity, 7);
}

// ---- Tests of buying ----

TEST_F(Store, AGiftForTheAllianceCostsAsMuchAsInTheStore) {
    auto sheet = std::make_shared<PricingItemCollection>(*PricingPlugin::Instance().Sheet());
    PricingItemCollection newer;
    ASSERT_TRUE(
        ReadJson(R"({"items": {"zelt2.heal_revive_kit.heal_kit": {"0": {"currencies": {"GOLD": 3}}}}})", newer));
    sheet->Merge(newer);
    PricingPlugin::Instance().Use(sheet);
    const auto& gifts = DonationRequestData::Get().ItemRequestData.at(0).ItemRequests;
    EXPECT_EQ(gifts.at(0).Price.Type, eCurrency::Gold);
    EXPECT_EQ(gifts.at(0).Price.Amount, 3);
    EXPECT_EQ(gifts.at(1).Price.Type, eCurrency::Cash) << "the store doesn't sell this one";
    EXPECT_EQ(gifts.at(1).Price.Amount, 200);
}

TEST_F(Store, APurchaseIsPaidGivenAndCountedOnce) {
    Give(1000, 0);
    Ptr<StoreDataItem> kit = Product(R"({"m_PurchaseLimitCount": 3, "m_PurchaseLimitDurationHrs": 24})",
                                     R"({"currencies": {"CASH": 100}, "quantity": 2})");
    EXPECT_EQ(Buy(kit, 2), Result::BOUGHT);
    EXPECT_EQ(player->m_wallet->Cash(), 800);
    EXPECT_EQ(Kits(), 4) << "two packs with two kits each";
    EXPECT_EQ(Buy(kit, 2), Result::SOLD_OUT);
    EXPECT_EQ(Buy(kit, 1), Result::BOUGHT);
    EXPECT_TRUE(kit->GetItemValid()) << "a product that returns tomorrow must stay visible";
    At(Monday + Day);
    EXPECT_EQ(Buy(kit, 3), Result::BOUGHT);
    EXPECT_EQ(player->m_wallet->Cash(), 400);

    EXPECT_EQ(Buy(Product("{}", R"({"currencies": {"GOLD": 10}})")), Result::NOT_PAID);
    EXPECT_EQ(Buy(Product(R"({"m_PurchaseEligibleMinXpLevel": 9, "m_forceDisplay_minXP": true})",
                          R"({"currencies": {"CASH": 1}})")),
              Result::LEVEL_TOO_LOW);
    EXPECT_EQ(Buy(Product("{}", R"({"currencies": {}})")), Result::NOT_FOR_SALE);
    EXPECT_EQ(Kits(), 12);
}

TEST_F(Store, ThePurchaseLimitOfAWeekdaysProductEndsWithItsPeriod) {
    // The period of the limit, and the time that is left of it, in hours. It is noon on Monday, and the store's day
    // began at six.
    for (auto [period, left] : {std::pair(4, 2), {24, 18}, {168, 66}}) {
        std::string limit = fmt::format(
            R"({{"m_dayOfWeek": "Monday", "m_PurchaseLimitCount": 1, "m_PurchaseLimitDurationHrs": {}}})", period);
        EXPECT_EQ(Product(limit.c_str(), "{}")->GetState().limitSecondsLeft, left * 3600) << period;
    }
}

TEST_F(Store, ABoostRaisesAPackOfCashAndItsLabel) {
    Give(0, 10);
    player->m_PlayerInventory->Add({eItemCategory::BOOSTS, eBoostID::CASH_MULTIPLIER_9});
    player->m_PlayerInventory->AddBoostToActiveCollection(
        player->m_PlayerInventory->m_ItemsInventory->Equip({eItemCategory::BOOSTS, eBoostID::CASH_MULTIPLIER_9}));
    const Ptr<StoreDataItem> pack = store.GetStoreDataItem("zelt2.currency.cash");
    EXPECT_EQ(Buy(pack), Result::BOUGHT);
    EXPECT_EQ(player->m_wallet->Cash(), 4000);
    EXPECT_EQ(player->m_wallet->Gold(), 0);
    EXPECT_EQ(ItemLook::GetInfoRow(ItemInfo(*pack)).text, "2,000 + [00FF00]2,000");
    EXPECT_EQ(ItemLook::GetInfoRow({eCurrency::Cash, 2000}).text, "2,000")
        << "boosts must not change money that the player has already";
    EXPECT_EQ(ItemLook::GetInfoRow(ItemInfo(RewardItem(eCurrency::Cash, 2000))).text, "2,000 + [00FF00]2,000");
}

TEST_F(Store, CashForGoldIsHiddenFromPlayersWhoOwnFarMore) {
    const Ptr<StoreDataItem> pack = store.GetStoreDataItem("zelt2.currency.cash.10000");
    for (const auto& [owned, isOffered] : {std::pair(150000, true), std::pair(250000, false)}) {
        Give(owned, 100);
        EXPECT_EQ(pack->GetItemValid(), isOffered) << owned;
    }
}

TEST_F(Store, AProductFromAChoiceOfSeveralIsBoughtAtItsOwnPrice) {
    At(Monday + 6 * Day + Day / 2);
    Give(0, 10000);
    Ptr<StoreDataItem> choice = store.GetStoreDataItem("zelt2.container.class_case");
    ASSERT_GT(choice->ChoiceCount(), 3);
    auto buy = [&](int index) {
        Result result = Result::BUSY;
        StorePurchase::Attempt({choice, 2, index}, [&](const StorePurchase& purchase) { result = purchase.result; });
        return result;
    };
    EXPECT_EQ(buy(choice->ChoiceCount()), Result::NOT_FOR_SALE);
    const StoreDataItem& chosen = *choice->m_Choices[3];
    EXPECT_EQ(buy(3), Result::BOUGHT);
    EXPECT_EQ(player->m_wallet->Gold(), 10000 - 2 * std::int64_t(chosen.GetItemCost().Amount));
    auto held = player->m_PlayerInventory->m_ItemsInventory->GetGacha(GachaType(chosen.m_subType1));
    ASSERT_TRUE(held);
    EXPECT_EQ(held->Quantity(), 2);
}

TEST_F(Store, AMissingProductIsRemovedFromAChoiceTogetherWithItsPicture) {
    StoreDataItem choice;
    choice.m_ItemCategory = eItemCategory::CONTAINER_OFFER;
    choice.containerBundleImageList = {"zelt2.gacha.nothing", "zelt2.gacha.premium", "zelt2.gacha.cash"};
    choice.containerBundleBannerImageList = {"None", "Premium"};
    for (int again = 0; again < 2; ++again) store.BindChoices(choice);
    ASSERT_EQ(choice.ChoiceCount(), 2);
    EXPECT_EQ(choice.m_Choices[0]->m_ItemID, "zelt2.gacha.premium");
    EXPECT_EQ(choice.containerBundleBannerImageList, (std::vector<std::string>{"Premium", ""}));
}

// Collects the questions whether the player exchanges gold for missing cash. So the test can answer them late, with no,
// or twice.
struct SlowCashier : engine::Tracked {
    struct Question {
        eCurrency currency;
        int amount;
        PlayerWallet::WalletUpdateCallback answer;
    };
    std::vector<Question> open;
    SlowCashier() {
        PlayerWallet::OnLowCurrencyEvent.Add(this, [this](eCurrency currency, int amount, std::int64_t,
                                                          const std::string&, const auto& answer, const auto&) {
            open.push_back({currency, amount, answer});
        });
    }
    ~SlowCashier() { ExpireMark(); }
};

// Makes ten thousand random purchases. If cash is missing, the player is asked whether he exchanges gold. Whatever
// happens before he answers, the money and the items must match.
TEST_F(Store, MoneyAndItemsMatchAfterTenThousandRandomPurchases) {
    struct Good {
        Ptr<StoreDataItem> item;
        int kits, limit;
        eRankUpMaterialTypes type;
    };
    struct Books {  // the money and the purchases that the test expects
        std::int64_t cash = 0;
        std::int64_t day = 0;
        int bought[4] = {};  // how many of each product were bought on the present day
    };
    std::vector<Good> goods;
    for (int i = 0; i < 4; ++i) {
        int kits = 1 + i % 2, limit = i == 3 ? -1 : 2 + i;
        std::string catalogue =
            fmt::format(R"({{"m_ItemID": "part{}", "m_ItemCategory": "CHAR_RANKUP_MATERIAL", "m_subType1": 1,
                                                "m_subType2": {}, "m_PurchaseLimitCount": {},
                                                "m_PurchaseLimitDurationHrs": 24}})",
                        i, i, limit);
        std::string prices = fmt::format(R"({{"currencies": {{"CASH": {}}}, "quantity": {}}})", 50 + 30 * i, kits);
        goods.push_back({Product(catalogue.c_str(), prices.c_str()), kits, limit, eRankUpMaterialTypes(i)});
    }
    auto held = [&](int i) {
        auto type = goods[std::size_t(i)].type;
        return player->m_PlayerInventory->Count({eItemCategory::CHAR_RANKUP_MATERIAL, eTierType::TIER_1, type});
    };

    Books books, saved;
    std::string wallet = player->m_wallet->Pack();
    Json progression = progress->Pack();
    SlowCashier cashier;
    Random chance(5);
    Give(0, 0);
    int asked = 0, answers = 0, bought = 0, killed = 0, refused = 0;
    for (int step = 0; step < 10000; ++step) {
        if (chance.Chance(0.05f)) {  // midnight, perhaps while the player is asked whether he exchanges gold
            At((now / Day + 1) * Day);
        }
        if (chance.Chance(0.02f)) {  // the program ends and starts again with its last save
            cashier.open.clear(), asked = answers = 0, ++killed;
            Start();
            player->m_wallet->LoadData(wallet);
            progress->Load(progression);
            books = saved;
        }
        if (std::exchange(books.day, now / Day) != now / Day) std::ranges::fill(books.bought, 0);
        int given[4] = {};
        auto attempt = [&] {
            int i = chance.Range(0, 4), count = chance.Range(1, 4);
            ++asked;
            StorePurchase::Attempt({goods[std::size_t(i)].item, count}, [&, i, count](const StorePurchase& purchase) {
                ++answers, refused += !purchase.Bought();
                if (!purchase.Bought()) return;
                ++bought, books.bought[i] += count, books.cash -= std::int64_t(purchase.price.Amount);
                given[i] += count * goods[std::size_t(i)].kits;
            });
        };
        auto income = [&](int amount) {
            books.cash += amount, player->m_wallet->m_Currencies[eCurrency::Cash] += amount;
        };
        if (chance.Chance(0.6f)) income(150);
        attempt();
        if (chance.Chance(0.3f)) attempt();  // a second purchase at the same time, as from another popup
        while (!cashier.open.empty() && chance.Chance(0.5f)) {
            SlowCashier::Question question = cashier.open.front();
            cashier.open.clear();
            for (int times = chance.Chance(0.3f) ? 2 : 1; times > 0; --times) {
                bool agrees = chance.Chance(0.7f);
                if (agrees) income(question.amount);  // the cash that the player gets for gold
                question.answer(agrees && player->m_wallet->AttemptDebit(question.currency, question.amount, "late"));
            }
        }
        ASSERT_EQ(player->m_wallet->Cash(), books.cash) << "at step " << step;
        ASSERT_LE(asked - answers, 1) << "only one purchase may wait for an answer";
        for (int i = 0; i < 4; ++i) {
            ASSERT_EQ(held(i), given[i]) << "at step " << step;
            ASSERT_TRUE(goods[std::size_t(i)].limit < 0 || books.bought[i] <= goods[std::size_t(i)].limit) << step;
            while (held(i) > 0)
                player->m_PlayerInventory->Use(
                    {eItemCategory::CHAR_RANKUP_MATERIAL, eTierType::TIER_1, goods[std::size_t(i)].type});
        }
        if (chance.Chance(0.3f)) wallet = player->m_wallet->Pack(), progression = progress->Pack(), saved = books;
    }
    EXPECT_GT(bought, 1000);
    EXPECT_GT(refused, 1000);
    EXPECT_GT(killed, 100);
}

// ---- Tests of offers ----

// What the items cost in gold if the player buys each of them in the store.
template <class Items>
static double InStore(const Items& items) {
    double gold = 0;
    for (const auto& item : items) {
        Currency price = ItemShop::Price(ItemInfo(item));
        double cashPerGold = double(PlayerWallet().BoughtWith(1, eCurrency::Cash));
        gold += price.Amount * item.m_quantity / (price.Type == eCurrency::Gold ? 1 : cashPerGold);
    }
    return gold;
}

TEST_F(Store, TheDailyOfferDoesNotOverstateItsOldPrice) {
    LoadVariables();
    for (int day = 0; day < 7; ++day, At(now + Day)) {
        Ptr<StoreDataItem> daily = OfferManager::Instance().GetDailyOffer();
        ASSERT_TRUE(daily) << day;
        std::vector<GachaItem> parts;
        for (auto& part : Warehouse::Instance().BundleCollection->GetBundlePack(daily->m_subType1)->m_BundleItems)
            parts.push_back(*part);
        EXPECT_LE(daily->GetItemCost(false).Amount, InStore(parts) + 1) << daily->m_ItemID;
    }
}

struct OfferScreen : engine::Tracked {
    std::vector<Ptr<StoreDataItem>> shown;
    OfferScreen() {
        PanelMenuStoreEvents::OnStoreAttemptInfoEvent.Add(
            this, [this](const Ptr<StoreDataItem>& item, bool, const std::string&) { shown.push_back(item); });
    }
    ~OfferScreen() { ExpireMark(); }
};

TEST_F(Store, AnOfferIsSoldOnceAndEndsOnTime) {
    LoadVariables();
    Give(0, 5000);
    Ptr<StoreDataItem> daily = OfferManager::Instance().GetDailyOffer();
    ASSERT_TRUE(daily);
    EXPECT_EQ(Buy(daily), Result::BOUGHT);
    EXPECT_EQ(Buy(daily), Result::SOLD_OUT) << "a popup that was still open must not sell it again";
    EXPECT_FALSE(OfferManager::Instance().GetDailyOffer());
    At(Monday + Day + 6 * 3600);
    EXPECT_TRUE(OfferManager::Instance().GetDailyOffer()) << "the next day must have an offer";

    OfferScreen screen;
    OfferManager& offers = OfferManager::Instance();
    EXPECT_FALSE(offers.AttemptOffer(eIngameOfferPlacement::LEVEL_UP, LevelUpOfferCondition{4}));
    ASSERT_TRUE(offers.AttemptOffer(eIngameOfferPlacement::LEVEL_UP, LevelUpOfferCondition{5}));
    EXPECT_FALSE(offers.AttemptOffer(eIngameOfferPlacement::LEVEL_UP, LevelUpOfferCondition{5}))
        << "an offer must be shown only once in a session";
    ASSERT_EQ(screen.shown.size(), 1u);
    EXPECT_EQ(screen.shown[0]->GetState().secondsLeft, Day);
    EXPECT_TRUE(offers.FindProduct(screen.shown[0]->m_ItemID)) << "the store must show the offer while it runs";
    auto secondsLeft = [&](std::int64_t time) {
        At(time);
        progress->m_OfferData->Load(std::string(progress->m_OfferData->Pack()));  // as after a restart
        Ptr<StoreDataItem> offer = offers.FindProduct(screen.shown[0]->m_ItemID);
        return offer ? offer->GetState().secondsLeft : 0;
    };
    const std::int64_t begun = now, before = begun - 4 * Day;
    EXPECT_EQ(secondsLeft(begun - Day), 2 * Day) << "a clock that is set back a little must not end the offer";
    EXPECT_EQ(secondsLeft(begun), Day) << "setting the clock right again must not shorten the offer";
    EXPECT_EQ(secondsLeft(before), Day) << "an offer begun while the clock was ahead must start now";
    EXPECT_EQ(secondsLeft(begun), 0);
    EXPECT_EQ(secondsLeft(before + 3600), Day - 3600) << "an offer that ended too early must continue";
    screen.shown[0] = offers.FindProduct(screen.shown[0]->m_ItemID);
    EXPECT_TRUE(offers.FindProduct(screen.shown[0]->m_ItemID));
    EXPECT_EQ(Buy(screen.shown[0]), Result::BOUGHT);
    EXPECT_EQ(Buy(screen.shown[0]), Result::SOLD_OUT);
    EXPECT_FALSE(offers.FindProduct(screen.shown[0]->m_ItemID));
}

TEST_F(Store, ASessionShowsALimitedNumberOfOffers) {
    LoadVariables();
    switches->m_OffersPerSession = 1;
    OfferScreen screen;
    auto comes = [](int level) {
        return OfferManager::Instance().AttemptOffer(eIngameOfferPlacement::LEVEL_UP, LevelUpOfferCondition{level});
    };
    engine::Reset();
    EXPECT_TRUE(comes(5));
    EXPECT_FALSE(comes(10));
    engine::Reset();  // as after a restart
    EXPECT_TRUE(comes(15));
}

TEST_F(Store, AnOfferCanFollowAnotherOneThatWasBoughtOrHasExpired) {
    LoadVariables();
    Give(0, 5000);
    OfferManager& offers = OfferManager::Instance();
    const char* first = "zelt2.item_bundle.level_5";
    Settings::Delete("ProductPurchaseCount");
    IngameOfferItem next;
    next.m_OfferPlacement = eIngameOfferPlacement::LAYERED_HOME_SCREEN, next.m_PurchasedProductId = first;
    auto comes = [&](bool isForExpiredOffer) {
        progress->m_OfferData->CheckForExpieredOffers(now);
        next.m_isOfferNotPurchased = isForExpiredOffer;
        return OfferRules().Fits(next, {});
    };
    const std::int64_t begun = now, later = now + 2 * Day;
    EXPECT_FALSE(comes(true) || comes(false)) << "the other offer hasn't run yet";
    offers.Begin(eIngameOfferPlacement::LEVEL_UP, LevelUpOfferCondition{5});
    EXPECT_FALSE(comes(true) || comes(false)) << "the other offer still runs";
    At(later);
    EXPECT_TRUE(comes(true) && !comes(false));
    At(begun);
    ASSERT_TRUE(offers.FindProduct(first));
    EXPECT_EQ(Buy(offers.FindProduct(first)), Result::BOUGHT);
    At(later);
    for (const char* device : {"this one", "another one"}) {
        EXPECT_TRUE(comes(false) && !comes(true)) << device;
        Settings::Delete("ProductPurchaseCount");
    }
}

TEST_F(Store, TheDailyOfferCanBeAChoiceOfProducts) {
    LoadVariables();
    Give(0, 5000);
    Ptr<StoreDataItem> offered = OfferManager::Instance().GetDailyOffer(), product;
    for (const auto& offer : OfferWarehouse::Instance().m_DailyOfferCollection->m_StoreDailyOfferItemList)
        if (offer->m_StoreDataItem->GetItemMatch(offered->m_ItemID)) product = offer->m_StoreDataItem;
    const StoreDataItem before = *product;
    product->m_ItemCategory = eItemCategory::CONTAINER_OFFER;
    product->containerBundleImageList = {"zelt2.gacha.premium", "zelt2.gacha.cash"};
    Ptr<StoreDataItem> choice = OfferManager::Instance().GetDailyOffer();
    ASSERT_TRUE(choice);
    StorePurchase::Attempt({choice, 1, 1}, [](const StorePurchase& purchase) {
        EXPECT_EQ(purchase.result, Result::BOUGHT);
        EXPECT_EQ(purchase.order.item->m_ItemID, "zelt2.gacha.cash");
    });
    EXPECT_FALSE(OfferManager::Instance().GetDailyOffer()) << "the player has already bought one of its products";
    *product = before;
}

TEST_F(Store, AnOfferForARankUpContainsAllItsParts) {
    int count = 0;
    for (const auto& offer : OfferWarehouse::Instance().m_IngameOfferCollection->m_IngameOfferItemList) {
        if (offer->m_OfferPlacement != eIngameOfferPlacement::CHARACTER_RANKUP) continue;
        Start();
        Ptr<CharacterDetails> robot;
        for (eCharacterNames name : EnumValues<eCharacterNames>()) {
            auto one = CharMasterCollection::Instance().GetCharacter(name, eRarity(offer->m_Rarity));
            if (one && Number(one->m_characterColors) == offer->m_StarHeadlinerClass) robot = one;
        }
        ASSERT_TRUE(robot) << offer->m_OfferId;
        player->AddedCharactersToOwnedList(robot->m_eNames, robot->m_characterRarity, 1);
        robot = player->GetTopCharacters(1).at(0);
        robot->m_currentRank = offer->m_StarHeadlinerRank - 2;
        robot->m_currentLevel = robot->CurrentRank()->MaxLevel();
        ASSERT_FALSE(SquadUpgrade::HasParts(*robot));
        auto pack = Warehouse::Instance().BundleCollection->GetBundlePack(offer->m_lstStoreDataItem.at(0)->m_subType1);
        for (const auto& item : pack->m_BundleItems) RewardAnalyser::ProcessItem(*item);
        EXPECT_TRUE(SquadUpgrade::HasParts(*robot)) << NameOf(robot->m_eNames) << " still lacks something";
        ++count;
    }
    EXPECT_EQ(count, 6) << "there must be an offer for each class";
}

TEST_F(Store, OffersAfterALostFightContainUsefulItems) {
    UpgradeOfferData table = *OfferWarehouse::Instance().m_Upgrade_OfferData;
    table.isUpgradeOfferEnable = true;
    for (int level : {1, 8, 30})
        for (int i = 0; i < 50; ++i) {
            UpgradeOfferItem offer = table.Draw(3, level), read;
            ASSERT_TRUE(offer.Valid());
            ASSERT_EQ(offer.RewardsItemList.size(), 3u);
            EXPECT_GE(offer.CostBase, 2 * offer.CostTotal - 1) << "the offer must cost half the usual price";
            UpgradeOfferItem ofTitle = OfferWarehouse::Instance().m_Title_Match_OfferData->Draw(3, level);
            EXPECT_LE(offer.CostBase, InStore(offer.RewardsItemList)) << offer.Pack();
            EXPECT_LE(ofTitle.CostBase, InStore(ofTitle.RewardsItemList)) << ofTitle.Pack();
            read.Load(offer.Pack());
            EXPECT_EQ(read.Pack(), offer.Pack());
        }
    for (int i = 0; i < 100; ++i) {
        ItemInfo item(table.Draw(1, 5).RewardsItemList.at(0));
        bool isPart = item.Item == eItemCategory::CHAR_RANKUP_MATERIAL;
        EXPECT_TRUE(!isPart || MaterialNeed::Of(item).robot) << item.ToString() << " helps none of the player's robots";
    }
    player->AddedCharactersToOwnedList(eCharacterNames::UNIT_K7R, eRarity::STAR_1, 1);
    const auto beaten = player->AllCharacters();
    EXPECT_TRUE(table.GetUpgradeOffer(1, beaten).Valid());
    EXPECT_FALSE(table.GetUpgradeOffer(1, beaten).Valid()) << "offers must not follow each other at once";
    At(now + table.offerDurationInMins * 60);
    EXPECT_TRUE(table.GetUpgradeOffer(1, beaten).Valid());
    for (int days : {40, -40}) {
        At(now + days * Day);
        EXPECT_TRUE(table.GetUpgradeOffer(1, beaten).Valid()) << "a clock that was ahead must not block offers";
    }

    auto offered = [&] { return ItemInfo(table.GetUpgradeOffer(1, beaten, true).RewardsItemList.at(0)); };
    auto kits = [&] {
        int count = 0;
        for (int i = 0; i < 30; ++i) count += offered().Item == eItemCategory::HEAL_REVIVE_KIT;
        return count;
    };
    EXPECT_EQ(kits(), 0) << "no robot is hurt, so none needs a kit";
    OfferRewardTable onlyKits;
    onlyKits.m_ListOfTiers = {table.m_ListOfTiers.at(0)};
    EXPECT_FALSE(onlyKits.Draw(1, 5, &beaten).Valid()) << "without a useful item there must be no offer";
    player->GetTopCharacters(1).at(0)->SetCurrentHealth(0);
    EXPECT_GT(kits(), 5);
    for (int i = 0; i < 30; ++i)
        for (const RewardItem& item : table.GetUpgradeOffer(1, beaten, true).RewardsItemList)
            EXPECT_FALSE(item.m_ItemCategory == eItemCategory::HEAL_REVIVE_KIT &&
                         !HealthReviveKitCollection::GetHealKitRevive(eHealKitType(item.m_subType1)))
                << "a healing kit doesn't help a knocked-out robot";

    ItemInfo full = offered();
    while (player->m_PlayerInventory->Add(full)) {
    }
    for (int i = 0; i < 30; ++i)
        EXPECT_FALSE(offered().Equals(full)) << "the player has no room for " << full.ToString();
}

TEST_F(Store, OffersAfterALostFightHelpTheBeatenRobot) {
    const OfferRewardTable& table = *OfferWarehouse::Instance().m_Upgrade_OfferData;
    player->AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_2, 1);
    player->AddedCharactersToOwnedList(eCharacterNames::UNIT_K7R, eRarity::STAR_1, 1);
    const std::vector beaten{player->GetOwnedCharacterDetails(eCharacterNames::Zada, eRarity::STAR_2)};
    auto offers = [&](eItemCategory other) {
        int found = 0;
        for (int i = 0; i < 50; ++i)
            for (const RewardItem& item : table.Draw(1, 5, &beaten).RewardsItemList)
                found += item.m_ItemCategory == other;
        return found;
    };
    EXPECT_EQ(offers(eItemCategory::CHAR_RANKUP_MATERIAL), 0) << "the robot can't use parts before its last level";
    EXPECT_GT(offers(eItemCategory::CHAR_LEVELUP_MATERIAL), 0);
    beaten[0]->m_currentRank = 1;
    beaten[0]->m_currentLevel = beaten[0]->CurrentRank()->MaxLevel();
    EXPECT_EQ(offers(eItemCategory::CHAR_LEVELUP_MATERIAL), 0) << "only the robot that didn't fight could use chips";
    EXPECT_GT(offers(eItemCategory::CHAR_RANKUP_MATERIAL), 0);
}

// The first group has one reward, and the second has eight. Both must be drawn equally often, because they have the
// same weight.
TEST_F(Store, OffersAreDrawnByTheWeightsOfTheirGroups) {
    auto group = [](int cost, std::vector<int> quantities) {
        UpgradeRewardGroup made{cost, 1, {{1, 0, 0, 5, 1}}, {}};
        for (int quantity : quantities) {
            RewardItemOption option;
            option.m_rewardItem.m_ItemCategory = eItemCategory::HEAL_REVIVE_KIT;
            option.m_rewardItem.m_quantity = quantity;
            option.m_probability = 0.5f;
            made.m_RewardList.m_rewardItemOptionList.push_back(option);
        }
        return made;
    };
    OfferRewardTable table;
    table.m_ListOfTiers = {group(10, {1}), group(20, {2, 3, 4, 5, 6, 7, 8, 9})};
    int single = 0;
    for (int i = 0; i < 2000; ++i) single += table.Draw(1, 5).CostBase == 10;
    EXPECT_NEAR(single, 1000, 110);
}

TEST_F(Store, OneLineOfTheOfferTableCanGiveSeveralItemsFromAPool) {
    RewardItemOption option;
    option.m_rewardOptionType = eRewardItemOptionType::REWARD_POOL;
    OfferRewardTable table;
    table.m_ListOfTiers = {{10, 1, {{1, 0, 0, 5, 1}}, {{option}}}};
    const UpgradeOfferItem three = table.Draw(3, 5);
    EXPECT_EQ(three.RewardsItemList.size(), 3u);
    EXPECT_EQ(three.CostBase, 30);
    const std::size_t all = table.Draw(1000, 5).RewardsItemList.size();
    EXPECT_TRUE(all >= 3 && all < 1000) << "each item may come only once";
}

TEST_F(Store, TenPremiumCasesAlwaysContainAStrongRobot) {
    LoadVariables();
    ItemInventory& items = *player->m_PlayerInventory->m_ItemsInventory;
    for (int ten = 0; ten < 2000; ++ten) {
        int best = 0;
        items.AddGacha(GachaType::PREMIUM, 10);
        for (int i = 0; i < 10; ++i) {
            LootRoll roll = items.ClaimGacha(items.GetGacha(GachaType::PREMIUM));
            ASSERT_TRUE(roll);
            best = std::max(best, roll.item->m_subType2);
        }
        ASSERT_GE(best, Number(eRarity::STAR_3)) << ten;
    }
}

TEST_F(Store, ASubscriptionGivesItsRewardEachDay) {
    Give(0, 250);
    Ptr<StoreDataItem> supplies = store.GetStoreDataItem("zelt2.item_bundle.supplies");
    EXPECT_EQ(Buy(supplies, 2), Result::NOT_FOR_SALE) << "a second pack of a subscription would give nothing";
    EXPECT_EQ(Buy(supplies), Result::BOUGHT);
    EXPECT_EQ(Buy(supplies), Result::SOLD_OUT) << "a second one would end the first";
    EXPECT_EQ(player->m_wallet->Gold(), 150);
    EXPECT_EQ(player->m_wallet->Cash(), 500);
    for (int day = 1; day < 10; ++day) {
        At(now + Day);
        SubscriptionShare::Collect(store), SubscriptionShare::Collect(store);
    }
    EXPECT_EQ(player->m_wallet->Cash(), 7 * 500);
}

TEST_F(Store, ASubscriptionSurvivesAClockThatWasAhead) {
    Ptr<StoreDataItem> supplies = store.GetStoreDataItem("zelt2.item_bundle.supplies");
    struct {
        int bought, looked;  // by how many days the clock was ahead at each of these moments
    } cases[] = {{40, 0}, {0, 2}, {0, 6}, {0, 40}};
    for (auto [bought, looked] : cases) {
        Start();
        Give(0, 250);
        const std::int64_t today = now;
        At(today + bought * Day);
        ASSERT_EQ(Buy(supplies), Result::BOUGHT);
        At(today + looked * Day);
        SubscriptionShare::Collect(store);
        for (int day = 1; day < 10; ++day) {
            At(today + day * Day + 60);
            SubscriptionShare::Collect(store);
        }
        EXPECT_GE(player->m_wallet->Cash(), 7 * 500) << "bought " << bought << " days ahead, looked " << looked;
        At(today);
    }
}

// Two seasons of 28 days. The second one begins when the first one ends, at the moment `today`.
struct Seasons : Store {
    Seasons() {
        for (int id : {1, 2}) {
            auto pass = Make<SeasonPass>();
            pass->m_eSeasonPassCollectionType = eSeasonPassType::PASS_1, pass->m_PassUniqueID = id;
            pass->m_StartTime = today + (id - 2) * 28 * Day, pass->m_EndTime = pass->m_StartTime + 28 * Day;
            passes.push_back(pass);
        }
    }
    ~Seasons() override { passes.clear(); }
    const std::int64_t today = now + 20 * Day;
    std::vector<Ptr<SeasonPass>>& passes = Warehouse::Instance().MySeasonPassCollection->m_SeasonPassCollectionList;
};

TEST_F(Seasons, ASeasonPassSurvivesAClockThatWasAhead) {
    OwnedSeasonPass& own = *player->m_PlayerInventory->m_OwnedSeasonPass;
    At(today - 5 * Day);
    player->m_PlayerInventory->AllotSeasonPass(eSeasonPassType::PASS_1);
    for (int day : {30, -4, 1}) {
        At(today + day * Day);
        player->m_PlayerInventory->ValidateSeasonPass();
        EXPECT_EQ(own.IsSeasonPassActive(now), day == -4) << day;
    }
}

TEST_F(Seasons, ARerollWonWhileTheSeasonChangesBelongsToTheNextSeason) {
    At(today);
    RewardAnalyser::ProcessItem(ItemInfo(eItemCategory::GACHA_REROLL, 0, 0), 1);
    At(today + Day);
    player->m_PlayerInventory->ValidateSeasonItems(now);
    EXPECT_EQ(player->m_PlayerInventory->m_ItemsInventory->GetGachaRerollCountTotal(), 1);
}

TEST_F(Seasons, RerollsReturnWhenTheClockIsSetBack) {
    PlayerInventory& inventory = *player->m_PlayerInventory;
    At(today - 5 * Day);
    inventory.AddGachaReRoll(eSeasonPassType::PASS_1);
    auto look = [&](int day) {
        At(today + day * Day);
        const std::string saved = inventory.Pack();  // as after a restart
        inventory.Clear();
        inventory.LoadData(saved);
        int begins = inventory.m_ItemsInventory->GetGachaRerollCountTotal();
        inventory.ValidateSeasonItems(now);
        EXPECT_EQ(inventory.m_ItemsInventory->GetGachaRerollCountTotal(), begins) << day;
        return begins;
    };
    EXPECT_EQ(look(-5), 1);
    EXPECT_EQ(look(9000), 0);
    EXPECT_EQ(look(9001), 0);
    EXPECT_EQ(look(-4), 1);
    EXPECT_EQ(look(1), 0) << "the season is over";
}

TEST_F(Store, APlayerWhoStartedWithAFastClockGetsOffersAndFilms) {
    LoadVariables();
    player->m_intallDate = std::to_string(now + 365 * Day);
    EXPECT_TRUE(AdMonetizationVariables::IsValidInstallDays()) << "the player must get sponsors' films";
    const auto& offers = OfferWarehouse::Instance().m_IngameOfferCollection->m_IngameOfferItemList;
    EXPECT_TRUE(std::ranges::any_of(offers, [](auto& offer) { return OfferRules().Allow(*offer); }));
}

// ---- Tests of purchases with real money ----

// Stands in for the platform's store, and keeps its own list of purchases.
struct PlatformStore : QVBillingClient {
    std::vector<PurchaseDetails> open;  // paid, but not yet reported as delivered
    PlatformStore() { Instance = this; }
    ~PlatformStore() { Instance = nullptr; }
    Products asked;
    void QuerySKUDetails(const Products& products) override { asked = products; }
    bool isLate = false;  // the payment takes some time
    int sales = 0;
    void PurchaseItem(const std::string& product, QVPurchaseType) override {
        ++sales;
        if (isLate) onPurchaseComplete({.productId = product, .isPending = true});
    }
    void ConsumeItem(const std::string&, const std::string&) override { open.clear(); }
    void UpgradeOrDowngradeSubscription(const std::string&, const std::string&, QVProrationType) override {}
    void RestoreAlreadyPurchasedItems() override { onRestoreComplete(std::vector(open)); }
    void ShowSubscription(const std::string&) override {}
};

TEST_F(Store, AConfirmedPurchaseIsDeliveredExactlyOnce) {
    Ptr<StoreDataItem> kit = store.GetStoreDataItem("zelt2.heal_revive_kit.heal_kit");
    kit->m_StoreItemRef = Make<PricingItem>();
    ASSERT_TRUE(ReadJson(R"({"isOnSell": true, "quantity": 2, "currencies": {"IAP": 1}})", *kit->m_StoreItemRef));
    EXPECT_EQ(Buy(kit), Result::NOT_FOR_SALE) << "without a platform's store it isn't for sale";

    PlatformStore platform;
    IAPManager::Instance().Init(store);
    int given = 0, refused = 0;
    auto buy = [&] {
        StorePurchase::Attempt({kit}, [&](const StorePurchase& purchase) { ++(purchase.Bought() ? given : refused); });
    };
    auto paid = [&](const char* token) {
        return PurchaseDetails{.productId = kit->m_ItemID, .purchaseToken = token, .isPurchased = true};
    };
    buy();
    EXPECT_EQ(Kits() + given + refused, 0) << "nothing may happen before the store answers";
    platform.onPurchaseComplete({.productId = kit->m_ItemID});
    EXPECT_EQ(refused, 1);

    buy();
    platform.open = {paid("t1")};
    platform.onPurchaseComplete(paid("t1")), platform.onPurchaseComplete(paid("t1"));
    EXPECT_EQ(given, 1);
    EXPECT_EQ(Kits(), 2);

    platform.open = {paid("t2")};
    IAPManager::Instance().Init(store);  // as at the next start, if the program ended after the payment
    IAPManager::Instance().Init(store);
    EXPECT_EQ(Kits(), 4);
    EXPECT_TRUE(platform.open.empty()) << "the store must be told that the purchase is done";

    SetOnlineForTests(false);
    buy();
    SetOnlineForTests({});
    EXPECT_EQ(refused, 2) << "an offline purchase must fail at once";
    EXPECT_EQ(platform.sales, 2) << "an offline player must not be asked to pay";
}

TEST_F(Store, AChoiceOfProductsShowsThePriceOfTheSelectedOne) {
    Ptr<StoreDataItem> choice = Product(R"({"m_ItemCategory": "CONTAINER_OFFER", "m_ItemID": "choice"})", "{}");
    auto add = [&](const char* prices) {
        choice->m_Choices.push_back(Product(R"({"m_ItemID": "one_of_them"})", prices));
    };
    add(R"({"currencies": {"CASH": 70}})"), add(R"({"currencies": {"IAP": 1}})");
    IAPManager::Instance();
    QVBillingClient::onSKUQueryComplete(
        {{.productId = "one_of_them", .price = "4.99", .priceWithLocalCurrencySymbol = "$4.99"}});
    for (const char* price : {"70", "$4.99"}) {
        EXPECT_EQ(StoreLook::Of(*choice).price, price);
        ++choice->selectedContainerBundle;
    }
}

TEST_F(Store, AChoiceOfProductsHasItsOwnLevelAndPurchaseLimit) {
    Give(5000, 0);
    Ptr<StoreDataItem> choice = Product(R"({"m_ItemCategory": "CONTAINER_OFFER", "m_ItemID": "choice"})", "{}");
    choice->m_Choices = {Product("{}", R"({"currencies": {"CASH": 70}})")};
    choice->m_PurchaseLimitCount = 1, choice->m_PurchaseLimitDurationHrs = 24;
    choice->m_PurchaseEligibleMinXpLevel = 99, choice->m_forceDisplay_minXP = true;
    EXPECT_EQ(Buy(choice), Result::LEVEL_TOO_LOW);
    choice->m_PurchaseEligibleMinXpLevel = 1;
    EXPECT_EQ(Buy(choice), Result::BOUGHT);
    EXPECT_EQ(Buy(choice), Result::SOLD_OUT) << "the container's limit must count for all its products";
}

TEST_F(Store, ThePlatformIsAskedForThePricesOfOffers) {
    LoadVariables();
    auto product = Make<StoreDataItem>(eItemCategory::CHARACTERS, 14, 2);
    product->m_ItemID = "zelt2.money.robot", product->m_PurchaseType = QVPurchaseType::SUBSCRIPTION;
    auto& offers = OfferWarehouse::Instance().m_IngameOfferCollection->m_IngameOfferItemList;
    offers.push_back(Clone(offers.front()));
    offers.back()->m_lstStoreDataItem = {product};
    PlatformStore platform;
    IAPManager::Instance().Init(StoreDataManager());  // a store without this product
    const QVPurchaseType* asked = platform.asked.Find(product->m_ItemID);
    ASSERT_TRUE(asked);
    EXPECT_EQ(*asked, QVPurchaseType::SUBSCRIPTION);
}

// Products for real money that only exist as offers: a daily offer, and an offer with a choice of two.
struct MoneyOffers : Store {
    static constexpr const char *Daily = "zelt2.money.supplies", *One = "zelt2.money.robot",
                                *Other = "zelt2.money.supplies_plus";
    static constexpr int Supplies = 146, SuppliesPlus = 147;  // bundles with 500 and 1000 cash
    MoneyOffers() {
        LoadVariables();
        auto today = Make<DailyOfferItem>();
        today->m_Day = WeekDays::Monday;
        today->m_StoreDataItem = Bundle(Daily, Supplies);
        today->m_StoreDataItem->m_PurchaseType = QVPurchaseType::SUBSCRIPTION;
        today->m_StoreDataItem->m_SubscriptionDays = 7;
        days = {today};
        auto choice = Make<IngameOfferItem>();
        choice->m_OfferId = 7, choice->m_DurationHrs = 24;
        choice->m_lstStoreDataItem = {Bundle(One, Supplies), Bundle(Other, SuppliesPlus)};
        moments = {choice};
    }
    ~MoneyOffers() override { days = shippedDays, moments = shippedMoments; }
    static Ptr<StoreDataItem> Bundle(const char* id, int bundle) {
        auto item = Make<StoreDataItem>(eItemCategory::ITEM_BUNDLE, bundle, -1);
        item->m_ItemID = id;
        return item;
    }
    // The player pays, and the platform's store confirms it this many days later.
    void Pay(const Ptr<StoreDataItem>& item, int daysLate) {
        ASSERT_TRUE(item);
        EXPECT_EQ(Buy(item), daysLate ? Result::NOT_PAID : Result::BUSY);
        At(now + daysLate * Day);
        platform.open = {{.productId = item->m_ItemID, .purchaseToken = item->m_ItemID, .isPurchased = true}};
        if (daysLate) IAPManager::Instance().Init(emptyStore);
        else platform.onPurchaseComplete(platform.open[0]);
    }

    std::vector<Ptr<DailyOfferItem>>& days =
        OfferWarehouse::Instance().m_DailyOfferCollection->m_StoreDailyOfferItemList;
    std::vector<Ptr<IngameOfferItem>>& moments =
        OfferWarehouse::Instance().m_IngameOfferCollection->m_IngameOfferItemList;
    const std::vector<Ptr<DailyOfferItem>> shippedDays = days;
    const std::vector<Ptr<IngameOfferItem>> shippedMoments = moments;
    StoreDataManager emptyStore;
    PlatformStore platform;
};

TEST_F(MoneyOffers, APaidOfferIsDeliveredEvenAfterItHasEnded) {
    const std::int64_t today = now;
    for (int daysLate : {0, 1, 30})
        for (std::size_t chosen : {0, 1}) {
            At(today);
            Start();
            Give(0, 0);
            RewardAnalyser::ClearQueues();
            IAPManager::Instance().Init(emptyStore);
            platform.isLate = daysLate > 0;
            auto& record = progress->m_OfferData->AddActiveIngameOffers(moments[0]);
            ASSERT_TRUE(record.Begin(now, 1));
            Pay(OfferManager::Instance().GetAllProducts().at(1 + chosen), daysLate);
            const std::string what = fmt::format("product {}, {} days late", chosen, daysLate);
            EXPECT_EQ(player->m_wallet->Cash(), chosen ? 1000 : 500) << what;
            EXPECT_EQ(RewardAnalyser::IsCached(), daysLate > 0) << "a late delivery must be announced later: " << what;
            EXPECT_EQ(record.isPuchased, daysLate == 0) << "buying one product must use up the whole offer: " << what;
        }
}

TEST_F(MoneyOffers, ASubscriptionFromADailyOfferGivesItsRewardEachDay) {
    Give(0, 0);
    IAPManager::Instance().Init(emptyStore);
    platform.isLate = true;
    Pay(OfferManager::Instance().GetDailyOffer(), 1);
    EXPECT_EQ(progress->m_OfferData->m_dailyOfferPurchaseDate, 0) << "a late payment must not use up today's offer";
    for (int day = 1; day < 10; ++day) {
        At(now + Day);
        SubscriptionShare::Collect(emptyStore);
        bool isHis =
            progress->m_SubscriptionData->GetSubscription(Daily)->GetStatus(now) != eSubscriptionState::INACTIVE;
        EXPECT_EQ(isHis, day < 7) << "day " << day << ": the subscription must last seven days";
    }
    EXPECT_EQ(player->m_wallet->Cash(), 7 * 500);
}

TEST_F(Store, TheChosenBundleIsDeliveredEvenAfterARestart) {
    for (bool isLate : {false, true}) {
        Start();
        Give(0, 0);
        Ptr<StoreDataItem> container = store.GetStoreDataItem("zelt2.container.class_parts");
        container->containerBundleList = {MoneyOffers::Supplies, MoneyOffers::SuppliesPlus};
        container->m_PurchaseEligibleMinXpLevel = -1;
        container->m_StoreItemRef = Make<PricingItem>();
        ASSERT_TRUE(
            ReadJson(R"({"isOnSell": true, "quantity": 1, "currencies": {"IAP": 1}})", *container->m_StoreItemRef));
        PlatformStore platform;
        IAPManager::Instance().Init(store);
        platform.isLate = isLate;
        std::vector<RewardItem> told;
        auto buy = [&](int choice) {
            StorePurchase::Attempt({container, 1, choice}, [&](const StorePurchase& it) { told = it.goods; });
        };
        buy(1);
        if (isLate) buy(0);
        EXPECT_EQ(platform.sales, 1) << "the player must not pay again while a payment is under way";
        platform.open = {
            {.productId = container->m_ItemID, .purchaseToken = isLate ? "late" : "at once", .isPurchased = true}};
        if (isLate) IAPManager::Instance().Init(store);
        else platform.onPurchaseComplete(platform.open[0]);
        EXPECT_EQ(player->m_wallet->Cash(), 1000);
        if (!isLate) {
            ASSERT_EQ(told.size(), 4u);
            EXPECT_EQ(told[3].m_quantity, 1000);
        }
    }
}

// ---- Tests of saving ----

TEST_F(Store, PurchasesAndSubscriptionsAreSaved) {
    StoreDataProgression& purchases = *progress->m_StoreData;
    EXPECT_EQ(purchases.Pack(), "");
    purchases.SetPurchaseCount("zelt2.gacha.pack1", 1, -1);
    purchases.SetPurchaseCount("gacha.pack1", 1, -1);
    purchases.SetPurchaseCount("offer.daily", 1, 86400);
    EXPECT_EQ(purchases.Pack(), "gacha.pack129;230;-130;29;offer.daily29;130;8640030;29;");
    StoreDataProgression read;
    read.Load(purchases.Pack() + "broken");
    EXPECT_EQ(read.GetPurchaseCount("zelt2.gacha.pack1", -1), 2);
    EXPECT_EQ(read.GetPurchaseCount("offer.daily", 86400), 1);
    EXPECT_EQ(read.GetPurchaseCount("offer.daily", 172800), 0) << "yesterday's purchases must not count today";
    EXPECT_EQ(StoreDataProgression::GetPurchaseExpireTime(24, 86400), 172800);

    StoreSubscriptionSaveData subscriptions;
    subscriptions.Load("sub.weekly|1000|1000|7|0|0");
    EXPECT_EQ(subscriptions.Pack(), "sub.weekly|1000|1000|7|0|0|40;");
    int deliveries = 0;
    for (std::int64_t hour = 0; hour < 24 * 9; ++hour)
        if (SavedSubscription& weekly = *subscriptions.GetSubscription("sub.weekly");
            weekly.GetStatus(1000 + hour * 3600) == eSubscriptionState::COLLECT)
            weekly.SetCollected(1000 + hour * 3600), ++deliveries;
    EXPECT_EQ(deliveries, 6) << "the first of seven rewards came with the purchase";
}

}  // namespace
