#include "InMenu.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "engine/base/Json.h"
#include "engine/resources/Settings.h"
#include "fight/match/Fight.h"
#include "hub/GameManager.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/ItemInfo.h"
#include "player/items/ItemInventory.h"
#include "player/items/PlayerWallet.h"
#include "player/items/XpLevels.h"
#include "player/offers/OfferManager.h"
#include "player/offers/OfferWarehouse.h"
#include "player/pricing/PricingItem.h"
#include "player/store/StoreDataManager.h"
#include "player/store/StoreDataProgression.h"
#include "player/store/StoreRecords.h"
#include "progression/MapPosition.h"
#include "progression/SeasonData.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharacterDetails.h"
#include "screens/frame/MainButton.h"
#include "screens/frame/UIManager.h"
#include "screens/home/PanelPopupLevelUp.h"
#include "screens/home/ScreenTarget.h"
#include "screens/items/PanelPopupItemInfo.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/store/PanelMenuStore.h"
#include "screens/store/PanelMenuStoreItem.h"
#include "screens/store/PanelPopupSubscriptionInfo.h"
#include "screens/store/PanelPopupUpgradeOffer.h"
#include "screens/store/StoreLook.h"
#include "screens/store/StoreOffers.h"
#include "shop/ItemShop.h"
#include "tester/Walkthrough.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuStoreEvents.h"

namespace {

PlayerWallet& Wallet() { return *PlayerData::Instance->m_wallet; }
StoreDataManager& Goods() { return *StoreDataManager::Instance; }
int Kits() {
    int count = 0;
    for (auto& kit : PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->Of(eItemCategory::HEAL_REVIVE_KIT))
        count += kit.Quantity;
    return count;
}

class StoreScreen : public InMenu {
protected:
    bool OpenStore() {
        bool isOpen = Start() && Press("PanelMenuNavigation", "Nav_7") && ShownWithin("PanelMenuStore", 5);
        engine::RunFrames(30);
        return isOpen;
    }
    // Opens the product with the premium loot case. On Sundays, another product contains that case.
    bool ShowPremiumCase() {
        int premium = Goods().GetStoreDataItem("zelt2.gacha.premium")->m_subType1;
        UIManager::Instance->ShowStoreCategory(eItemCategory::GACHA, premium, true);
        return ShownWithin("PanelPopupStoreItemInfo", 5);
    }
};

}  // namespace

TEST_F(StoreScreen, AnItemIsChosenPaidAndDelivered) {
    ASSERT_TRUE(OpenStore());
    ASSERT_TRUE(Press("PanelMenuStore", "Section_4"));
    ASSERT_TRUE(Press("PanelMenuStore", "zelt2.heal_revive_kit.heal_kit"));
    ASSERT_TRUE(Press("PanelPopupStoreItemInfo", "OnButton_Add"));
    std::int64_t cash = Wallet().Cash();
    int held = Kits();
    auto price = Goods().GetStoreDataItem("zelt2.heal_revive_kit.heal_kit")->GetTotalCost(2);
    ASSERT_TRUE(Press("PanelPopupStoreItemInfo", "OnButton_Purchase"));
    EXPECT_EQ(Wallet().Cash(), cash - std::int64_t(price.Amount));
    EXPECT_EQ(Kits(), held + 2);
    ASSERT_TRUE(Press("PanelPopupItemReward", "00_Reward"));
    EXPECT_TRUE(ShownWithin("PanelPopupItemInfo", 2)) << "the explanation opens in front of the bought item";
    ASSERT_TRUE(Press("PanelPopupItemInfo", "OnButton_Close"));
    ASSERT_TRUE(TakeRewards());
    EXPECT_TRUE(ui.CanPress("PanelMenuStore", "zelt2.heal_revive_kit.heal_kit")) << "the player may buy more";
}

TEST_F(StoreScreen, AProductsTileSaysHowManyThePlayerHasAndHowManyMoreFit) {
    ASSERT_TRUE(OpenStore());
    const char* product = "zelt2.boosts.xp_boost_1";
    const Thing boost{ItemInfo(*Goods().GetStoreDataItem(product))};
    ItemInventory& items = *PlayerData::Instance->m_PlayerInventory->m_ItemsInventory;
    items.Add(boost, 7 - items.Count(boost));
    UIManager::Instance->ShowStoreProduct(product, true);
    ASSERT_TRUE(ShownWithin("PanelPopupStoreItemInfo", 5));
    EXPECT_EQ(ui.Text("PanelPopupStoreItemInfo", "labelTimer"), "You have 7, with room for 3 more");
}

