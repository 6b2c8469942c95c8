#include <functional>

#include "InMenu.h"
#include "config/Localization.h"
#include "config/news/UIFeedNavigation.h"
#include "core/BoostTypes.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "engine/base/Text.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UITouch.h"
#include "engine/widgets/UIView.h"
#include "fight/audio/AudioManager.h"
#include "hub/GameManager.h"
#include "hub/ShortcutManager.h"
#include "platform/internet/Online.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/QuestCallbackManager.h"
#include "player/items/Boosts.h"
#include "player/items/Gacha.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "player/items/OwnedGacha.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/StashInventory.h"
#include "player/items/TimedGachaManager.h"
#include "player/items/Warehouse.h"
#include "player/items/XpLevels.h"
#include "screens/frame/PanelNotification.h"
#include "screens/frame/UIManager.h"
#include "screens/loot/PanelMenuLootEvents.h"
#include "screens/loot/PanelMenuLootGachaObject.h"
#include "screens/loot/PanelMenuLootSelectObject.h"
#include "screens/loot/VaultMonitor.h"
#include "tester/Walkthrough.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelNotificationEvents.h"

namespace {

PlayerData& Player() { return *PlayerData::Instance; }
ItemInventory& Items() { return *Player().m_PlayerInventory->m_ItemsInventory; }
int Cases(GachaType type) { return Items().GetGachaQuantity(type); }
void Give(GachaType type, int count) {
    RewardAnalyser::ProcessItem(ItemInfo(eItemCategory::GACHA, Number(type), 0), count);
}

// The player's money, robots and items, to which a loot case can add.
struct Belongings {
    std::int64_t cash = Player().m_wallet->Cash(), gold = Player().m_wallet->Gold();
    std::size_t robots = Player().m_ownedCharacters.size();
    std::string things = Things();
    bool operator==(const Belongings&) const = default;

    static std::string Things() {
        std::string all;
        for (const ItemFamily& family : ItemFamily::All())
            for (const ItemInfo& item : Items().Of(family.category))
                all += item.ToString() + " x" + std::to_string(item.Quantity) + "\n";
        return all;
    }
};

// Whether pictures of the loot case's possible content are running, so that the player can stop them.
bool MayStop(Ui& ui) {
    engine::UIView* show = ui.Find("PanelMenuLootOpen");
    return show && show->Object().FindChild("labelHint")->IsActive();
}

// Drags the first loot case that can be opened to the right by `way`, and calls `meanwhile` before it is dropped.
void Pull(float way, const std::function<void()>& meanwhile = {}) {
    glm::vec2 place(0);
    EXPECT_EQ(Walkthrough::Reach("PanelMenuLootSelectObject", "OnButton_Select", place), "");
    UITouch::Down(0, place);
    for (int i = 1; i <= 10; ++i) {
        UITouch::Move(0, place + glm::vec2(way * float(i) / 10, 0));
        engine::Frame();
    }
    if (meanwhile) meanwhile();
    UITouch::Up(0, place + glm::vec2(way, 0));
    engine::RunFrames(30);
}

using LootSkip = InMenu;  // as a suite of its own, it begins with a new player

// Tests with a premium loot case, whose content the player may exchange for that of a second draw.
class SecondTry : public InMenu {
protected:
    bool IsOffered() {
        return RunUntil([this] { return ui.CanPress("PanelMenuLootReroll", "OnButton_Reroll"); }, 10);
    }
    bool Opens(int cases) {  // gives the player this many cases and two second draws, and opens one case
        if (!Start()) return false;
        Give(GachaType::PREMIUM, cases);
        RewardAnalyser::ProcessItem(ItemInfo(eItemCategory::GACHA_REROLL, 0, 0), 2);
        UIManager::Instance->ShowLootClaim(GachaType::PREMIUM);
        if (!Press("PanelMenuLoot", "OnButton_GachaOpen")) return false;
        return RunUntil([this] { return MayStop(ui); }, 10) && Press("PanelMenuLootOpen", "OnButton_Skip");
    }
};

}  // namespace

