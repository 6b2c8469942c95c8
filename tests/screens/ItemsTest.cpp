#include "InMenu.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/BoostTypes.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/UIRoot.h"
#include "hub/GameManager.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/items/Boosts.h"
#include "player/items/Gacha.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemLists.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/RewardTables.h"
#include "player/items/UpgradeMaterials.h"
#include "player/items/Warehouse.h"
#include "player/store/StoreDataItem.h"
#include "player/store/StoreDataManager.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/frame/UIManager.h"
#include "screens/items/ItemLook.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/items/PanelPopupItemInfo.h"
#include "screens/items/PanelPopupItemReward.h"
#include "screens/items/RewardFlight.h"
#include "screens/loot/ItemUse.h"
#include "screens/rewards/PanelPopupRewards.h"
#include "tester/Walkthrough.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelTooltipEvents.h"

namespace {

using Category = eItemCategory;

// Every kind of item that the content defines and that a player can own or get, except overdrive materials.
std::vector<ItemInfo> EveryKind() {
    const Warehouse& all = Warehouse::Instance();
    std::vector<ItemInfo> kinds;
    auto add = [&](Category category, int from, int to) {
        for (int type = from; type <= to; ++type) kinds.emplace_back(category, type, 0);
    };
    for (const auto& [thing, definition] : all.Things)
        if (thing.category != Category::OVERDRIVE_MATERIAL) kinds.emplace_back(thing.category, thing.a, thing.b);
    for (auto& loot : all.MyGachaWarehouse->m_GachaCollectionList) {
        kinds.emplace_back(Category::GACHA, Number(loot->m_eGachaCollectionType), 0);
        if (loot->m_IsShardGacha) kinds.emplace_back(Category::GACHA_SHARDS, Number(loot->m_eGachaCollectionType), 0);
    }
    for (int currency : {0, 1, 2, 3, 5, 7, 8}) kinds.emplace_back(Category::CURRENCY, currency, -1);
    add(Category::REWARD_BOX, 1, 8);
    add(Category::BADGE, 1, 10);
    add(Category::XP, 0, 0);
    add(Category::GACHA_SHARED_KEYS, 0, 0);
    return kinds;
}

bool IsText(const std::string& text) {
    return !text.empty() && text.find("k_") == text.npos && text.find('{') == text.npos;
}

struct ItemPopups : InMenu {
    static PlayerData& Player() { return *PlayerData::Instance; }
};

}  // namespace

TEST(ItemTexts, EveryItemHasATitleADescriptionAndASource) {
    auto kinds = EveryKind();
    EXPECT_GT(kinds.size(), 150u);
    for (const ItemInfo& kind : kinds) {
        SCOPED_TRACE(kind.ToString());
        EXPECT_PRED1(IsText, ItemLook::GetTitle(kind));
        EXPECT_PRED1(IsText, ItemLook::GetSource(kind));
        auto loot = kind.Item == Category::GACHA
                        ? Warehouse::Instance().MyGachaWarehouse->GetGachaReference(GachaType(kind.Subtype1))
                        : nullptr;
        if (loot) EXPECT_FALSE(loot->GetGachaInfo().empty()) << "a case says what it can contain";
        else EXPECT_PRED1(IsText, ItemLook::GetDesc(kind));
        std::string picture = loot ? loot->m_Path2DBase : ItemLook::GetIcon(kind);
        EXPECT_TRUE(engine::Theme::HasSprite(picture)) << picture;
        EXPECT_NE(picture == "Check", kind.Item != Category::GACHA_SHARED_KEYS);
        EXPECT_TRUE(!loot || engine::Theme::HasSprite(loot->m_Path2DOverlay1));
    }
}