TEST_F(StoreScreen, AnItemChosenInAProductsPopupIsAlsoShownOnItsTile) {
    ASSERT_TRUE(OpenStore() && Press("PanelMenuStore", "Section_1"));
    const std::string before = ui.Text("PanelMenuStoreItemContainerObject", "labelContents");
    UIManager::Instance->ShowStoreProduct("zelt2.container.class_parts", true);
    ASSERT_TRUE(Press("PanelPopupStoreBundleInfo", "OnButton_NextChoice"));
    const std::string chosen = ui.Text("PanelPopupStoreBundleInfo", "labelTitle");
    Walkthrough::Hold(engine::Key::Escape);
    engine::RunFrames(60);
    const std::string after = ui.Text("PanelMenuStoreItemContainerObject", "labelContents");
    EXPECT_NE(after, before);
    EXPECT_TRUE(after.ends_with(chosen)) << after << ", not " << chosen;
}

TEST_F(StoreScreen, ThePartsForTheStrongestRobotsNextRankComeIntoViewFirst) {
    ASSERT_TRUE(OpenStore());
    PlayerData::Instance->AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_5, 1);
    const Ptr<CharacterDetails> robot = PlayerData::Instance->GetTopCharacters(1).at(0);
    ASSERT_GE(robot->MaxRank(), 4);
    const char* parts[] = {"tier_1.basic", "tier_2.advanced", "tier_3.basic", "tier_4.advanced"};
    for (robot->m_currentRank = 0; robot->m_currentRank < 4; ++robot->m_currentRank) {
        ASSERT_TRUE(Press("PanelMenuStore", "Section_3"));
        engine::RunFrames(60);
        EXPECT_TRUE(
            ui.CanPress("PanelMenuStore", std::string("zelt2.char_rankup_material.") + parts[robot->m_currentRank]))
            << parts[robot->m_currentRank];
        ASSERT_TRUE(Press("PanelMenuStore", "Section_4"));
        engine::RunFrames(60);
    }
}

TEST_F(StoreScreen, AnItemOfABundleExplainsItself) {
    ASSERT_TRUE(OpenStore());
    UIManager::Instance->ShowStoreProduct("zelt2.container.class_parts", true);
    ASSERT_TRUE(Press("PanelPopupStoreBundleInfo", "OnButton_Select"));
    ASSERT_TRUE(ShownWithin("PanelPopupItemInfo", 2));
    EXPECT_NE(ui.Text("PanelPopupItemInfo", "labelInfo"), "");
    ASSERT_TRUE(Press("PanelPopupItemInfo", "OnButton_Close"));
    EXPECT_TRUE(ShownWithin("PanelPopupStoreBundleInfo", 2)) << "the player can still buy the bundle";
}

TEST_F(StoreScreen, AProductOpenedFromAnotherScreenLeadsBackAndLeavesNoSectionHidden) {
    ASSERT_TRUE(Start());
    std::vector<StoreSection>& sections = Goods().m_StoreData.m_StoreSectionList;
    sections[2].m_StoreSectionDisplay = eStoreDisplay::IAP, sections[4].m_StoreSectionDisplay = eStoreDisplay::ITEMS;
    Settings::SetText("SeenOffers", "");
    const int isNew = Goods().GetStoreSectionBadge(0);
    ASSERT_GT(isNew, Goods().GetStoreSectionBadge(0, true));
    UIManager::Instance->ShowStoreProduct("zelt2.heal_revive_kit.heal_kit", false);
    ASSERT_TRUE(ComesIn("PanelMenuStore"));
    engine::RunFrames(60);
    EXPECT_FALSE(ui.CanPress("PanelMenuStore", "Section_2"));
    EXPECT_EQ(Goods().GetStoreSectionBadge(0), isNew) << "the player hasn't seen that section";
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back"));
    ASSERT_TRUE(ComesIn("PanelMenuHome")) << "not to another section";
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_7") && ComesIn("PanelMenuStore"));
    EXPECT_TRUE(ui.CanPress("PanelMenuStore", "Section_2"));
    EXPECT_EQ(dynamic_cast<PanelMenuStore&>(*ui.Find("PanelMenuStore")).State(),
              Goods().GetStoreSectionDefault(eStoreDisplay::ALL))
        << "its tab opens the first section";
}

TEST_F(StoreScreen, LootCasesShowTheirPossibleContentPageByPage) {
    ASSERT_TRUE(OpenStore());
    auto pages = [this] {
        std::string read;
        for (UILabel* label : ui.Find("PanelMenuStore")->Object().GetAllInChildren<UILabel>())
            if (label->Object().name == "labelPageNo") read += label->Text() + " ";
        return read;
    };
    const std::string first = pages();
    ASSERT_NE(first.find("1/"), first.npos);
    EXPECT_TRUE(RunUntil([&] { return pages() != first; }, 6));
}