TEST_F(InMenu, ALootCaseIsOpenedOnceAndThePlayerKeepsItsContent) {
    ASSERT_TRUE(Start());
    Give(GachaType::ITEMS, 2);
    Belongings before;
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_6"));
    ASSERT_TRUE(Press("PanelMenuLootGachaObject", "OnButton_Claim"));
    ASSERT_TRUE(Press("PanelMenuLoot", "OnButton_GachaOpen"));
    engine::RunFrames(150);
    EXPECT_EQ(Cases(GachaType::ITEMS), 2) << "no case is used while the pictures run";
    ASSERT_TRUE(Press("PanelMenuLootOpen", "OnButton_Skip"));
    EXPECT_EQ(Cases(GachaType::ITEMS), 1);
    Belongings after;
    EXPECT_FALSE(after == before);
    ASSERT_TRUE(RunUntil([&] { return !ui.Find("PanelNotification"); }, 10)) << "an older notification ends";
    PanelNotificationEvents::AddMessage("", "A surprise!", 1, 0);
    engine::RunFrames(120);
    EXPECT_FALSE(ui.Find("PanelNotification")) << "no notification reveals the content before the animation";
    ASSERT_TRUE(Press("PanelPopupItemReward", "OnButton_Center"));
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuLoot", "OnButton_GachaOpen"); }, 10))
        << "the next case can be opened";
    UIManager::Instance->OnInput_Back();
    EXPECT_TRUE(RunUntil([&] { return ui.Find("PanelNotification") != nullptr; }, 3))
        << "the notification waits for the list";
    auto& silent = AudioManager::Instance()->MissingSounds();
    EXPECT_TRUE(silent.empty()) << *silent.begin();

    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(Cases(GachaType::ITEMS), 1);
    EXPECT_TRUE(Belongings() == after);
}

TEST_F(InMenu, ANewLootCaseIsShownAtTheVaultIfThePlayerIsThere) {
    ASSERT_TRUE(Start());
    for (GachaType type : {GachaType::ITEMS, GachaType::CASH}) {
        Give(type, 1);
        UIManager::Instance->ShowLootClaim(type);
        ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuLoot", "OnButton_GachaOpen"); }, 10));
        EXPECT_EQ(ui.Text("PanelMenuLoot", "labelClaimName"), Localize("k_LOOT_" + std::string(engine::NameOf(type))));
    }
}

TEST_F(InMenu, AFreeLootCaseCanBeOpenedTogetherWithTheOneAtTheVault) {
    ASSERT_TRUE(Start());
    for (auto& [type, entry] : Items().m_OwnedGachaInventory) entry->SetQuantity(0);
    auto& free = Items().m_TimedGachaInventory;
    for (auto& [type, entry] : free) entry->SetQuantity(0), entry->StartClock();
    Give(GachaType::ITEMS, 1);
    UIManager::Instance->ShowLootClaim(GachaType::ITEMS);
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuLoot", "OnButton_GachaOpen"); }, 10));
    EXPECT_FALSE(ui.CanPress("PanelMenuLoot", "OnButton_GachaClaimAll")) << "there is a single case";
    free.at(GachaType::HOURLY)->MyTimer().SetTimeInSeconds(GameClock::Seconds() - 1);
    EXPECT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuLoot", "OnButton_GachaClaimAll"); }, 5));
    EXPECT_EQ(ui.Text("PanelMenuLoot", "labelClaimName"), Localize("k_LOOT_ITEMS"))
        << "the player was about to open this case";
}

TEST_F(InMenu, OnlyLootCasesThatComeWithTimeAreAnnounced) {
    ASSERT_TRUE(Start());
    auto& free = Items().m_TimedGachaInventory;
    for (auto& [type, entry] : free) entry->SetQuantity(0), entry->StartClock();
    Give(GachaType::ITEMS, 1);  // not announced here, because the code that gives such a case does that
    auto isTold = [](UIManager::MenuState page) {
        UIManager::Instance->OnMenuUITransition(page);
        engine::RunFrames(60);
        PanelNotificationEvents::AddMessage("k_DUE_CASE", NameOf(page).data(), 1, 0);
        PanelNotificationEvents::ShowPendingNotifications();
        auto* text = PanelNotification::Instance->Object().FindChild("labelMessageDefault")->Get<engine::UILabel>();
        return RunUntil([&] { return text->Text() == NameOf(page); }, 3);
    };
    EXPECT_FALSE(isTold(UIManager::MenuState::SQUAD));
    free.at(GachaType::HOURLY)->SetQuantity(1);
    EXPECT_TRUE(isTold(UIManager::MenuState::SQUAD));
    EXPECT_FALSE(isTold(UIManager::MenuState::LOOT));
    EXPECT_FALSE(isTold(UIManager::MenuState::HOME));
}