// Otherwise the player would look for the item in fights, which never give it.
TEST_F(ItemPopups, AnItemThatOnlyTheStoreHasSaysSo) {
    ASSERT_TRUE(Start());
    auto isInACase = [](const ItemInfo& thing) {
        return std::ranges::any_of(Warehouse::Instance().MyGachaWarehouse->m_GachaCollectionList, [&](auto& loot) {
            return std::ranges::any_of(loot->GetGachaInfo(), [&](auto& held) {
                return held.Item == thing.Item && held.Subtype1 == thing.Subtype1;
            });
        });
    };
    StoreDataManager::Instance->ForEachItem([&](auto& sold) {
        ItemInfo thing(*sold);
        bool isItsOwn = thing.Item == Category::GACHA || thing.Item == Category::ITEM_BUNDLE || sold->IsContainer();
        if (isItsOwn || thing.IsMoney() || isInACase(thing)) return;
        std::string source = ToLower(ItemLook::GetSource(thing));  // some items have no source
        EXPECT_TRUE(source.empty() || source.find("store") != std::string::npos) << thing.ToString() << ": " << source;
    });
    for (auto& loot : Warehouse::Instance().MyGachaWarehouse->m_GachaCollectionList)
        for (const ItemInfo& held : loot->GetGachaInfo()) {
            bool isOnlySold = ItemLook::GetSource(held) == Localize("k_SOURCE_Store");
            EXPECT_FALSE(isOnlySold && held.Item == Category::HEAL_REVIVE_KIT) << held.ToString();
        }
}

TEST_F(ItemPopups, BeforeUseAPopupSaysWhatAnItemDoes) {
    ASSERT_TRUE(Start());
    Player().m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT)->SetEnergyLevel(1);
    const std::pair<Thing, const char*> things[] = {
        {{Category::ENERGY_REFILLS, eEnergyRefillsTypes::ENERGY_REFILLS_UNITS}, "Add 5?"},
        {{Category::BOOSTS, eBoostID::SUPER_BOOST_ZADUZOD_1}, "Spotlight robots are 25% stronger for 60 minutes."}};
    for (auto& [thing, promise] : things) {
        ItemUse::Ask(ItemFamily::Unit(thing));
        ASSERT_TRUE(ComesIn("PanelPopupYesNo"));
        EXPECT_TRUE(ui.Text("PanelPopupYesNo", "labelInfo").ends_with(promise));
        ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Left"));
    }
}

TEST_F(ItemPopups, TheEffectOfAKitIsReadableOnASmallTile) {
    ASSERT_TRUE(Start());
    auto* tile = Layout::Create<PanelMenuItemObject>("03_UI_Assets/Prefabs/Menu/PanelMenuItemSmallObject",
                                                     &UIRoot::Get().Object());
    // Factors by which a tile shrinks on the card of an alliance event.
    constexpr float Card = 0.905f, Row = 0.86f;
    tile->transform().SetLocalScale(glm::vec3(Card * Row));
    for (const ItemInfo& thing : EveryKind()) {
        if (thing.Item != Category::HEAL_REVIVE_KIT && thing.Item != Category::ALLIANCE_HEAL_REVIVE_KIT) continue;
        tile->EnableItem(ItemFamily::Unit(thing));
        for (const std::string& warning : Layout::Warnings(tile->Object(), true)) ADD_FAILURE() << warning;
    }
}

TEST_F(ItemPopups, TheNumberOnAnItemsSmallPictureLeavesThePictureRecognisable) {
    ASSERT_TRUE(Start());
    auto* tile = Layout::Create<PanelMenuItemObject>("03_UI_Assets/Prefabs/Menu/PanelMenuItemSmallObject",
                                                     &UIRoot::Get().Object());
    auto area = [&](const char* part) {
        return tile->Object().FindChild(part)->Get<engine::UIWidget>()->RectIn(tile->Object());
    };
    auto sizeOf = [](const UIRect& rect) { return rect.IsEmpty() ? 0 : rect.Width() * rect.Height(); };
    for (bool isLarger : {false, true}) {
        engine::UILabel::SetLarger(isLarger);
        for (const ItemInfo& kind : EveryKind()) {
            if (kind.Item != Category::HEAL_REVIVE_KIT && kind.Item != Category::CHAR_RANKUP_MATERIAL) continue;
            ItemInfo things = ItemFamily::Unit(kind);
            things.Quantity = 4, things.QuantityMax = 0;
            tile->EnableItem(things);
            const UIRect picture = area("spriteIcon");
            EXPECT_LT(sizeOf(picture.Cut(area("spriteCount"))), sizeOf(picture) / 5) << things.ToString();
        }
    }
    engine::UILabel::SetLarger(false);
}