TEST_F(StoreScreen, NewsAboutAProductWithAChoiceLeadsToItsTile) {
    ASSERT_TRUE(OpenStore());
    ScreenTarget news{UIFeedNavigation::STORE_OFFERS, "zelt2.container.class_parts"};
    // The next lines turn this product into an offer with a choice, because the store sells such offers only on
    // Sundays.
    Ptr<StoreDataItem> goods = Goods().GetStoreDataItem(news.product);
    goods->m_ItemCategory = eItemCategory::CONTAINER_OFFER;
    goods->m_Choices = {Goods().GetStoreDataItem("zelt2.heal_revive_kit.heal_kit")};
    for (bool isWanted : {false, true}) {
        if (isWanted) news.explains = true;
        news.Open();
        EXPECT_EQ(RunUntil([] { return PopupManager::Instance->PopupActive(); }, 3), isWanted);
    }
}

TEST_F(StoreScreen, TheBonusOfABundleIsShownBeforeTheChoice) {
    ASSERT_TRUE(Start());
    Ptr<StoreDataItem> pack = Goods().GetStoreDataItem("zelt2.item_bundle.supplies");
    pack->m_IsBonusReward = true, pack->bonusRewardList = {RewardItem(eCurrency::Gold, 7)};
    PanelMenuStoreEvents::OnStoreBundleChoiceEvent(pack, pack, "");
    ASSERT_TRUE(ComesIn("PanelPopupStoreBundleChoice") && Press("PanelPopupStoreBundleChoice", "OnButton_Bonus"));
    EXPECT_TRUE(ShownWithin("PanelPopupRewards", 5));
}

TEST_F(StoreScreen, AProductWithExtraUnitsAlsoShowsItsUsualQuantity) {
    ASSERT_TRUE(Start());
    Ptr<StoreDataItem> kit = Goods().GetStoreDataItem("zelt2.heal_revive_kit.heal_kit");
    for (int more : {0, 2}) {
        kit->m_QtyBonus = more;
        for (bool isAdvertised : {true, false}) {
            kit->m_VARDO_IsOfferItem = kit->m_VARDO_IsOfferItemVisible = isAdvertised;
            EXPECT_EQ(StoreLook::Of(*kit).tag, more && isAdvertised ? "200% MORE" : "");
        }
        UIManager::Instance->ShowStoreProduct(kit->m_ItemID, true);
        ASSERT_TRUE(ComesIn("PanelPopupStoreItemInfo"));
        EXPECT_EQ(ui.Text("PanelPopupStoreItemInfo", "labelQuantityDiscount"), more ? "x1" : "");
        Walkthrough::Hold(engine::Key::Escape);
        engine::RunFrames(60);
    }
}

TEST_F(StoreScreen, ABonusThatHasEndedIsNoLongerPromised) {
    ASSERT_TRUE(OpenStore());
    Ptr<StoreDataItem> kit = Goods().GetStoreDataItem("zelt2.heal_revive_kit.heal_kit_xl");
    kit->m_QtyBonus = 2;
    UIManager::Instance->ShowStoreProduct(kit->m_ItemID, true);
    ASSERT_TRUE(ComesIn("PanelPopupStoreItemInfo"));
    EXPECT_EQ(ui.Text("PanelPopupStoreItemInfo", "labelCount"), "x3");
    kit->m_QtyBonus = 0;
    engine::RunFrames(60);
    EXPECT_EQ(ui.Text("PanelPopupStoreItemInfo", "labelCount"), "x1");

    auto onTile = [&] {
        for (auto* tile : engine::FindAll<PanelMenuStoreItem>())
            if (tile->Sold(kit->m_ItemID))
                return tile->Object().FindChild("labelCount")->Get<engine::UILabel>()->Text();
        return std::string();
    };
    for (int more : {2, 0}) {
        kit->m_QtyBonus = more;
        engine::RunFrames(60);
        EXPECT_EQ(onTile(), "x" + std::to_string(1 + more));
    }
}

TEST_F(StoreScreen, AProductsMissingPictureIsReplacedByAnother) {
    ASSERT_TRUE(Start());
    StoreDataItem pack;
    for (auto [own, shown] : {std::pair("", "BundleCommon"),
                              {"StoreCash1", "StoreCash1"},
                              {"http://127.0.0.1:1/pack.png", "BundleCommon"}}) {
        pack.m_Icon = own;
        EXPECT_EQ(PanelMenuStoreItem::PictureOf(pack, "BundleCommon"), shown);
    }
}