TEST_F(InMenu, TheKeyThatOpensALootCaseSkipsNothingOfTheAnimation) {
    ASSERT_TRUE(Start());
    Give(GachaType::ITEMS, 2);
    UIManager::Instance->ShowLootClaim(GachaType::ITEMS);
    auto mayStop = [&] { return MayStop(ui); };
    for (const char* which : {"the first", "the next one"}) {
        SCOPED_TRACE(which);
        ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuLoot", "OnButton_GachaOpen"); }, 10));
        engine::RunFrames(60);
        Walkthrough::Hold(engine::Key::Return);
        EXPECT_FALSE(RunUntil(mayStop, 1.5)) << "the case is still being put down";
        ASSERT_TRUE(RunUntil(mayStop, 3));
        ASSERT_TRUE(Press("PanelMenuLootOpen", "OnButton_Skip"));
        ASSERT_TRUE(Press("PanelPopupItemReward", "OnButton_Center"));
    }
}

TEST_F(SecondTry, TheBarShowsTheMoneyWhileThePlayerDecides) {
    ASSERT_TRUE(Opens(1));
    auto countsWhatComes = [this] {
        if (!IsOffered()) return false;
        EXPECT_FALSE(engine::FindAll<VaultMonitor>().front()->SpinActive());
        Player().m_wallet->AttemptCredit(eCurrency::Cash, 70);
        engine::RunFrames(90);
        return ui.Text("PanelMenuPlayer", "labelCurrencySoft") == FormatText("{0:n0}", Player().m_wallet->Cash());
    };
    ASSERT_TRUE(Press("PanelMenuLootOpen", "OnButton_Skip")) << "while the pictures slow down";
    EXPECT_TRUE(countsWhatComes());
    ASSERT_TRUE(Press("PanelMenuLootReroll", "OnButton_Reroll") && Press("PanelPopupYesNo", "OnButton_Right"));
    engine::RunFrames(120);
    EXPECT_TRUE(countsWhatComes());
}

TEST_F(InMenu, TheMoneyBarRevealsNoPrizesBeforeTheAnimationOfALootCase) {
    ASSERT_TRUE(Start());
    std::string cash = ui.Text("PanelMenuPlayer", "labelCurrencySoft"),
                experience = ui.Text("PanelMenuPlayer", "labelExperience");
    PanelMenuPlayerEvents::OnToggleTallyEvent(false);
    Player().m_wallet->AttemptCredit(eCurrency::Cash, 70);
    Player().m_XpLevels->AddXp(5);
    engine::RunFrames(90);
    EXPECT_EQ(ui.Text("PanelMenuPlayer", "labelCurrencySoft"), cash);
    EXPECT_EQ(ui.Text("PanelMenuPlayer", "labelExperience"), experience);
    PanelMenuPlayerEvents::OnToggleTallyEvent(true);
    engine::RunFrames(90);
    EXPECT_NE(ui.Text("PanelMenuPlayer", "labelCurrencySoft"), cash);
    EXPECT_NE(ui.Text("PanelMenuPlayer", "labelExperience"), experience);
}

TEST_F(InMenu, FromALootCaseTheBackKeyLeadsToTheScreenWhereThePlayerWas) {
    ASSERT_TRUE(Start());
    Give(GachaType::ITEMS, 1);
    auto loot = Warehouse::Instance().MyGachaWarehouse->GetGachaReference(GachaType::ITEMS);
    // Upgrades that the case could still get; with one left, the game asks before it goes on.
    for (int steps : {1, 0}) {
        loot->m_UpgradesLeft = steps;
        UIManager::Instance->ShowLootClaim(GachaType::ITEMS);
        ASSERT_TRUE(steps == 0 || Press("PanelPopupItemGachaEarly", "OnButton_Right"));
        ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuLoot", "OnButton_GachaOpen"); }, 3));
        Walkthrough::Hold(engine::Key::Escape, 4);
        ASSERT_TRUE(ComesIn("PanelMenuHome"));
    }
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_6"));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuLootGachaObject", "OnButton_Claim"));
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuLoot", "OnButton_GachaOpen"); }, 3));
    Walkthrough::Hold(engine::Key::Escape, 4);
    ASSERT_TRUE(Press("PanelMenuLoot", "OnButton_GachaStore")) << "from the list, the store can be opened";
    EXPECT_TRUE(ShownWithin("PanelMenuStore", 5));
}