TEST_F(ItemPopups, ACardShowsAnItemInItsColourWithItsTier) {
    ASSERT_TRUE(Start());
    SceneObject* card = SceneObject::New("card", &UIRoot::Get().Object());
    auto* icon = SceneObject::New("icon", card)->Add<engine::UISprite>();
    auto* mark = SceneObject::New("mark", card)->Add<engine::UISprite>();
    auto* portrait = SceneObject::New("portrait", card)->Add<engine::UITexture>();
    auto show = [&](Category category, int first, int second) {
        ItemLook::Show({category, first, second}, *icon, *mark, *portrait);
    };
    show(Category::CHAR_LEVELUP_MATERIAL, 2, Number(eCharacterColors::COMBAT));
    auto* tier = icon->Object().FindChild("_mark")->Get<engine::UISprite>();
    EXPECT_EQ(tier->SpriteName(), "LevelMatMask2");
    show(Category::GACHA_SHARDS, Number(GachaType::STORY_SHARDS), -1);
    EXPECT_EQ(icon->SpriteName(), "ShardBase");
    EXPECT_FALSE(icon->GetColor() == Color::White);
    EXPECT_EQ(tier->SpriteName(), "") << "the tier of the previous item is gone";
}

TEST_F(ItemPopups, ATooltipClosesWhenItsPlaceShowsAnotherItem) {
    ASSERT_TRUE(Start());
    auto* page = SceneObject::New("page", &UIRoot::Get().Object())->Add<engine::UIGrid>();
    auto show = [page](const ItemInfo& thing) {
        PanelMenuItemObject::ShowSmallItems(*page, {thing});
        engine::RunFrames(30);
        return PanelTooltipEvents::IsActive();
    };
    const ItemInfo loot(Category::GACHA, Number(GachaType::PREMIUM));
    show(loot);
    page->Object().Child(0)->Get<engine::UICollider>()->OnPointed();
    EXPECT_TRUE(show(loot));
    EXPECT_FALSE(show(eCurrency::Gold)) << "another page shows something else at this place";
}

TEST(ItemTexts, QuestsAndLootCasesHaveANameForEachFamilyOfItems) {
    for (const ItemFamily& family : ItemFamily::All())
        EXPECT_NE(ItemLists::GetItemCatName(family.category, -1, -1), NameOf(family.category));
}

TEST_F(ItemPopups, AnOverdriveIsShownAfterTheRewardThatCausedIt) {
    ASSERT_TRUE(Start() && Press("PanelMenuNavigation", "Nav_1"));
    Player().AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_2, 2);
    RewardAnalyser::CacheRewards(eGameMode::MAX, "An episode", "", {{eCurrency::Gold, 5}});
    RewardAnalyser::CacheOverdrive(eCharacterNames::Zada, eRarity::STAR_2, 1);
    engine::RunFrames(180);
    EXPECT_FALSE(ui.Find("PanelPopupOverdriveReward")) << "the story shows its prize first";
    ASSERT_TRUE(RewardAnalyser::DisplayCachedRewards(eGameMode::MAX, {}) && TakeRewards());
    EXPECT_TRUE(ShownWithin("PanelPopupOverdriveReward", 5));
}

TEST_F(ItemPopups, ACopyOfARobotGivesAnOverdriveUpToTheHighestLevel) {
    ASSERT_TRUE(Start());
    const int most = GameVariables::Instance().CharData.MAX_OVERDRIVE_COUNT;
    auto owned = Player().GetOwnedCharacter(eCharacterNames::Zada, eRarity::STAR_2);
    Player().AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_2, most - (owned ? owned->Quantity() : 0));
    for (const char* title : {"k_OVERDRIVE_RWD_TITLE", "k_OVERDRIVE_DUPE_TITLE"}) {
        Player().AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_2, 1);
        RewardAnalyser::CacheOverdrive(eCharacterNames::Zada, eRarity::STAR_2, 1);
        ASSERT_TRUE(RewardAnalyser::DisplayOverdriveRewards({}) && ShownWithin("PanelPopupOverdriveReward", 5));
        EXPECT_EQ(ui.Text("PanelPopupOverdriveReward", "labelTitle"), Localize(title));
        for (int presses = 2; presses--;) ASSERT_TRUE(Press("PanelPopupOverdriveReward", "OnButton_Center"));
        ASSERT_TRUE(RunUntil([&] { return !ui.Find("PanelPopupOverdriveReward"); }, 10));
    }
}