TEST_F(StoreScreen, AProductsTileShowsItsPurchaseLimitBesideACountdown) {
    ASSERT_TRUE(Start());
    Ptr<StoreDataItem> boost = Goods().GetStoreDataItem("zelt2.boosts.xp_boost_1");
    boost->m_IsAvailableOnAds = false;
    boost->m_PurchaseLimitCount = 3, boost->m_PurchaseLimitDurationHrs = 24;
    boost->m_eItemTimerType = eItemTimerType::VISIBILITY;
    boost->m_StartTime = 0, boost->m_EndTime = GameClock::Seconds() + 7200;
    UIManager::Instance->ShowStoreProduct(boost->m_ItemID);
    ASSERT_TRUE(ComesIn("PanelMenuStore"));
    std::string told;
    for (auto* tile : engine::FindAll<PanelMenuStoreItem>())
        if (tile->Sold(boost->m_ItemID)) told = tile->Object().FindChild("labelTag")->Get<engine::UILabel>()->Text();
    EXPECT_EQ(told, "3/3 left");
}

TEST_F(StoreScreen, AProductWithAChoiceSaysWhenItsSelectedItemIsSoldOut) {
    ASSERT_TRUE(Start());
    StoreDataItem several = *Goods().GetStoreDataItem("zelt2.container.class_case");
    auto choice = Make<StoreDataItem>(*Goods().GetStoreDataItem("zelt2.boosts.xp_boost_1"));
    choice->m_PurchaseLimitCount = 1, choice->m_PurchaseLimitDurationHrs = 24;
    several.m_Choices = {choice};
    EXPECT_EQ(StoreLook::Of(several).again, "");
    const std::int64_t today = choice->GetPurchaseLimitId(GameClock::Seconds());
    StoreRecords::Instance->m_StoreData->SetPurchaseCount(choice->m_ItemID, 1, today);
    EXPECT_NE(StoreLook::Of(several).again, "");
}

// There is a gift every day.
TEST_F(StoreScreen, AGiftHasABadgeUntilItIsCollected) {
    ASSERT_TRUE(OpenStore() && Press("PanelMenuStore", "Section_1"));
    Ptr<StoreDataItem> gift;
    Goods().ForEachItem([&](auto& item) {
        if (item->GetItemValid() && item->IsWaitingGift()) gift = item;
    });
    ASSERT_TRUE(gift);
    EXPECT_EQ(ui.Badge("Section_0"), 1) << "the section where the player finds it first";
    EXPECT_EQ(ui.Badge("Nav_7"), 1) << "seen offers have no badge, but an uncollected gift has one";
    UIManager::Instance->ShowStoreProduct(gift->m_ItemID, true);
    ASSERT_TRUE(Press("PanelPopupStoreItemInfo", "OnButton_Purchase"));
    ASSERT_TRUE(TakeRewards());
    EXPECT_NE(ui.Badge("Nav_7"), 1);
}

TEST_F(StoreScreen, NoKeyPaysBeforeThePlayerHasSelectedThePrice) {
    ASSERT_TRUE(OpenStore());
    auto chosen = [] {
        auto touches = engine::FindAll<engine::UICollider>();
        auto at = std::ranges::find_if(touches, [](auto* touch) { return touch->Object().FindChild("_chosen"); });
        return at == touches.end() ? "" : (*at)->handler;
    };
    const std::string kit = "zelt2.heal_revive_kit.heal_kit";
    for (bool isLedThere : {false, true}) {
        if (isLedThere) UIManager::Instance->ShowStoreProduct(kit);
        else ASSERT_TRUE(Press("PanelMenuStore", "Section_4") && Press("PanelMenuStore", kit));
        ASSERT_TRUE(ComesIn("PanelPopupStoreItemInfo"));
        std::int64_t cash = Wallet().Cash();
        if (isLedThere) Walkthrough::Hold(engine::Key::Right);  // the player uses the arrow keys
        for (int press = 0; press < 3 && ui.Find("PanelPopupStoreItemInfo"); ++press, engine::RunFrames(60))
            Walkthrough::Hold(engine::Key::Return);
        EXPECT_FALSE(ui.Find("PanelPopupStoreItemInfo"));
        EXPECT_EQ(Wallet().Cash(), cash);

        UIManager::Instance->ShowStoreProduct(kit, true);
        ASSERT_TRUE(ComesIn("PanelPopupStoreItemInfo"));
        for (int left = 20; left-- && chosen() != "OnButton_Purchase";) Walkthrough::Hold(engine::Key::Tab);
        Walkthrough::Hold(engine::Key::Return);
        engine::RunFrames(60);
        EXPECT_LT(Wallet().Cash(), cash);
        ASSERT_TRUE(TakeRewards());
    }
}