TEST_F(InMenu, SeveralLootCasesAreOpenedAtOnce) {
    ASSERT_TRUE(Start());
    Give(GachaType::CASH, 1);
    Give(GachaType::ITEMS, 6);
    auto cases = [] {
        int sum = 0;
        for (auto& [type, entry] : Items().m_OwnedGachaInventory) sum += entry->Quantity();
        for (auto& [type, entry] : Items().m_TimedGachaInventory) sum += entry->Quantity();
        return sum;
    };
    int held = cases();  // counted, because cases from earlier tests may have contained further cases
    std::int64_t cash = Player().m_wallet->Cash();
    UIManager::Instance->ShowLootClaim(GachaType::CASH);
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuLoot", "OnButton_GachaClaimAll"); }, 10));
    std::string told = ui.Text("PanelMenuLoot", "labelClaimCases");  // the names of the cases that will be opened
    EXPECT_NE(told.find(Localize("k_LOOT_CASH") + " x1"), told.npos) << told;
    ASSERT_TRUE(Press("PanelMenuLoot", "OnButton_GachaClaimAll"));
    engine::RunFrames(30);
    if (ui.CanPress("PanelPopupYesNo", "OnButton_Right"))  // a warning if second draws are left from earlier tests
        Press("PanelPopupYesNo", "OnButton_Right");
    ASSERT_TRUE(ShownWithin("PanelPopupItemReward", 20)) << "the animation is as long as the content needs";
    ASSERT_TRUE(Press("PanelPopupItemReward", "OnButton_Center"));
    EXPECT_EQ(held - cases(), 5) << "as many cases as the button says";
    EXPECT_EQ(Cases(GachaType::CASH), 0) << "the selected case comes first";
    EXPECT_GE(Player().m_wallet->Cash(), cash);
}

TEST_F(InMenu, LootKeysOpenAtMostFiveCasesAtOnce) {
    ASSERT_TRUE(Start());
    Items().AddGachaSharedKeys(eGachaSharedKeysType::STAR5_S_KEYS, 70);
    UIManager::Instance->ShowLootClaim(GachaType::STAR5_SHARED);
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuLoot", "OnButton_GachaClaimAll"); }, 10));
    EXPECT_EQ(ui.Text("PanelMenuLoot", "labelClaimAll"), Localize("k_BUTTON_OPEN_C", 5));
    Items().m_SharedKeys.clear();
    Items().m_OwnedGachaInventory.erase(GachaType::STAR5_SHARED);
}

TEST_F(InMenu, ATileShowsEverythingForWhichItsLootCaseWaits) {
    ASSERT_TRUE(Start());
    auto loot = Warehouse::Instance().MyGachaWarehouse->GetGachaReference(GachaType::STAR5_SHARED);
    loot->m_OpenEpocTime = GameClock::Seconds() + 3600, loot->AvailableForReRoll = true;
    Items().AddGachaSharedKeys(eGachaSharedKeysType::STAR5_S_KEYS, 3);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_6"));
    engine::RunFrames(60);
    auto cards = engine::FindAll<PanelMenuLootGachaObject>();
    auto card = std::ranges::find(cards, GachaType::STAR5_SHARED, &PanelMenuLootGachaObject::Type);
    ASSERT_NE(card, cards.end());
    auto place = [&](const char* name) {
        SceneObject& part = *(*card)->Object().FindChild(name);
        EXPECT_TRUE(part.IsActive()) << name;
        return engine::UIWidget::BoundsOf(part, (*card)->Object());
    };
    EXPECT_TRUE(place("objTimer").Cut(place("objShards")).IsEmpty());
    EXPECT_TRUE(place("objBadgeKey").Cut(place("objBadgeReroll")).IsEmpty());
    loot->m_OpenEpocTime = 0, loot->AvailableForReRoll = false;
    Items().m_SharedKeys.clear();
    Items().m_OwnedGachaInventory.erase(GachaType::STAR5_SHARED);
}

// For example if the player postpones the tutorial while its case is being opened.
TEST_F(InMenu, TheLootPageIsUsableAfterAnInterruptedAnimation) {
    ASSERT_TRUE(Start());
    Give(GachaType::PREMIUM, 1);
    for (float after : {3.0f, 0.5f}) {
        UIManager::Instance->ShowLootClaim(GachaType::PREMIUM);
        ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuLoot", "OnButton_GachaOpen"); }, 10));
        ASSERT_TRUE(Press("PanelMenuLoot", "OnButton_GachaOpen"));
        engine::RunFrames(int(60 * after));
        EXPECT_EQ(engine::FindAll<VaultMonitor>().empty(), after < 1) << "the wall of the last animation is gone";
        UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
        ASSERT_TRUE(ComesIn("PanelMenuHome"));
        engine::RunFrames(60);
        EXPECT_FALSE(ui.Find("PanelMenuSubNavigation")) << "that page has no tabs";
        ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_6"));
        ASSERT_TRUE(ComesIn("PanelMenuLoot"));
        engine::RunFrames(60);
        EXPECT_FALSE(ui.Find("PanelMenuLootOpen")) << "after " << after << " after";
        ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0"));
        ASSERT_TRUE(ComesIn("PanelMenuHome"));
        if (!Cases(GachaType::PREMIUM)) Give(GachaType::PREMIUM, 1);
    }
}