TEST_F(ItemPopups, SeveralCopiesOfARobotShowOnlyTheRewardsThatThePlayerGot) {
    ASSERT_TRUE(Start());
    Player().AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_2, 1);
    Reward& each = Warehouse::Instance().MyOverDriveRwdData->m_CharRarityRwds.at(Number(eRarity::STAR_2));
    const Reward usual = std::exchange(each, Reward({{eCurrency::Gold, 5}, {Category::BOOSTS, 1, -1, 1, 0.5f}}));
    const std::int64_t before = Player().m_wallet->Gold();
    RewardAnalyser::ProcessItem({eCharacterNames::Zada, eRarity::STAR_2}, 3);
    EXPECT_EQ(Player().m_wallet->Gold(), before + 15);
    EXPECT_TRUE(RewardAnalyser::DisplayOverdriveRewards({}) && ShownWithin("PanelPopupOverdriveReward", 5));
    each = usual;
    ASSERT_TRUE(Press("PanelPopupOverdriveReward", "OnButton_Center"));  // ends the animation
    EXPECT_EQ(ui.Text("00_Reward", "labelInfo"), "15");
    EXPECT_FALSE(ui.Find("01_Reward")) << "the player didn't get this one";
}

// A prize of an event arrives while the player is in another popup and wants to continue on the page behind it.
TEST_F(ItemPopups, APressMeantForThePageDoesNotCloseANewPopup) {
    ASSERT_TRUE(Start());
    // Frames after which the player presses: while the popup is opening, and just after.
    for (int frames : {12, 25, 33}) {
        PopupManager::Ask("PanelPopupOk", "", {.title = "A robot", .center = "OK"});
        RewardAnalyser::CacheRewards(eGameMode::QUEST, "Lost and Found", "Milestone", {{eCurrency::Cash, 500}});
        engine::RunFrames(180);
        EXPECT_FALSE(ui.Find("PanelPopupItemReward"));
        ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center") && ShownWithin("PanelPopupItemReward", 5));
        engine::RunFrames(frames);
        if (frames == 25) Walkthrough::Hold(engine::Key::Return);
        else ASSERT_TRUE(ui.Press("PanelPopupItemReward", "OnButton_Skip"));
        engine::RunFrames(60);
        EXPECT_TRUE(ui.Find("PanelPopupItemReward")) << frames;
        EXPECT_TRUE(TakeRewards());
    }
}