TEST_F(StoreScreen, APressDuringTheAppearanceOfAnOfferBuysNothing) {
    ASSERT_TRUE(OpenStore());
    auto offer = Make<StoreDataItem>(*Goods().GetStoreDataItem("zelt2.heal_revive_kit.heal_kit"));
    offer->m_OfferTag = "STARTER";
    PanelMenuStoreEvents::OnStoreAttemptInfoEvent(offer, true, "");
    std::int64_t cash = Wallet().Cash();
    ASSERT_TRUE(Press("PanelPopupStoreItemInfo", "OnButton_Purchase"));
    EXPECT_EQ(Wallet().Cash(), cash);
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelPopupStoreItemInfo", "OnButton_Purchase"));
    EXPECT_LT(Wallet().Cash(), cash);
}

TEST_F(StoreScreen, WithoutProductsTheStoreOpensAndCanBeLeft) {
    ASSERT_TRUE(Start());
    Goods().m_StoreData.m_StoreSectionList.clear();
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_7") && ShownWithin("PanelMenuStore", 5));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0"));
    EXPECT_TRUE(ShownWithin("PanelMenuHome", 5));
}

TEST_F(StoreScreen, ABoughtLootCaseIsOpenedAtOnce) {
    ASSERT_TRUE(OpenStore() && ShowPremiumCase());
    ASSERT_TRUE(Press("PanelPopupStoreItemInfo", "OnButton_Purchase"));
    ASSERT_TRUE(TakeRewards());
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuLoot", "OnButton_GachaOpen"); }, 5));
    for (const char* before : {"PanelMenuStore", "PanelMenuHome"}) {
        ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back"));
        EXPECT_TRUE(ComesIn(before)) << "after the case the way back is the same as before";
    }
}

TEST_F(StoreScreen, APlayerWithoutGoldIsShownWhereToEarnSome) {
    ASSERT_TRUE(OpenStore());
    std::int64_t gold = Wallet().Gold();
    UIManager::Instance->ShowStoreProduct("zelt2.item_bundle.premium_10", true);
    ASSERT_TRUE(Press("PanelPopupStoreBundleSimple", "OnButton_Purchase"));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    EXPECT_TRUE(ShownWithin("PanelMenuObjectives", 5));
    EXPECT_EQ(Wallet().Gold(), gold);
}

TEST_F(StoreScreen, AnOfferBeforeATitleFightComesOnceForEachTitle) {
    ASSERT_TRUE(Start());
    bool fights = false;
    Callback<> fight = [&fights] { fights = true; };
    ASSERT_TRUE(StoreOffers::AttemptTitleOffer(eGameMode::STORY_MODE, fight));
    std::int64_t before = Wallet().Gold();
    ASSERT_TRUE(ComesIn("PanelPopupUpgradeOffer"));
    Walkthrough::Hold(engine::Key::Return);  // the player doesn't wait for the end of the animation
    EXPECT_TRUE(ui.Find("PanelPopupUpgradeOffer")->Object().FindChild("buttonCost")->IsActiveInScene())
        << "the player sees the price before the next press continues without the offer";
    for (int i = 0; i < 20 && !fights; ++i) Walkthrough::Hold(engine::Key::Return), engine::RunFrames(20);
    EXPECT_TRUE(fights) << "the player continues without the offer";
    EXPECT_EQ(Wallet().Gold(), before) << "no key pays";
    EXPECT_FALSE(StoreOffers::AttemptTitleOffer(eGameMode::STORY_MODE, fight))
        << "after a defeat there is no second offer";
    ASSERT_TRUE(StartAgain());
    EXPECT_FALSE(StoreOffers::AttemptTitleOffer(eGameMode::STORY_MODE, fight));

    // Forgets the offer that was made, as if a new season had begun.
    StoryModeProgressionData::Current()->GetSeasonData(-1)->m_titleOfferItem.clear();
    ASSERT_TRUE(StoreOffers::AttemptTitleOffer(eGameMode::STORY_MODE, fight));
    Wallet().AttemptCredit(eCurrency::Gold, 500);
    std::int64_t gold = Wallet().Gold();
    ASSERT_TRUE(Press("PanelPopupUpgradeOffer", "OnButton_Purchase"));
    EXPECT_LT(Wallet().Gold(), gold);
    ASSERT_TRUE(TakeRewards());
}