TEST_F(SecondTry, TheLootPageIsUsableAfterAnInterruptedSecondDraw) {
    ASSERT_TRUE(Opens(2) && IsOffered());
    // As when the player clicks a notification on the desktop.
    ShortcutManager::OnNavigate(UIFeedNavigation::HEADLINERS);
    ASSERT_TRUE(ComesIn("PanelMenuSquadInfo"));
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_6"));
    ASSERT_TRUE(ComesIn("PanelMenuLoot"));
    EXPECT_FALSE(ui.Find("PanelMenuLootReroll"));
    EXPECT_TRUE(ui.CanPress("PanelMenuLootGachaObject", "OnButton_Claim"));
}

TEST_F(SecondTry, TheBackKeyKeepsTheFirstResult) {
    ASSERT_TRUE(Opens(1) && IsOffered());
    const int tries = Items().GetGachaRerollCountTotal();
    Walkthrough::Hold(engine::Key::Escape);
    EXPECT_TRUE(RunUntil([this] { return !ui.Find("PanelMenuLootReroll"); }, 3));
    EXPECT_EQ(Items().GetGachaRerollCountTotal(), tries);
}

TEST_F(InMenu, AnOpenedLootCaseCountsForGoalsHoweverItsAnimationEnds) {
    ASSERT_TRUE(Start());
    struct Listener : engine::Tracked {
        ~Listener() { ExpireMark(); }
    } listener;
    int counted = 0;
    QuestCallbackManager::Instance().m_OnGachaOpen.Add(&listener, [&](auto& cases) { counted += int(cases.size()); });
    Give(GachaType::PREMIUM, 1);
    const int held = Cases(GachaType::PREMIUM);
    UIManager::Instance->ShowLootClaim(GachaType::PREMIUM);
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuLoot", "OnButton_GachaOpen"); }, 10));
    ASSERT_TRUE(Press("PanelMenuLoot", "OnButton_GachaOpen"));
    engine::RunFrames(150);
    ASSERT_TRUE(ui.Press("PanelMenuLootOpen", "OnButton_Skip"));
    ASSERT_TRUE(RunUntil([=] { return Cases(GachaType::PREMIUM) < held; }, 5));
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    ASSERT_TRUE(ComesIn("PanelMenuHome"));
    EXPECT_EQ(counted, 1);
}

TEST_F(InMenu, ShardsBeyondAMultipleOfTheirLimitBecomePremiumShards) {
    ASSERT_TRUE(Start());
    struct {
        int limit, kept, premium;
    } cases[] = {{10, 20, 4}, {0, 0, 34}, {23, 23, 0}};  // with a limit of 0, no shards are kept
    Items().AddGachaShards(GachaType::STORY_SHARDS, 1);
    Items().AddGachaShards(GachaType::PREMIUM_SHARDS, 1);
    auto story = Items().GetGacha(GachaType::STORY_SHARDS), premium = Items().GetGacha(GachaType::PREMIUM_SHARDS);
    Gacha before = *story->m_GachaRef;
    story->m_GachaRef->m_ConvertToPremium = true;
    story->m_GachaRef->m_ConvertPremiumValue = 1.5f;
    for (auto& expected : cases) {
        SCOPED_TRACE(expected.limit);
        story->m_GachaRef->m_MaxShardLimit = expected.limit;
        story->m_TotalShards = 23, premium->m_TotalShards = 0;
        Items().ConvertGachaShardsToPremiuimShards();
        EXPECT_EQ(story->m_TotalShards, expected.kept);
        EXPECT_EQ(premium->m_TotalShards, expected.premium);
    }
    *story->m_GachaRef = before;
}