// A covered popup comes back as it was, and one that had to wait plays its animation from the beginning.
TEST_F(ItemPopups, PopupsThatWaitedOrWereCoveredShowTheirWholeContent) {
    ASSERT_TRUE(Start());
    PopupManager::Ask("PanelPopupOk", "", {.title = "First", .body = "Of all", .center = "OK"});
    Player().AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_2, 2);
    RewardAnalyser::CacheOverdrive(eCharacterNames::Zada, eRarity::STAR_2, 1);
    ASSERT_TRUE(RewardAnalyser::DisplayOverdriveRewards({}));
    engine::RunFrames(120);
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    ASSERT_TRUE(Press("PanelPopupOverdriveReward", "OnButton_Center"));
    EXPECT_TRUE(ui.Find("PanelPopupOverdriveReward")) << "the first press ends the animation";
    ASSERT_TRUE(Press("PanelPopupOverdriveReward", "OnButton_Center"));
    ASSERT_TRUE(RunUntil([&] { return !ui.Find("PanelPopupOverdriveReward"); }, 10));

    std::vector<RewardItem> prize{{eCurrency::Gold, 5}};
    RewardAnalyser::CacheRewards(eGameMode::MAX, "A prize", "", prize);
    ASSERT_TRUE(RewardAnalyser::DisplayCachedRewards(eGameMode::MAX, {}));
    ASSERT_TRUE(Press("PanelPopupItemReward", "00_Reward"));
    EXPECT_TRUE(ShownWithin("PanelPopupItemInfo", 2));
    EXPECT_EQ(ui.Text("PanelPopupItemInfo", "labelTitle"), Localize("k_ITEM_CURRENCY_GOLD"));
    ASSERT_TRUE(Press("PanelPopupItemInfo", "OnButton_Close"));
    EXPECT_TRUE(TakeRewards());

    RewardAnalyser::CacheRewards(eGameMode::MAX, "Episode complete", "It is yours.",
                                 {{eCurrency::Gold, 5}, {eCurrency::Cash, 9}});
    RewardAnalyser::CacheRewards(eGameMode::MAX, "Found", "It is yours. Nobody guards this.", {{eCurrency::Cash, 20}});
    RewardAnalyser::CachePromise("Map", "In the inbox, when the set ends:", {{eCurrency::Gold, 7}});
    for (int reached = 2; reached--;)
        RewardAnalyser::CacheRewards(eGameMode::QUEST, "Quest", "Well done.", {{eCurrency::Cash, 1}});
    ASSERT_TRUE(RewardAnalyser::DisplayCachedRewards(eGameMode::STORY_MODE, {}));
    ASSERT_EQ(RewardAnalyser::cachedRewards.size(), 1) << "one popup for everything so far";
    EXPECT_EQ(RewardAnalyser::cachedRewards[0].Title, "Map") << "later prizes get a popup of their own";
    RewardAnalyser::cachedRewards.clear();
    ASSERT_TRUE(ShownWithin("PanelPopupItemReward", 3));
    EXPECT_EQ(ui.Text("PanelPopupItemReward", "labelTitle"), "Episode complete");
    for (const char* reason : {"Nobody guards this.", "Well done."})
        EXPECT_NE(ui.Text("PanelPopupItemReward", "labelInfo").find(reason), std::string::npos);
    const std::string told = ui.Text("PanelPopupItemReward", "labelInfo");
    EXPECT_EQ(told.find("Quest"), told.rfind("Quest")) << "each reason is named once " << told;
    const std::string info = ui.Text("PanelPopupItemReward", "labelInfo");
    EXPECT_EQ(info.find("It is yours."), info.rfind("It is yours.")) << info;
    EXPECT_TRUE(ui.Find("01_Reward") && !ui.Find("02_Reward")) << "the cash is added up";
    EXPECT_TRUE(TakeRewards());

    std::vector<ItemInfo> twoRows(7, ItemInfo(Category::CURRENCY, 0, -1));
    PopupManager::Open<PanelPopupItemReward>().ShowPopup("Many reasons", "1\n2\n3\n4\n5\n6\n7\n8\n9", twoRows);
    ASSERT_TRUE(ShownWithin("PanelPopupItemReward", 3));
    auto* title = ui.Find("PanelPopupItemReward")->Object().FindChild("labelTitle")->Get<UIWidget>();
    EXPECT_LE(title->RectIn(UIRoot::Get().Object()).top, UIRoot::Screen().y / 2);
    EXPECT_EQ(ui.Text("PanelPopupItemReward", "labelInfo"), "1\n2\n3\n" + Localize("k_REWARD_MORE_REASONS", 6));
    EXPECT_TRUE(TakeRewards());

    auto kinds = EveryKind();
    kinds.erase(kinds.begin() + 40, kinds.end());
    PopupManager::Open<PanelPopupItemReward>().ShowPopup("Many", "", kinds);
    ASSERT_TRUE(ShownWithin("PanelPopupItemReward", 3));
    UIManager::Instance->OnInput_Back();
    engine::RunFrames(60);
    EXPECT_TRUE(ui.Find("PanelPopupItemReward")) << "the back key skips no page";
    EXPECT_TRUE(TakeRewards());

    PopupManager::Open<PanelPopupItemReward>().ShowPopup("One", "", {kinds.front()});
    ASSERT_TRUE(ShownWithin("PanelPopupItemReward", 3));
    UIManager::Instance->OnInput_Back();
    engine::RunFrames(60);
    EXPECT_TRUE(ui.Find("00_Reward")) << "a reward that has just begun to appear isn't skipped";
    EXPECT_TRUE(TakeRewards());

    const RewardItem box(Category::REWARD_BOX, 1, -1, 1);
    RewardAnalyser::CacheRewards(eGameMode::MAX, "A map's end", "", prize);
    RewardAnalyser::CacheBoxes("Box", {{eCurrency::Gold, 777}}, {box});
    ASSERT_TRUE(RewardAnalyser::DisplayCachedRewards(eGameMode::MAX, {}));
    ASSERT_TRUE(ShownWithin("PanelPopupBoxReward", 3)) << "boxes are opened first";
    engine::RunFrames(90);
    UIManager::Instance->OnInput_Back();
    engine::RunFrames(90);
    ASSERT_TRUE(ui.Find("00_Reward")) << "a closed box isn't skipped";
    EXPECT_EQ(ui.Text("00_Reward", "labelInfo"), "777");
    UIManager::Instance->OnInput_Back();
    EXPECT_TRUE(RunUntil([&] { return !ui.Find("PanelPopupBoxReward"); }, 3));
    EXPECT_TRUE(RewardAnalyser::DisplayCachedRewards(eGameMode::MAX, {}) && TakeRewards());

    PanelPopupItemInfo::Open({Category::GACHA, Number(GachaType::PREMIUM), 0});
    ASSERT_TRUE(Press("PanelPopupItemInfo", "OnButton_Info"));
    PopupManager::TellNow("News", "In between");
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    const std::string page = ui.Text("PanelPopupItemGachaInfoObject", "labelPageNo");
    EXPECT_TRUE(RunUntil([&] { return ui.Text("PanelPopupItemGachaInfoObject", "labelPageNo") != page; }, 5))
        << "long lists turn their pages";
    ASSERT_TRUE(Press("PanelPopupItemGachaInfo", "OnButton_Close")) << "the popup with the chances is in front";
    ASSERT_TRUE(Press("PanelPopupItemInfo", "OnButton_Select")) << "each possible content explains itself";
    EXPECT_TRUE(RunUntil([&] { return ui.CanPress("PanelPopupItemInfo", "OnButton_Class"); }, 2));
    ASSERT_TRUE(Press("PanelPopupItemInfo", "OnButton_Close"));

    PanelPopupItemInfo::Open({Category::SEASON_PASS, Number(eSeasonPassType::PASS_1), 0});
    ASSERT_TRUE(Press("PanelPopupItemInfo", "OnButton_SeasonInfo"));
    EXPECT_TRUE(Press("PanelPopupInfoList", "OnButton_Next")) << "the popup about the season pass is in front";
}