TEST_F(StoreScreen, AnOfferLeftForGoldComesBackEvenAfterANewStart) {
    ASSERT_TRUE(Start());
    Wallet().m_Currencies[eCurrency::Gold] = 0;
    MapPosition::Current().m_gameMode = eGameMode::STORY_MODE;
    // Forgets earlier offers, as if a new season had begun.
    StoryModeProgressionData::Current()->GetSeasonData(-1)->m_titleOfferItem.clear();
    ASSERT_TRUE(StoreOffers::AttemptTitleOffer(eGameMode::STORY_MODE, {}));
    ASSERT_TRUE(ComesIn("PanelPopupUpgradeOffer"));
    auto offered = [&] {
        return ui.Find("PanelPopupUpgradeOffer")->Object().Get<PanelPopupUpgradeOffer>()->Offered().Pack();
    };
    const std::string before = offered();
    Walkthrough::Hold(engine::Key::Return);
    ASSERT_TRUE(Press("PanelPopupUpgradeOffer", "OnButton_Store"));
    ASSERT_TRUE(ShownWithin("PanelMenuStore", 5) && StartAgain());
    ASSERT_TRUE(StoreOffers::AttemptTitleOffer(eGameMode::STORY_MODE, {}));
    EXPECT_EQ(offered(), before);
}

TEST_F(StoreScreen, AfterALostFightThereIsAnOfferThatHelps) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(EnterFight());
    Fight::Current().End(false);
    Wallet().m_Currencies[eCurrency::Gold] = 0;
    PanelMenuSquadInfo::ShowAfterFight(PlayerData::Instance->GetTopCharacters(1).at(0));
    GameManager::Instance->AttemptChangeState(eGameState::MENU);
    ASSERT_TRUE(ShownWithin("PanelMenuSquadInfo", 30));
    engine::RunFrames(120);
    EXPECT_FALSE(ui.Find("PanelPopupUpgradeOffer")) << "the player is upgrading a robot";
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    ASSERT_TRUE(ShownWithin("PanelPopupUpgradeOffer", 30));
    ASSERT_TRUE(Press("PanelPopupUpgradeOffer", "OnButton_Store"));
    ASSERT_TRUE(ShownWithin("PanelMenuStore", 5));
    engine::RunFrames(120);
    EXPECT_FALSE(ui.Find("PanelPopupUpgradeOffer"));
    Wallet().AttemptCredit(eCurrency::Gold, 500);
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::LOOT);
    ASSERT_TRUE(ShownWithin("PanelMenuLoot", 5));
    engine::RunFrames(120);
    EXPECT_FALSE(ui.Find("PanelPopupUpgradeOffer")) << "the offer belongs to the page on which it was left";
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    ASSERT_TRUE(ShownWithin("PanelPopupUpgradeOffer", 10)) << "the offer has waited";
    engine::RunFrames(30);
    EXPECT_TRUE(ui.Find("PanelPopupUpgradeOffer")->Object().FindChild("buttonCost")->IsActiveInScene())
        << "the animation isn't repeated";
    EXPECT_TRUE(Press("PanelPopupUpgradeOffer", "OnButton_Purchase"));
}

TEST_F(StoreScreen, AKeyEndsTheAnimationOfAnOfferAndAnotherOneClosesIt) {
    ASSERT_TRUE(Start());
    Walkthrough::Hold(engine::Key::Return);  // the player already uses keys
    ASSERT_TRUE(ShownWithin("PanelMenuSquadSelect", 5));
    ASSERT_TRUE(PanelPopupUpgradeOffer::Open(OfferWarehouse::Instance().m_Upgrade_OfferData->GetUpgradeOffer(
        1, PlayerData::Instance->AllCharacters(), true)));
    std::int64_t gold = Wallet().Gold();
    for (int press = 0; press < 4 && ui.Find("PanelPopupUpgradeOffer"); ++press) {
        engine::RunFrames(90);
        Walkthrough::Hold(engine::Key::Return);
    }
    engine::RunFrames(60);
    EXPECT_FALSE(ui.Find("PanelPopupUpgradeOffer"));
    EXPECT_EQ(Wallet().Gold(), gold);
}

TEST_F(StoreScreen, AnOfferForARobotAppearsWhenThePlayerLeavesItsPage) {
    ASSERT_TRUE(Start());
    PlayerData& player = *PlayerData::Instance;
    player.AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_3, 1);
    auto robot = player.GetOwnedCharacterDetails(eCharacterNames::Zada, eRarity::STAR_3);
    StoreOffers::SuggestUpgrade(*robot, true);
    ASSERT_TRUE(ComesIn("PanelPopupStoreItemInfo"));
    Wallet().AttemptCredit(eCurrency::Gold, 500);
    std::int64_t gold = Wallet().Gold();
    Walkthrough::Hold(engine::Key::Return);
    EXPECT_EQ(MainButton::Find()->handler, "OnButton_Close") << "no key pays for an unexpected offer";
    EXPECT_EQ(Wallet().Gold(), gold);
    ASSERT_TRUE(Press("PanelPopupStoreItemInfo", "OnButton_Purchase"));
    ASSERT_TRUE(TakeRewards());
    eCharacterColors kind = robot->m_characterColors;
    EXPECT_EQ(player.m_PlayerInventory->Count({eItemCategory::OVERDRIVE_MATERIAL, eRarity::STAR_3, kind}), 1);
}