TEST_F(InMenu, ALootCaseOpensIfItIsDroppedOverTheVault) {
    ASSERT_TRUE(Start());
    Give(GachaType::ITEMS, 1);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_6"));
    ASSERT_TRUE(Press("PanelMenuLootGachaObject", "OnButton_Claim"));
    engine::RunFrames(30);
    Pull(100);
    EXPECT_FALSE(ui.Find("PanelMenuLootOpen"));
    // While the player drags the case, another page opens, for example because of a notification on the desktop.
    Pull(900, [] { UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME); });
    ASSERT_TRUE(ComesIn("PanelMenuHome") && Press("PanelMenuNavigation", "Nav_6") && ComesIn("PanelMenuLoot"));
    ASSERT_TRUE(Press("PanelMenuLootGachaObject", "OnButton_Claim"));
    engine::RunFrames(30);
    SetOnlineForTests(false);
    Pull(900);
    SetOnlineForTests({});
    EXPECT_FALSE(ui.Find("PanelMenuLootOpen"));
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    engine::RunFrames(60);
    Pull(900);
    EXPECT_TRUE(ui.Find("PanelMenuLootOpen"));
}

TEST_F(InMenu, TheBackButtonWorksAfterAKeyHasOpenedADraggedLootCase) {
    ASSERT_TRUE(Start());
    Give(GachaType::ITEMS, 2);
    UIManager::Instance->ShowLootClaim(GachaType::ITEMS);
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuLoot", "OnButton_GachaOpen"); }, 10));
    Pull(100, [] { Walkthrough::Hold(engine::Key::Return); });
    ASSERT_TRUE(Press("PanelMenuLootOpen", "OnButton_SkipAll"));
    ASSERT_TRUE(Press("PanelPopupItemReward", "OnButton_Center"));
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuLoot", "OnButton_GachaOpen"); }, 10));
    Walkthrough::Hold(engine::Key::Escape);
    EXPECT_TRUE(ComesIn("PanelMenuHome"));
}

TEST_F(InMenu, ALongListScrollsToTheRequestedLootCase) {
    ASSERT_TRUE(Start());
    for (auto& loot : Warehouse::Instance().MyGachaWarehouse->m_GachaCollectionList)
        if (loot->m_eGachaTab == eGachaTabType::MAIN && !loot->m_UsesOnlySharedKeys)
            Give(loot->m_eGachaCollectionType, 1);
    UIManager::Instance->ShowLootClaim(GachaType::CLASS_COMBAT);
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuLoot", "OnButton_GachaOpen"); }, 10));
    auto tiles = engine::FindAll<PanelMenuLootSelectObject>();
    auto asked = std::ranges::find(tiles, GachaType::CLASS_COMBAT, &PanelMenuLootSelectObject::ID);
    ASSERT_NE(asked, tiles.end());
    EXPECT_TRUE((*asked)->Get<engine::UICollider>()->CanTouch());
    Items().m_OwnedGachaInventory.clear();
}

TEST_F(InMenu, ANewLootCaseDoesNotScrollTheList) {
    engine::UIRoot::SetScreen(1440, 1080);  // narrow, so that not all cases fit
    ASSERT_TRUE(Start());
    UIManager::Instance->ShowLoot(eLootState::GACHA);
    ASSERT_TRUE(ShownWithin("PanelMenuLootGachaObject", 5));
    engine::RunFrames(60);
    engine::UIView& shown = *ui.Find("PanelMenuLootGachaObject");
    const Transform& tile = shown.transform();
    const float first = tile.Position().x;
    shown.Object().GetInParents<engine::UIScrollView>()->MoveRelative({-200, 0});
    ASSERT_NEAR(tile.Position().x, first - 200, 1);
    Give(GachaType::PREMIUM, 1);
    PlayerInventory::OnInventoryChangedEvent();
    engine::RunFrames(5);
    EXPECT_NEAR(tile.Position().x, first - 200, 1);
}

TEST_F(InMenu, AFreeLootCaseComesWhenItsTimeHasPassed) {
    ASSERT_TRUE(Start());
    Items().m_TimedGachaInventory.clear();
    TimedGachaManager::Initialize();  // as for a player who has opened no free case yet
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_6"));
    engine::RunFrames(60);
    auto free = Items().GetTimedGacha(GachaType::HOURLY);
    EXPECT_EQ(free->Quantity(), 1) << "the first one needs no waiting time";
    PanelMenuLootEvents::OnAttemptLootClaimEvent(GachaType::HOURLY, false);
    ASSERT_TRUE(Press("PanelMenuLoot", "OnButton_GachaOpen"));
    engine::RunFrames(150);
    ASSERT_TRUE(ui.Press("PanelMenuLootOpen", "OnButton_Skip"));
    EXPECT_EQ(free->Quantity(), 0);
    EXPECT_GT(free->m_Timer.TimeInSeconds(), GameClock::Seconds()) << "the next one is on its way";

    // As if the machine's clock had been a month ahead when the case was opened.
    free->m_Timer.SetTimeInSeconds(GameClock::Seconds() + 30 * 86400);
    engine::RunFrames(120);
    EXPECT_LE(free->m_Timer.TimeInSeconds(), GameClock::Seconds() + free->m_GachaRef->m_TimeInSecond);
    EXPECT_EQ(free->Quantity(), 0);
    free->m_Timer.SetTimeInSeconds(GameClock::Seconds() - 1);
    EXPECT_TRUE(RunUntil([&] { return free->Quantity() == 1; }, 2));
}