TEST_F(ItemPopups, ASectionWithoutCertainPrizesIsHidden) {
    ASSERT_TRUE(Start());
    RewardItem cash(eCurrency::Cash, 100), unlucky = cash;
    unlucky.m_probability = 0.5f;
    for (bool isBoth : {true, false}) {
        auto& popup = PopupManager::Open<PanelPopupRewards>();
        popup.ShowPopup("Prizes", "For its end", {cash}, false, "For all", {isBoth ? cash : unlucky}, false);
        ASSERT_TRUE(ShownWithin("PanelPopupRewards", 3));
        EXPECT_EQ(popup.Object().FindChild("objFight")->IsActive(), isBoth);
        ASSERT_TRUE(Press("PanelPopupRewards", "OnButton_Close"));
        ASSERT_TRUE(RunUntil([&] { return !ui.Find("PanelPopupRewards"); }, 3));
    }
}

TEST_F(ItemPopups, APressWorksWhileARewardIsStillFlying) {
    ASSERT_TRUE(Start());
    auto take = [this] {
        PopupManager::Open<PanelPopupItemReward>().ShowPopup(
            "A case", "", std::vector<ItemInfo>{{Category::GACHA, Number(GachaType::PREMIUM), 0}});
        engine::RunFrames(90);
        return ui.Press("PanelPopupItemReward", "OnButton_Center");
    };
    ASSERT_TRUE(take());
    EXPECT_TRUE(RewardFlight::IsUnderWay());
    engine::RunFrames(15);
    EXPECT_TRUE(ui.Press("PanelMenuNavigation", "Nav_6"));
    EXPECT_TRUE(RewardFlight::IsUnderWay()) << "the reward is still flying";
    EXPECT_TRUE(ShownWithin("PanelMenuLoot", 5));

    UIManager::Instance->ToggleNavigation(false, true);  // as on a page without tabs
    ASSERT_TRUE(take());
    EXPECT_FALSE(RunUntil([] { return UIManager::Instance->NavigationActive(); }, 1)) << "the tabs stay hidden";
}

TEST_F(ItemPopups, TheMoneyBarGoesOnCountingIfARewardClosesBeforeItWasShown) {
    ASSERT_TRUE(Start());
    PopupManager::Ask("PanelPopupOk", "", {.title = "First", .center = "OK"});
    PanelMenuPlayerEvents::OnToggleTallyEvent(false);
    int released = 0;
    struct : engine::Tracked {
    } listener;
    PanelMenuPlayerEvents::OnToggleTallyEvent.Add(&listener, [&](bool tally) { released += tally; });
    auto& reward = PopupManager::Open<PanelPopupItemReward>();
    reward.ShowPopup("Gold", "", std::vector<ItemInfo>{{eCurrency::Gold, 5}});
    PopupManager::Close(&reward);
    EXPECT_EQ(released, 1);
}