TEST_F(StoreScreen, TheTermsOfASubscriptionCanBeReadBeforeBuying) {
    ASSERT_TRUE(OpenStore());
    PanelPopupSubscriptionInfo::Open(Goods().GetStoreDataItem("zelt2.item_bundle.supplies"));
    for (const char* rules : {"OnButton_eula", "OnButton_Privacy"}) {
        ASSERT_TRUE(ComesIn("PanelPopupSubscriptionInfo"));
        ASSERT_TRUE(Press("PanelPopupSubscriptionInfo", rules));
        ASSERT_TRUE(ComesIn("PanelPopupEula"));
        ASSERT_TRUE(Press("PanelPopupEula", "OnButton_Center"));
    }
}

TEST_F(StoreScreen, ClosingTheTermsOfASubscriptionLeadsBackToItsContent) {
    ASSERT_TRUE(OpenStore());
    Ptr<StoreDataItem> supplies = Goods().GetStoreDataItem("zelt2.item_bundle.supplies");
    supplies->m_inhouseSubscription = false;
    supplies->m_PurchaseType = QVPurchaseType::SUBSCRIPTION, supplies->m_SubscriptionDays = 7;
    Wallet().AttemptCredit(eCurrency::Gold, 1000);
    UIManager::Instance->ShowStoreProduct(supplies->m_ItemID, true);
    for (const char* answer : {"OnButton_Close", "OnButton_Subscribe"}) {
        ASSERT_TRUE(Press("PanelPopupStoreBundleInfo", "OnButton_Purchase"));
        ASSERT_TRUE(Press("PanelPopupSubscriptionInfo", answer));
    }
    ASSERT_TRUE(TakeRewards());
    EXPECT_FALSE(ui.Find("PanelPopupStoreBundleInfo")) << "the subscription is bought";
    UIManager::Instance->ShowStoreProduct(supplies->m_ItemID, true);
    EXPECT_TRUE(ShownWithin("PanelPopupStoreBundleInfo", 5)) << "a running subscription can still be read";
}

TEST_F(StoreScreen, AKitIsBoughtAtOnceAndTheRisingPriceIsExplained) {
    ASSERT_TRUE(OpenStore());
    ItemInfo kit(*Goods().GetStoreDataItem("zelt2.heal_revive_kit.heal_kit_xl"));
    Currency price = ItemShop::Price(kit);
    EXPECT_EQ(price.Type, eCurrency::Cash);
    auto explained = [&] {
        EXPECT_TRUE(Press("PanelMenuStore", "zelt2.heal_revive_kit.heal_kit_xl"));
        std::string text = ui.Text("PanelPopupStoreItemInfo", "labelRisen");
        EXPECT_TRUE(Press("PanelPopupStoreItemInfo", "OnButton_Close"));
        return text;
    };
    ASSERT_TRUE(Press("PanelMenuStore", "Section_4"));
    EXPECT_EQ(explained(), "");
    int held = Kits();
    std::int64_t cash = Wallet().Cash();
    ItemShop::Buy(kit, [] {});
    EXPECT_EQ(Kits(), held + 1);
    EXPECT_EQ(Wallet().Cash(), cash - std::int64_t(price.Amount));
    EXPECT_GT(ItemShop::Price(kit).Amount, price.Amount);
    std::string before = FormatText(" {0} ", int(price.Amount)), text = explained();
    EXPECT_NE(text.find(before), text.npos) << text;

    Ptr<StoreDataItem> other = Goods().GetStoreDataItem("zelt2.heal_revive_kit.heal_kit_3xl");
    const auto usual = std::pair(other->m_subType1, *other->m_StoreItemRef);
    other->m_subType1 = kit.Subtype1;
    ASSERT_TRUE(ReadJson(R"({"currencies": {"GOLD": 1}})", *other->m_StoreItemRef));
    EXPECT_EQ(ItemShop::Price(kit).Type, eCurrency::Cash) << "a little gold is worth more than this cash";
    std::tie(other->m_subType1, *other->m_StoreItemRef) = usual;
}

// Some products are only sold on one day of the week, beside the usual ones.
TEST_F(StoreScreen, AMissingLootCaseLeadsToAProductThatIsSoldToday) { EXPECT_TRUE(Start() && ShowPremiumCase()); }