TEST_F(InMenu, BoostsAndEnergyAreUsedFromTheInventory) {
    ASSERT_TRUE(Start());
    Player().m_PlayerInventory->Clear();
    TimedGachaManager::Initialize();
    ModeSpecificEnergy& energy = *Player().m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT);
    energy.SetEnergyLevel(3);
    RewardAnalyser::ProcessItem(ItemInfo(eItemCategory::ENERGY_REFILLS, 1, 0), 1);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_6"));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_2"));
    ASSERT_TRUE(Press("00_Item", "OnButton_Select"));
    ASSERT_TRUE(ShownWithin("PanelPopupYesNo", 2));
    for (int level : {7, energy.m_MaxEnergyLevel}) {  // the energy changes while the question is open
        energy.SetEnergyLevel(level);
        engine::RunFrames(2);
        std::string asked = ui.Find("PanelPopupYesNo") ? ui.Text("PanelPopupYesNo", "labelInfo") : "";
        EXPECT_EQ(asked, level == 7 ? Localize("k_LOOT_USE_ENERGY", level, energy.m_MaxEnergyLevel) : "");
    }
    energy.SetEnergyLevel(3);
    ASSERT_TRUE(Press("00_Item", "OnButton_Select"));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    EXPECT_EQ(energy.EnergyLevel(), energy.m_MaxEnergyLevel);

    RewardAnalyser::ProcessItem(ItemInfo(eItemCategory::BOOSTS, Number(eBoostID::ATK_BOOST_1), 1), 1);
    PlayerInventory::OnInventoryChangedEvent();
    ASSERT_TRUE(Press("00_Item", "OnButton_Select"));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    EXPECT_TRUE(Items().GetActiveBoost(eBoostType::ATK_BOOST));
    EXPECT_EQ(Items().Count({eItemCategory::BOOSTS, eBoostID::ATK_BOOST_1}), 0);
    EXPECT_TRUE(ui.Text("PanelNotificationTextObject", "labelText").starts_with("Attack Boost: "));

    RewardAnalyser::ProcessItem(ItemInfo(eItemCategory::VERSUS_BOOST, 1, 0), 1);
    PlayerInventory::OnInventoryChangedEvent();
    ASSERT_TRUE(Press("00_Item", "OnButton_Select"));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    EXPECT_TRUE(Player().m_PlayerInventory->GetActiveVersusBoost());
    ASSERT_TRUE(StartAgain());
    EXPECT_TRUE(Items().GetActiveBoost(eBoostType::ATK_BOOST));
}

TEST_F(InMenu, TheStashSaysHowManyItemsFitIfAllOthersWereUsed) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_6"));
    engine::RunFrames(60);  // until the home page is gone, which needs the cases that are removed below
    ItemInfo material =
        ItemFamily::Unit({eItemCategory::CHAR_LEVELUP_MATERIAL, eTierType::TIER_1, eCharacterColors::ZADUZOD});
    Player().m_PlayerInventory->Clear();
    RewardAnalyser::ProcessItem(material, 2 * material.QuantityMax + 3);
    ASSERT_TRUE(Items().Use(Thing(material), material.QuantityMax));
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_3"));
    ASSERT_TRUE(Press("00_Item", "OnButton_Select"));
    EXPECT_EQ(ui.Text("PanelMenuLoot", "labelStashClaim"), Localize("k_LOOT_TAKE", material.QuantityMax));
    ASSERT_TRUE(Press("PanelMenuLoot", "OnButton_StashClaim"));
    EXPECT_EQ(Items().Count(material), material.QuantityMax);
}

// Equal items in the stash share a tile. The player takes back as many as there is room for, and sells the others.
TEST_F(InMenu, ItemsThatDidNotFitAreTakenBackOrSold) {
    ASSERT_TRUE(Start());
    ItemInfo material(eItemCategory::CHAR_LEVELUP_MATERIAL, Number(eTierType::TIER_1),
                      Number(eCharacterColors::ZADUZOD));
    RewardAnalyser::ProcessItem(material, 200);
    auto stashed = [] { return Player().m_PlayerInventory->GetStashListInfo(); };
    std::size_t before = stashed().size();
    ASSERT_GT(before, 3u);
    std::int64_t first = GameClock::Seconds() + 60;
    stashed().back().Item->m_Timer.SetTimeInSeconds(first);
    std::int64_t cash = Player().m_wallet->Cash();
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_6"));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_3"));
    ASSERT_TRUE(Press("00_Item", "OnButton_Select"));
    EXPECT_FALSE(ui.CanPress("01_Item", "OnButton_Select"));
    EXPECT_FALSE(ui.CanPress("PanelMenuLoot", "OnButton_StashClaim")) << "there is still no room";
    ASSERT_TRUE(Items().Use(Thing(material), 3));
    ASSERT_TRUE(Press("00_Item", "OnButton_Select"));
    ASSERT_TRUE(Press("00_Item", "OnButton_Select"));
    ASSERT_TRUE(Press("PanelMenuLoot", "OnButton_StashClaim"));
    ASSERT_EQ(stashed().size(), before - 3);
    for (auto& entry : stashed())
        EXPECT_GT(entry.Item->m_Timer.TimeInSeconds(), first) << "the item that expires first was taken back";
    ASSERT_TRUE(Press("00_Item", "OnButton_Select"));
    ASSERT_TRUE(Press("PanelMenuLoot", "OnButton_StashLess")) << "keeps one item";
    ASSERT_TRUE(Press("PanelMenuLoot", "OnButton_StashSell"));
    EXPECT_EQ(stashed().size(), before - 3) << "the game asks first";
    auto boost = BoostCollection::GetBoostByKey(eBoostID::CASH_MULTIPLIER_1)->Copy();
    boost->Activate();
    Player().m_PlayerInventory->AddBoostToActiveCollection(boost);
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    EXPECT_EQ(stashed().size(), 1u);
    std::int64_t paid = Player().m_wallet->Cash() - cash;
    EXPECT_GT(paid, 0);
    ASSERT_TRUE(ShownWithin("PanelPopupItemReward", 5));
    EXPECT_EQ(ui.Text("00_Reward", "labelInfo"), FormatText("{0}", paid)) << "the price includes the boost";
}

TEST_F(LootSkip, SkippingTheAnimationAtAnyFrameLeavesTheRightAmounts) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_6"));
    engine::RunFrames(60);
    // The player taps at frame `tap`, and skips the rest of the animation at another frame in each round.
    const int tap = 140, frames = 570, step = std::getenv("TEST_LONG") ? 1 : 17;
    int told = 0;
    for (int frame = 1; frame <= frames; frame += step) {
        SCOPED_TRACE(frame);
        Give(frame % 2 ? GachaType::CASH : GachaType::ITEMS, 1);
        int held = Cases(GachaType::CASH) + Cases(GachaType::ITEMS);
        PanelMenuLootEvents::OnAttemptLootClaimEvent(frame % 2 ? GachaType::CASH : GachaType::ITEMS, true);
        ASSERT_TRUE(Press("PanelMenuLoot", "OnButton_GachaOpen"));
        engine::RunFrames(std::min(frame, tap));
        if (frame > tap) PanelMenuLootEvents::OnLootSkipEvent();
        engine::RunFrames(std::max(frame - tap, 0));
        told += ui.Find("PanelPopupItemReward") != nullptr;
        PanelMenuLootEvents::OnLootSkipAllEvent();
        ASSERT_TRUE(RunUntil(
            [&] {
                if (ui.Find("PanelPopupItemReward")) PopupManager::Instance->AttemptClosePopup();
                return !ui.Find("PanelMenuLootOpen") && !PopupManager::Instance->PopupActive();
            },
            10));
        EXPECT_EQ(Cases(GachaType::CASH) + Cases(GachaType::ITEMS), held - 1);
        engine::RunFrames(70);  // until the bar has counted up to the new amounts
        EXPECT_EQ(ui.Text("PanelMenuPlayer", "labelCurrencySoft"), FormatText("{0:n0}", Player().m_wallet->Cash()));
        EXPECT_EQ(ui.Text("PanelMenuPlayer", "labelCurrencyHard"), FormatText("{0:n0}", Player().m_wallet->Gold()));
    }
    EXPECT_GT(told, 0) << "the last skips come when the reward is shown";
}