TEST_F(StoreScreen, TheMaterialsOfARobotLeadToTheStore) {
    ASSERT_TRUE(Start());
    Ptr<StoreDataItem> gear;
    Goods().ForEachItem([&](const Ptr<StoreDataItem>& item) {
        if (item->m_ItemCategory == eItemCategory::CHAR_RANKUP_MATERIAL && item->GetItemValid()) gear = item;
    });
    ASSERT_TRUE(gear);
    PanelPopupItemInfo::Open(ItemInfo(*gear));
    ASSERT_TRUE(ComesIn("PanelPopupItemInfo"));
    EXPECT_FALSE(ui.CanPress("PanelPopupItemInfo", "OnButton_Store")) << "on the home page the item may be a prize";
    PopupManager::Instance->AttemptClosePopup();
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_1") && ComesIn("PanelMenuSquadInfo"));
    PanelPopupItemInfo::Open(ItemInfo(*gear));
    ASSERT_TRUE(Press("PanelPopupItemInfo", "OnButton_Store") && ComesIn("PanelPopupStoreItemInfo"));
    EXPECT_EQ(ui.Text("PanelPopupStoreItemInfo", "labelTitle"), StoreLook::GetTitle(*gear));
}

class FirstOffers : public InMenu {};

TEST_F(FirstOffers, ComeManyMinutesApart) {
    ASSERT_TRUE(Start());  // an offer appears at the start
    StoreOffers::Suggest(eIngameOfferPlacement::LEVEL_UP, LevelUpOfferCondition{5});
    engine::RunFrames(10 * 3600);
    EXPECT_FALSE(ui.Find("PanelPopupStoreBundleInfo"));
    EXPECT_TRUE(ShownWithin("PanelPopupStoreBundleInfo", 10 * 60));
}

class StarterPack : public InMenu {};

TEST_F(StarterPack, IsSoldForThreeDaysEvenIfItCouldNotBeShownAtFirst) {
    Settings::SetInt("OfferedOnDay", int(GameClock::Seconds() / 86400));
    ASSERT_TRUE(Start());
    engine::RunFrames(300);
    EXPECT_FALSE(ui.Find("PanelPopupStoreBundleInfo"));
    const std::string pack = "zelt2.item_bundle.starter";
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_7") && ComesIn("PanelMenuStore"));
    ASSERT_TRUE(Press("PanelMenuStore", "Section_1") && Press("PanelMenuStore", pack));
    const std::int64_t begun = GameClock::Seconds();
    for (int hours : {71, 73}) {
        GameClock::SetTest(begun + hours * 3600);
        EXPECT_EQ(bool(OfferManager::Instance().FindProduct(pack)), hours < 72) << hours;
    }
    GameClock::SetTest(0);
}

class OffersOfLevels : public InMenu {};

TEST_F(OffersOfLevels, AllAppearIfSeveralLevelsAreReachedAtOnce) {
    ASSERT_TRUE(Start());
    XpLevels& levels = *PlayerData::Instance->m_XpLevels;
    HearOfLevels();
    levels.AddXp(int(levels.GetXpRequired(levels.m_CurrentXpLevel, 11)));
    levels.levelUpModes.clear();
    ASSERT_TRUE(PanelPopupLevelUp::ShowLevelUp({}));
    auto isOffered = [](const char* product) { return bool(OfferManager::Instance().FindProduct(product)); };
    for (int minute = 0; minute < 45; ++minute, engine::RunFrames(3600)) PopupManager::Instance->AttemptClosePopup();
    EXPECT_TRUE(isOffered("zelt2.item_bundle.level_5"));
    EXPECT_TRUE(isOffered("zelt2.item_bundle.level_10"));
}

class OfferOfALevel : public InMenu {};

TEST_F(OfferOfALevel, WaitsUntilThePlayerIsHomeAndIsInTheStoreMeanwhile) {
    ASSERT_TRUE(Start());
    StoreOffers::Suggest(eIngameOfferPlacement::LEVEL_UP, LevelUpOfferCondition{5});
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight") && EnterFight());
    Fight::Current().End(false);
    GameManager::Instance->AttemptChangeState(eGameState::MENU);
    ASSERT_TRUE(ShownWithin("PanelMenuHome", 30));
    EXPECT_TRUE(ShownWithin("PanelPopupStoreBundleInfo", 16 * 60));

    StoreOffers::Suggest(eIngameOfferPlacement::LEVEL_UP, LevelUpOfferCondition{10});
    engine::RunFrames(60);
    ASSERT_TRUE(StartAgain());
    EXPECT_TRUE(OfferManager::Instance().FindProduct("zelt2.item_bundle.level_10"));
}
