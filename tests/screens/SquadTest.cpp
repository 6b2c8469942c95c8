#include <algorithm>
#include <cmath>

#include "InMenu.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/BoostTypes.h"
#include "core/GameTypes.h"
#include "engine/base/Text.h"
#include "engine/widgets/Widgets.h"
#include "fight/audio/AudioManagerSource.h"
#include "fight/menu/MenuCharacterBase.h"
#include "fight/menu/MenuManager.h"
#include "fight/menu/MenuManagerEvents.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/SquadUpgrade.h"
#include "player/TeamSystem.h"
#include "player/items/HealReviveKits.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/StashInventory.h"
#include "player/items/UpgradeMaterials.h"
#include "player/items/Wardrobe.h"
#include "player/items/XpLevels.h"
#include "player/store/StoreDataManager.h"
#include "progression/MapPosition.h"
#include "progression/PlayerProfileData.h"
#include "progression/events/EventData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "robots/OutfitIds.h"
#include "robots/Outfits.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/UIManager.h"
#include "screens/items/PanelMenuFilterObject.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/squad/PanelMenuSquadInfoDetails.h"
#include "screens/squad/PanelMenuSquadInfoSelectObject.h"
#include "screens/squad/PanelMenuSquadInfoUpgradeObject.h"
#include "screens/squad/PanelPopupRepair.h"
#include "shop/ItemShop.h"
#include "shop/RepairPlan.h"
#include "tester/Walkthrough.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuSquadInfoEvents.h"
#include "ui/events/PanelTooltipEvents.h"

namespace {

class Squad : public InMenu {
protected:
    static PlayerData& Player() { return *PlayerData::Instance; }
    static Ptr<CharacterDetails> Best() { return Player().GetTopCharacters(1)[0]; }  // the first robot in the list
    static std::size_t Materials() { return Player().m_PlayerInventory->GetOwnedLevelUpMaterial().size(); }
    void GiveMaterial() { Player().m_PlayerInventory->Add({eItemCategory::CHAR_LEVELUP_MATERIAL, eTierType::TIER_2}); }
    static void GiveGear(const CharacterDetails& robot) {  // gives the player the materials for the robot's next rank
        for (const CharacterRankUp& need : robot.CurrentRank()->m_rankUpReq) {
            const Thing gear(eItemCategory::CHAR_RANKUP_MATERIAL, need.m_tier,
                             need.MaterialFor(robot.m_characterColors));
            while (Player().m_PlayerInventory->Count(gear) < need.m_quantity) Player().m_PlayerInventory->Add(gear);
        }
    }
    static void TakeKits() {  // removes the player's kits and boosts
        ItemInventory& items = *Player().m_PlayerInventory->m_ItemsInventory;
        auto held = items.Things();
        for (const auto& [thing, count] : held)
            if (thing.category == eItemCategory::HEAL_REVIVE_KIT || thing.category == eItemCategory::BOOSTS)
                items.Take(thing, count);
    }
    bool OpenBest() {
        if (!Press("PanelMenuNavigation", "Nav_1") || !ShownWithin("PanelMenuSquadInfoSelect", 5)) return false;
        engine::RunFrames(30);  // while the page slides in, touches have no effect
        bool open =
            Press("PanelMenuSquadInfoSelectObject", "OnButton_Select") && ShownWithin("PanelMenuSquadInfoDetails", 5);
        engine::RunFrames(30);
        return open;
    }
    bool BeginUpgrade() {  // selects a chip for the best robot, and begins the upgrade
        Player().m_wallet->AttemptCredit(eCurrency::Cash, 1000);
        GiveMaterial();
        return OpenBest() && Press("PanelMenuSquadInfoUpgradeObject", "OnButton_Select") &&
               Press("PanelMenuSquadInfoDetails", "OnButton_Upgrade");
    }
    bool Upgrade() {  // upgrades the open robot, and waits until the result was shown
        return Press("PanelMenuSquadInfoDetails", "OnButton_Upgrade") && ShownWithin("PanelMenuSquadInfoLevelUp", 5) &&
               RunUntil([this] { return ui.CanPress("PanelMenuSquadInfoDetails", "OnButton_Moves"); }, 15);
    }
};

using SquadTab = Squad;
using SquadRank = Squad;  // this suite and the following ones each begin with a new player
using SquadKeys = Squad;
using SquadCheer = Squad;
using SquadFill = Squad;
using SquadFull = Squad;
using SquadChips = Squad;
using SquadQuest = Squad;
using SquadEscape = Squad;
using SquadNumbers = Squad;
using SquadStatGains = Squad;
using SquadLedAway = Squad;
using SquadOutfits = Squad;
using SquadNews = Squad;
using SquadSkills = Squad;
using SquadPayment = Squad;
using SquadFilter = Squad;
using SquadHidden = Squad;
using SquadRepair = Squad;
using SquadRepairAll = Squad;
using SquadRepairPaid = Squad;
using SquadKits = Squad;
using SquadBoosts = Squad;

}  // namespace

TEST_F(Squad, ARobotGainsAndKeepsLevelsForCashAndChips) {
    ASSERT_TRUE(Start());
    Player().m_wallet->AttemptCredit(eCurrency::Cash, 1000);
    std::size_t materials = Materials();
    GiveMaterial();
    ASSERT_TRUE(OpenBest());
    auto robot = Best();
    std::int64_t cash = Player().m_wallet->Cash();
    int level = robot->m_currentLevel;
    float health = robot->m_Health, rating = robot->m_CharRating;

    ASSERT_TRUE(Press("PanelMenuSquadInfoUpgradeObject", "OnButton_Select"));
    std::int64_t price = ParseInt(ui.Text("PanelMenuSquadInfoDetails", "labelCost"));
    EXPECT_GT(price, 0);
    ASSERT_TRUE(Upgrade());
    EXPECT_EQ(Player().m_wallet->Cash(), cash - price);
    EXPECT_EQ(Materials(), materials);
    EXPECT_GT(robot->m_currentLevel, level);
    EXPECT_GT(robot->m_Health, health);
    EXPECT_GT(robot->m_CharRating, rating);

    level = robot->m_currentLevel, health = robot->m_Health;
    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(Player().m_wallet->Cash(), cash - price);
    EXPECT_EQ(Materials(), materials);
    EXPECT_EQ(Best()->m_currentLevel, level);
    EXPECT_EQ(Best()->m_Health, health);
}

TEST_F(SquadEscape, EndsTheAnimationOfAnUpgrade) {
    ASSERT_TRUE(Start() && BeginUpgrade());
    ASSERT_TRUE(RunUntil([this] { return ui.CanPress("PanelMenuSquadInfoLevelUp", "OnButton_Skip"); }, 5));
    Walkthrough::Hold(engine::Key::Escape);
    EXPECT_TRUE(RunUntil([this] { return ui.CanPress("PanelMenuSquadInfoDetails", "OnButton_Moves"); }, 2));
}

TEST_F(SquadNumbers, CountUpOnlyAfterTheChipsHaveArrived) {
    ASSERT_TRUE(Start());
    const int level = Best()->m_currentLevel;
    ASSERT_TRUE(BeginUpgrade());
    engine::RunFrames(10);
    ASSERT_GT(Best()->m_currentLevel, level);
    EXPECT_TRUE(
        ui.Text("PanelMenuSquadInfoDetails", "labelLevel").starts_with(fmt::format("[FFFFFF]{}[-]", level + 1)));
}

TEST_F(SquadStatGains, AppearAtTheSameHeightEachTime) {
    ASSERT_TRUE(Start());
    for (int i = 0; i < 10; ++i) GiveMaterial();
    std::vector<float> heights;
    for (bool isFirst : {true, false}) {
        ASSERT_TRUE(isFirst ? BeginUpgrade()
                            : Press("PanelMenuSquadInfoDetails", "OnButton_Upgrade") &&  // this press selects the chips
                                  Press("PanelMenuSquadInfoDetails", "OnButton_Upgrade"));
        ASSERT_TRUE(ShownWithin("PanelMenuSquadInfoLevelUp", 5));
        auto* gain = ui.Find("PanelMenuSquadInfoLevelUp")->Object().FindChild("labelAdd")->Get<engine::UILabel>();
        ASSERT_TRUE(RunUntil([&] { return gain->Alpha() > 0.1f; }, 5));
        heights.push_back(gain->Place().y);
        ASSERT_TRUE(RunUntil([this] { return ui.CanPress("PanelMenuSquadInfoDetails", "OnButton_Moves"); }, 15));
    }
    EXPECT_EQ(heights[0], heights[1]);
}

// The player leaves by a click on a notification on the desktop.
TEST_F(SquadLedAway, ThePageWorksAfterThePlayerHasLeftDuringTheAnimation) {
    ASSERT_TRUE(Start() && BeginUpgrade());
    engine::RunFrames(10);
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    ASSERT_TRUE(ComesIn("PanelMenuHome"));
    GiveMaterial();
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_1"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadInfoDetails"));
    EXPECT_TRUE(ui.CanPress("PanelMenuSquadInfoUpgradeObject", "OnButton_Select"));
    EXPECT_EQ(ui.Find("PanelMenuSquadInfoUpgradeObject")->transform().LocalScale().x, 1)
        << "the chip is back in its place";
}

TEST_F(SquadFill, OneButtonSelectsAllUsefulChipsThatThePlayerCanPay) {
    ASSERT_TRUE(Start());
    for (int i = 0; i < 30; ++i) GiveMaterial();
    Player().m_PlayerInventory->Add(
        {eItemCategory::CHAR_LEVELUP_MATERIAL, eTierType::TIER_2, Number(Best()->m_characterColors)});
    ASSERT_TRUE(OpenBest());
    ASSERT_TRUE(Press("PanelMenuSquadInfoDetails", "OnButton_Upgrade"));
    using Chip = PanelMenuSquadInfoUpgradeObject;
    for (Chip* chip : ui.Find("PanelMenuSquadInfoDetails")->Object().GetAllInChildren<Chip>())
        EXPECT_TRUE(!chip->IsForOneClass() || chip->Chosen() == 1) << "it helps few other robots";
    std::int64_t price = ParseInt(ui.Text("PanelMenuSquadInfoDetails", "labelCost"));
    EXPECT_GT(price, 0);
    EXPECT_LE(price, Player().m_wallet->Cash());
    int level = Best()->m_currentLevel;
    ASSERT_TRUE(Upgrade());
    EXPECT_GT(Best()->m_currentLevel, level);
}

TEST_F(SquadFull, SmallChipsAreUsedWhereALargeOneWouldBeWasted) {
    ASSERT_TRUE(Start());
    auto& materials = *Player().m_PlayerInventory;
    const int own = Number(Best()->m_characterColors);
    for (int i = 0; i < 20; ++i) materials.Add({eItemCategory::CHAR_LEVELUP_MATERIAL, eTierType::TIER_1});
    for (int i = 0; i < 20; ++i) materials.Add({eItemCategory::CHAR_LEVELUP_MATERIAL, eTierType::TIER_2, own});
    Player().m_wallet->AttemptCredit(eCurrency::Cash, 100000);
    ASSERT_TRUE(OpenBest());
    ASSERT_TRUE(Press("PanelMenuSquadInfoDetails", "OnButton_Upgrade"));
    const int room = Best()->GetRequiredXPToLevelFromCurrent(Best()->CurrentRank()->MaxLevel());
    int sum = 0, smallest = room;
    for (auto* chip :
         ui.Find("PanelMenuSquadInfoDetails")->Object().GetAllInChildren<PanelMenuSquadInfoUpgradeObject>())
        sum += chip->Chosen() * chip->XP(), smallest = std::min(smallest, chip->XP());
    EXPECT_GE(sum, room);
    EXPECT_LT(sum, room + smallest);
}

TEST_F(SquadFull, ChipsThatFillTheRankExactlyAreFound) {
    ASSERT_TRUE(Start());
    auto& materials = *Player().m_PlayerInventory;
    const int own = Number(Best()->m_characterColors);
    for (int i = 0; i < 40; ++i) materials.Add({eItemCategory::CHAR_LEVELUP_MATERIAL, eTierType::TIER_1});
    materials.Add({eItemCategory::CHAR_LEVELUP_MATERIAL, eTierType::TIER_1, own});
    Player().m_wallet->AttemptCredit(eCurrency::Cash, 100000);
    const int room = Best()->GetRequiredXPToLevelFromCurrent(Best()->CurrentRank()->MaxLevel());
    Best()->m_currentXp += room % 50;  // now only chips for all classes can fill the rank exactly
    ASSERT_TRUE(OpenBest());
    ASSERT_TRUE(Press("PanelMenuSquadInfoDetails", "OnButton_Upgrade"));
    int sum = 0;
    for (auto* chip :
         ui.Find("PanelMenuSquadInfoDetails")->Object().GetAllInChildren<PanelMenuSquadInfoUpgradeObject>())
        sum += chip->Chosen() * chip->XP();
    EXPECT_EQ(sum, Best()->GetRequiredXPToLevelFromCurrent(Best()->CurrentRank()->MaxLevel()));
}

TEST_F(SquadChips, KeepTheirOrderAfterSomeWereUsed) {
    ASSERT_TRUE(Start());
    for (auto tier : {eTierType::TIER_1, eTierType::TIER_1, eTierType::TIER_2, eTierType::TIER_3})
        Player().m_PlayerInventory->Add({eItemCategory::CHAR_LEVELUP_MATERIAL, tier});
    ASSERT_TRUE(OpenBest());
    ASSERT_TRUE(Press("PanelMenuSquadInfoUpgradeObject", "OnButton_Select"));
    ASSERT_TRUE(Upgrade());
    using Chip = PanelMenuSquadInfoUpgradeObject;
    std::vector<Chip*> chips = ui.Find("PanelMenuSquadInfoDetails")->Object().GetAllInChildren<Chip>();
    ASSERT_EQ(chips.size(), 3u) << "one row";
    std::ranges::sort(chips, {}, [](Chip* chip) { return chip->transform().LocalPosition().x; });
    EXPECT_TRUE(std::ranges::is_sorted(chips, {}, &Chip::XP));
}

TEST_F(SquadQuest, ItsRewardIsShownAfterTheUpgradeThatCompletesIt) {
    ASSERT_TRUE(Start());
    Player().m_PlayerInventory->Add({eItemCategory::CHAR_LEVELUP_MATERIAL, eTierType::TIER_1});
    ASSERT_TRUE(OpenBest());
    ASSERT_TRUE(Press("PanelMenuSquadInfoUpgradeObject", "OnButton_Select"));
    RewardAnalyser::CacheRewards(eGameMode::QUEST, "One Up", "", {{eCurrency::Gold, 10}});
    ASSERT_TRUE(Press("PanelMenuSquadInfoDetails", "OnButton_Upgrade"));
    EXPECT_TRUE(ShownWithin("PanelPopupItemReward", 15));
}

TEST_F(SquadOutfits, AnOutfitIsTriedOnAndBoughtAndOtherPlayersSeeIt) {
    ASSERT_TRUE(Start());
    auto robot = Best();
    eCharOutFitIDs outfit = Outfits::Of(robot->m_prefabName)[0];
    ItemInfo item = Wardrobe::ItemOf(outfit);
    auto price = ItemShop::Price(item).Amount;
    ASSERT_GT(price, 0);
    Player().m_wallet->m_Currencies[eCurrency::Cash] = price;
    std::string plain = robot->GetCharacterIcon();
    struct : engine::Tracked {
        eCharOutFitIDs outfit{};
    } stage;
    MenuManagerEvents::OnUnitPlayerPreviewEvent.Add(
        &stage, [&](const SquadInfo& robot, auto&&...) { stage.outfit = robot.Outfit; });
    ASSERT_TRUE(OpenBest());
    ASSERT_TRUE(OpenTab("Outfits"));
    engine::RunFrames(30);
    ASSERT_TRUE(Press("0001_Outfit", "OnButton_Select"));
    ASSERT_TRUE(Press("PanelPopupOutfitUse", "OnButton_Preview"));
    engine::RunFrames(30);
    EXPECT_EQ(stage.outfit, outfit);
    ASSERT_TRUE(OpenTab("Upgrade"));
    EXPECT_EQ(stage.outfit, eCharOutFitIDs::None) << "the outfit was only tried on";
    ASSERT_TRUE(OpenTab("Outfits"));
    engine::RunFrames(30);
    EXPECT_EQ(robot->m_eAppliedOutFit, eCharOutFitIDs::None);
    EXPECT_FALSE(Wardrobe::IsOwned(outfit));

    for (int press = 0; press < 4; ++press, engine::RunFrames(40)) {  // no number of presses may buy the outfit
        if (!ui.Find("PanelPopupOutfitUse")) {
            ASSERT_TRUE(Press("0001_Outfit", "OnButton_Select"));
        }
        engine::RunFrames(30);
        Walkthrough::Hold(engine::Key::Return);
    }
    EXPECT_EQ(Player().m_wallet->Cash(), price) << "the money isn't spent";

    if (!ui.Find("PanelPopupOutfitUse")) {
        ASSERT_TRUE(Press("0001_Outfit", "OnButton_Select"));
    }
    ASSERT_TRUE(Press("PanelPopupOutfitUse", "OnButton_Buy"));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    EXPECT_TRUE(RunUntil([&] { return robot->m_eAppliedOutFit == outfit; }, 5));
    EXPECT_TRUE(Wardrobe::IsOwned(outfit));
    EXPECT_EQ(Player().m_wallet->Cash(), 0);
    EXPECT_FALSE(ItemShop::Price(item).Valid()) << "an outfit can be bought only once";
    EXPECT_NE(robot->GetCharacterIcon(), plain);

    ASSERT_TRUE(StartAgain());
    EXPECT_TRUE(Wardrobe::IsOwned(outfit));
    EXPECT_EQ(Best()->m_eAppliedOutFit, outfit);
    PlayerProfileData seen;
    PlayerProfileData::Mine->UpdateMyProfileData();
    seen.Load(PlayerProfileData::Mine->Pack());
    EXPECT_EQ(seen.GetTopCharacters(1)[0]->m_character->m_eAppliedOutFit, outfit);
}

TEST_F(SquadNews, ARobotIsNoLongerNewOnceItsPageWasOpened) {
    ASSERT_TRUE(Start());
    const SquadInfo zada(eCharacterNames::Zada, eRarity::STAR_3), known(eCharacterNames::Zada, eRarity::STAR_2);
    Player().AddedCharactersToOwnedList(zada.ID, known.Rarity, 1);
    Player().MarkSeen(known);
    Player().AddedCharactersToOwnedList(zada.ID, zada.Rarity, 1);
    EXPECT_FALSE(Player().MarkSeen(known)) << "only the other robot is new";
    auto isNew = [&] { return std::ranges::count(Player().m_newOwnedCharacters, zada) > 0; };
    ASSERT_TRUE(isNew());
    PlayerSaveData::Instance->Save(SaveTo::Disk);
    PanelMenuSquadInfo::ShowSquad(Player().GetOwnedCharacterDetails(eCharacterNames::Zada, eRarity::STAR_3));
    ASSERT_TRUE(ShownWithin("PanelMenuSquadInfoDetails", 5));
    EXPECT_FALSE(isNew());
    ASSERT_TRUE(StartAgain());
    EXPECT_FALSE(isNew());
}

TEST_F(SquadSkills, AChipTeachesAnOverdrivenRobotOfItsClass) {
    ASSERT_TRUE(Start());
    Player().AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_3, 1);
    auto robot = Player().GetOwnedCharacterDetails(eCharacterNames::Zada, eRarity::STAR_3);
    Thing chip(eItemCategory::SKILL_MATERIAL_STYLE, robot->m_characterRarity, robot->m_characterColors);
    ASSERT_TRUE(Player().m_PlayerInventory->Add(chip));
    auto learn = [&] {
        PanelMenuSquadInfoEvents::OnItemSelectEvent(ItemFamily::Unit(chip));
        engine::RunFrames(30);
        bool can = ui.CanPress("PanelPopupItemUse", "OnButton_UseItem");
        if (!can) Press("PanelPopupItemUse", "OnButton_Close");
        return can && Press("PanelPopupItemUse", "OnButton_UseItem");
    };
    ASSERT_EQ(Best(), robot);
    ASSERT_TRUE(OpenBest());
    EXPECT_FALSE(learn()) << "the robot has no overdrive";
    Player().AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_3, 1);
    engine::RunFrames(30);
    ASSERT_TRUE(learn());
    EXPECT_EQ(robot->m_iCountAppliedStyleSkill, 1);
    EXPECT_EQ(Player().m_PlayerInventory->Count(chip), 0);

    auto owned = Player().GetOwnedCharacter(eCharacterNames::Zada, eRarity::STAR_3);
    chip.b = chip.b % 6 + 1;
    EXPECT_FALSE(owned->ApplySkillMatOnOwnedChar(chip)) << "this chip is for another class";
    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(Best()->m_iCountAppliedStyleSkill, 1);
}

// If the program ends while a chip is used, the player has either the chip or its effect.
TEST_F(SquadSkills, AChipAndItsEffectAreSavedTogether) {
    ASSERT_TRUE(Start());
    Player().AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_3, 2);
    auto robot = Player().GetOwnedCharacterDetails(eCharacterNames::Zada, eRarity::STAR_3);
    ASSERT_TRUE(OpenBest());
    for (auto kind : {eItemCategory::SKILL_MATERIAL_STYLE, eItemCategory::OVERDRIVE_MATERIAL}) {
        const Thing chip(kind, robot->m_characterRarity, robot->m_characterColors);
        ASSERT_TRUE(Player().m_PlayerInventory->Add(chip));
        struct Saves : SaveChanges {
            Saves(std::function<int()> count) : count(std::move(count)) { std::swap(saves_, before); }
            ~Saves() { std::swap(saves_, before); }
            void SetDirty(int, bool isWritten, bool) override {
                if (isWritten) found.push_back(count());
            }
            std::function<int()> count;
            std::vector<int> found;
            SaveChanges* before = this;
        } saves([=] {
            return Player().m_PlayerInventory->Count(chip) + robot->m_iCountAppliedStyleSkill + robot->AppliedODMats();
        });
        const int all = saves.count();
        PanelMenuSquadInfoEvents::OnItemSelectEvent(ItemFamily::Unit(chip));
        ASSERT_TRUE(ComesIn("PanelPopupItemUse"));
        Walkthrough::Hold(engine::Key::Return);
        EXPECT_EQ(Player().m_PlayerInventory->Count(chip), 0)
            << "the key uses the chip, for which the popup was opened";
        for (int found : saves.found) EXPECT_EQ(found, all) << NameOf(kind);
    }
}

TEST_F(SquadRank, TheStoreOffersExactlyTheMissingMaterials) {
    ASSERT_TRUE(Start());
    SquadUpgrade::NextLevels(*Best(), 1000000);
    const CharacterRankUp& need = Best()->CurrentRank()->m_rankUpReq.at(0);
    ASSERT_GT(need.m_quantity, 1);
    ASSERT_TRUE(OpenBest());
    ASSERT_TRUE(Press("PanelMenuSquadInfoDetails", "OnButton_Upgrade"));
    ASSERT_TRUE(ShownWithin("PanelPopupStoreItemInfo", 10));
    EXPECT_EQ(ui.Text("PanelPopupStoreItemInfo", "labelAmount"), std::to_string(need.m_quantity));
}

TEST_F(SquadRank, ARankCostsItsMaterialsAndTheBackButtonLeadsHome) {
    ASSERT_TRUE(Start());
    auto robot = Best();
    SquadUpgrade::NextLevels(*robot, 1000000);
    const CharacterRank& rank = *robot->CurrentRank();
    Player().m_wallet->AttemptCredit(eCurrency::Cash, rank.m_rankUpCost);
    std::int64_t cash = Player().m_wallet->Cash();
    auto open = [this] {
        bool isOpen = Press("PanelMenuHome", "OnButton_Character") && ShownWithin("PanelMenuSquadInfoDetails", 5);
        engine::RunFrames(30);
        return isOpen;
    };
    ASSERT_TRUE(open());
    auto showsRating = [&](float rating) {
        return ui.Text("PanelMenuSquadInfoDetails", "labelRating").ends_with(std::to_string(int(std::ceil(rating))));
    };
    EXPECT_FALSE(showsRating(robot->m_CharRating)) << "the rating after the next rank is shown";
    for (const char* other : {"Tab_1", "Tab_2"}) {
        ASSERT_TRUE(Press("PanelMenuSubNavigation", other));
        EXPECT_TRUE(showsRating(robot->m_CharRating)) << "the next rank isn't offered on that page";
    }
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back"));
    ASSERT_TRUE(open()) << "the page opens on the upgrades, whatever was shown last";
    ASSERT_TRUE(ui.Press("PanelMenuSquadInfoDetails", "OnButton_Upgrade"));
    EXPECT_EQ(Player().m_wallet->Cash(), cash) << "materials are missing";
    ASSERT_TRUE(ShownWithin("PanelPopupStoreItemInfo", 10)) << "the popup that sells them";
    ASSERT_TRUE(Press("PanelPopupStoreItemInfo", "OnButton_Close"));
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back"));
    ASSERT_TRUE(ShownWithin("PanelMenuSquadInfoDetails", 5));

    auto owned = [&](const CharacterRankUp& need) {
        return Player().m_PlayerInventory->Count(
            {eItemCategory::CHAR_RANKUP_MATERIAL, need.m_tier, need.MaterialFor(robot->m_characterColors)});
    };
    GiveGear(*robot);
    PanelMenuSquadInfoEvents::OnRankUpItemRefreshEvent();
    ASSERT_TRUE(Upgrade());
    EXPECT_EQ(Player().m_wallet->Cash(), cash - rank.m_rankUpCost);
    EXPECT_EQ(robot->m_currentRank, 1);
    EXPECT_EQ(robot->m_currentLevel, 0);
    for (const CharacterRankUp& need : rank.m_rankUpReq) EXPECT_EQ(owned(need), 0);

    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back"));
    EXPECT_TRUE(ShownWithin("PanelMenuHome", 5));
}

// The sound comes from the stage, where the player sees the robot.
TEST_F(SquadCheer, ANewRankIsHeardBesideItsRobot) {
    ASSERT_TRUE(Start());
    for (eMenuView view : {eMenuView::HOME, eMenuView::PAGE, eMenuView::SQUAD})
        SceneObject::New("Turntable")->Add<MenuCharacterBase>()->State = view;
    SceneObject::New("Stage")->Add<MenuManager>();
    auto robot = Best();
    SquadUpgrade::NextLevels(*robot, 1000000);
    GiveGear(*robot);
    Player().m_wallet->AttemptCredit(eCurrency::Cash, 100'000);
    ASSERT_TRUE(OpenBest() && Press("PanelMenuSquadInfoDetails", "OnButton_Upgrade"));
    auto isHeard = [](const std::string& sound) {
        return std::ranges::any_of(engine::FindAll<AudioManagerSource>(), [&](auto* source) {
            return source->IsPlaying() && source->Clip()->name.ends_with(sound);
        });
    };
    EXPECT_TRUE(RunUntil([&] { return isHeard("_UnlockUpgarade_1") && isHeard("Combat_Unlock_Upgrade"); }, 10));
}

// After an upgrade the player continues with Return. One press too many must not pay for the next rank, although that
// needs the same key.
TEST_F(SquadKeys, OneExtraPressAfterALevelBuysNoRank) {
    ASSERT_TRUE(Start());
    auto robot = Best();
    SquadUpgrade::NextLevels(*robot, robot->GetRequiredXPToLevelFromCurrent(robot->CurrentRank()->MaxLevel()) - 1);
    GiveGear(*robot);
    Player().m_wallet->AttemptCredit(eCurrency::Cash, 100'000);
    GiveMaterial();
    ASSERT_TRUE(OpenBest() && Press("PanelMenuSquadInfoUpgradeObject", "OnButton_Select") && PutAway() && Upgrade());
    ASSERT_TRUE(SquadUpgrade::HasParts(*robot));
    engine::RunFrames(120);
    Walkthrough::Hold(engine::Key::Return);
    engine::RunFrames(60);
    EXPECT_EQ(robot->m_currentRank, 0) << "the press only shows what the next rank brings";
    Walkthrough::Hold(engine::Key::Return);
    EXPECT_TRUE(RunUntil([&] { return robot->m_currentRank == 1; }, 5));
}

// The wallet may answer late, after the player has exchanged gold for cash. Meanwhile the chip or the robot may be
// gone.
TEST_F(SquadPayment, AnUpgradeThatIsNoLongerPossibleIsPaidBack) {
    PlayerData player;
    player.InitialiazeTeamSystem();
    player.Initialiaze();
    player.AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_2, 1);
    auto robot = player.GetOwnedCharacterDetails(eCharacterNames::Zada, eRarity::STAR_2);
    PlayerWallet::WalletUpdateCallback late;
    struct Listener : engine::Tracked {
        ~Listener() { ExpireMark(); }
    } listener;
    PlayerWallet::OnLowCurrencyEvent.Add(
        &listener, [&](auto&&, auto&&, auto&&, auto&&, auto& callback, auto&&) { late = callback; });
    int done = 0;
    enum { AllIsThere, NoMaterial, AnotherSave };
    for (int now : {AllIsThere, NoMaterial, AnotherSave}) {
        SCOPED_TRACE(now);
        const bool stillThere = now == AllIsThere;
        GiveMaterial();
        SquadUpgrade order{robot, {player.m_PlayerInventory->GetOwnedLevelUpMaterial()[0]}, 50};
        player.m_wallet->m_Currencies[eCurrency::Cash] = 0;
        order.Pay([&] { ++done; });
        ASSERT_TRUE(late);
        if (now == NoMaterial) player.m_PlayerInventory->Use(order.materials[0]->Unit());
        if (now == AnotherSave) player.RemoveCharacterFromOwnedList(eCharacterNames::Zada, eRarity::STAR_2, 1);
        int level = robot->m_currentLevel;
        late(true);  // the player has exchanged gold for the missing cash
        EXPECT_EQ(robot->m_currentLevel > level, stillThere);
        EXPECT_EQ(player.m_wallet->Cash(), stillThere ? 0 : 50);
        EXPECT_EQ(done, 1);
    }
}

TEST_F(SquadRepair, ThePopupForVersusBoostsNeedsNoRobot) {
    ASSERT_TRUE(Start());
    UIManager::Instance->ShowItems({}, eItemsState::VERSUS_BOOST);
    ASSERT_TRUE(ComesIn("PanelPopupRepair"));
    EXPECT_FALSE(ui.Find("PanelPopupRepair")->Object().FindChild("labelWait")->IsActive());
}

TEST_F(SquadRepair, ADefeatedRobotIsRepairedForGood) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(OpenBest());
    EXPECT_FALSE(ui.CanPress("PanelMenuSquadInfoDetails", "OnButton_Repair")) << "nothing to repair";
    auto robot = Best();
    robot->SetCurrentHealth(0);
    auto& items = *Player().m_PlayerInventory;
    int heal = items.Count({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT_XL});
    int revive = items.Count({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::REVIVE_KIT});
    for (eHealKitType type : {eHealKitType::HEAL_KIT_XL, eHealKitType::REVIVE_KIT})
        items.Add({eItemCategory::HEAL_REVIVE_KIT, type});
    PanelMenuSquadInfoEvents::OnItemsRefreshEvent();

    ASSERT_TRUE(Press("PanelMenuSquadInfoDetails", "OnButton_Repair"));
    ASSERT_TRUE(ShownWithin("PanelPopupRepair", 5));
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Use"));
    EXPECT_NEAR(robot->HealthFactor(), 0.4f, 0.001f);
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Use"));
    EXPECT_NEAR(robot->HealthFactor(), 1, 0.001f);
    EXPECT_EQ(items.Count({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT_XL}), heal);
    EXPECT_EQ(items.Count({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::REVIVE_KIT}), revive);

    ASSERT_TRUE(StartAgain());
    EXPECT_NEAR(Best()->HealthFactor(), 1, 0.001f);
    EXPECT_EQ(Player().m_PlayerInventory->Count({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::REVIVE_KIT}), revive);
}

TEST_F(SquadRepair, AfterTheLastKitOfAKindAnotherOwnedOneIsSelected) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(OpenBest());
    auto& items = *Player().m_PlayerInventory;
    const Thing small(eItemCategory::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT),
        large(eItemCategory::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT_XL);
    while (items.Use(small)) {
    }
    items.Add(small), items.Add(large);
    Best()->SetCurrentHealth(1);
    PanelMenuSquadInfoEvents::OnItemsRefreshEvent();
    ASSERT_TRUE(Press("PanelMenuSquadInfoDetails", "OnButton_Repair"));
    ASSERT_TRUE(ShownWithin("PanelPopupRepair", 5));
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Use"));
    EXPECT_EQ(items.Count(small), 0);
    EXPECT_TRUE(ui.CanPress("PanelPopupRepair", "OnButton_Use"));
    EXPECT_FALSE(ui.CanPress("PanelPopupRepair", "OnButton_Buy")) << "the same press must not buy anything";
}

TEST_F(SquadRepair, AFitRobotStandsBesideTheListAndCanBeUpgradedThere) {
    ASSERT_TRUE(Start());
    const auto squad = Player().GetTopCharacters(2);
    ASSERT_EQ(squad.size(), 2u);
    squad[0]->SetHealthFactor(0, eGameMode::STORY_MODE);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_1") && ShownWithin("PanelMenuSquadInfoSelect", 5));
    engine::RunFrames(30);
    EXPECT_EQ(ui.Text("RobotPlate", "labelName"), engine::ToUpper(squad[1]->GetNameDisplay()));
    ASSERT_TRUE(Press("PanelMenuSquadInfoSelect", "OnButton_Upgrade") && ComesIn("PanelMenuSquadInfoDetails"));
    EXPECT_EQ(ui.Find("PanelMenuSquadInfoDetails")->Get<PanelMenuSquadInfoDetails>()->Character(), squad[1]);
}

TEST_F(SquadRepair, TheSelectedKitHelpsTheRobotThatIsNamed) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(OpenBest());
    auto robot = Best();
    auto squad = Player().GetTopCharacters(2);
    for (bool isDown : {false, true}) {
        SCOPED_TRACE(isDown ? "it is down, the others stand" : "it stands, the others are down");
        TakeKits();
        Player().m_wallet->m_Currencies[eCurrency::Cash] = 5000;
        for (auto& one : squad) one->SetCurrentHealth((one == robot) == isDown ? 0 : 0.15f * one->m_Health);
        // A kit that would only help the other robots of the squad.
        Player().m_PlayerInventory->Add(
            {eItemCategory::HEAL_REVIVE_KIT, isDown ? eHealKitType::TEAM_HEAL_KIT : eHealKitType::TEAM_REVIVE_KIT});
        PanelMenuSquadInfoEvents::OnItemsRefreshEvent();
        ASSERT_TRUE(Press("PanelMenuSquadInfoDetails", "OnButton_Repair"));
        ASSERT_TRUE(ComesIn("PanelPopupRepair"));
        EXPECT_EQ(ui.Text("PanelPopupRepair", "labelTitle"), engine::ToUpper(robot->GetNameDisplay()));
        ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Buy"));
        engine::RunFrames(30);
        ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Use"));
        EXPECT_GT(robot->HealthFactor(), 0.3f);
        ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Close"));
        engine::RunFrames(60);
    }
}

TEST_F(SquadRepair, ABoughtKitIsKeptAndUsedByTheNextPress) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(OpenBest());
    auto& items = *Player().m_PlayerInventory;
    TakeKits();
    Player().m_wallet->m_Currencies[eCurrency::Cash] = 5000;
    Best()->SetCurrentHealth(1);
    PanelMenuSquadInfoEvents::OnItemsRefreshEvent();
    ASSERT_TRUE(Press("PanelMenuSquadInfoDetails", "OnButton_Repair"));
    ASSERT_TRUE(ShownWithin("PanelPopupRepair", 5));
    StoreDataManager::Instance->ForEachItem([](auto& product) { product->m_IsAvailableOnAds = false; });
    auto buyAndUse = [&](int count, auto hasHelped) {
        engine::RunFrames(30);
        const int price = ParseInt(ui.Text("PanelPopupRepair", "labelBuy"));
        for (int chosen = 1; chosen < count; ++chosen) ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Add"));
        EXPECT_GE(ParseInt(ui.Text("PanelPopupRepair", "labelBuy")), count * price);
        ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Buy"));
        engine::RunFrames(30);
        EXPECT_TRUE(PanelTooltipEvents::IsActive()) << "a tooltip says what to press next";
        EXPECT_FALSE(hasHelped());
        ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Use"));
        EXPECT_TRUE(hasHelped());
        EXPECT_EQ(ui.CanPress("PanelPopupRepair", "OnButton_Use"), count > 1)
            << "as many kits as the player has chosen";
    };
    buyAndUse(1, [&] { return Best()->CurrentHealth() > 1; });
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Page"));
    buyAndUse(2, [&] {
        return std::ranges::any_of(EnumValues<eBoostType>(),
                                   [&](eBoostType type) { return bool(items.GetActiveBoostOfType(type)); });
    });
}

TEST_F(SquadRepairAll, OneButtonRepairsTheSquadForThePriceShown) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(OpenBest());
    auto squad = Player().GetTopCharacters(2);
    for (auto& robot : squad) robot->SetCurrentHealth(robot == squad[0] ? 0 : 0.3f * robot->m_Health);
    PanelMenuSquadInfoEvents::OnItemsRefreshEvent();
    Player().m_wallet->AttemptCredit(eCurrency::Cash, 5000);
    std::int64_t cash = Player().m_wallet->Cash();
    const double withoutKits = RepairPlan(squad).Price().Amount;
    Player().m_PlayerInventory->Add({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::TEAM_HEAL_KIT_3XL});
    Currency price = RepairPlan(squad).Price();
    ASSERT_GT(price.Amount, 0);
    EXPECT_LT(price.Amount, withoutKits) << "the player's own kit repairs all robots that can stand";
    PanelPopupRepair* popup = PopupManager::Instance->ActivatePopUp<PanelPopupRepair>("PanelPopupRepair", "", {});
    popup->ShowPopup(squad[1]);
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_All"));
    engine::RunFrames(5);
    for (auto& robot : squad) EXPECT_FALSE(robot->IsHurt()) << robot->GetNameDisplay();
    EXPECT_EQ(Player().m_wallet->Cash(), cash - std::int64_t(price.Amount));
    EXPECT_FALSE(ui.CanPress("PanelPopupRepair", "OnButton_All"));
}

TEST_F(SquadRepairAll, ItCostsNoMoreThanUsingTheOwnKitsFirst) {
    ASSERT_TRUE(Start());
    Player().m_wallet->m_Currencies[eCurrency::Cash] = 100000;
    for (float health : {0.05f, 0.1f, 0.3f, 0.5f}) {
        TakeKits();
        const ItemInfo kit = ItemFamily::Unit({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT});
        ASSERT_TRUE(Player().m_PlayerInventory->m_ItemsInventory->Add(kit, 1));
        Best()->SetCurrentHealth(health * Best()->m_Health);
        const double price = RepairPlan({Best()}).Price().Amount;
        ASSERT_TRUE(RepairKits::Use(kit, Best(), 1));
        EXPECT_LE(price, RepairPlan({Best()}).Price().Amount) << health;
    }
}

// Kits that don't fit into the inventory would go to the stash, where a repair can't use them.
TEST_F(SquadRepairAll, ItBuysNoMoreKitsThanFitIntoTheInventory) {
    ASSERT_TRUE(Start());
    for (auto rarity : {eRarity::STAR_2, eRarity::STAR_3, eRarity::STAR_4})
        for (auto name : {eCharacterNames::Tavro, eCharacterNames::Zada, eCharacterNames::Krillo})
            Player().AddedCharactersToOwnedList(name, rarity, 1);
    auto robots = Player().AllCharacters();
    for (auto& robot : robots) robot->SetCurrentHealth(1);
    TakeKits();
    ItemInfo kit = ItemFamily::Unit({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT});
    ASSERT_TRUE(Player().m_PlayerInventory->m_ItemsInventory->Add(kit, kit.QuantityMax - 1));
    Player().m_wallet->m_Currencies[eCurrency::Cash] = 100000;
    RepairPlan plan(robots);
    ASSERT_TRUE(plan.MakesAllWhole());
    plan.CarryOut({});
    for (auto& robot : robots) EXPECT_FALSE(robot->IsHurt()) << robot->GetNameDisplay();
    EXPECT_TRUE(Player().m_PlayerInventory->GetStashListInfo().empty());
}

// If the store has no kits for single robots, the button that repairs all uses kits for the whole team. If the store
// has none of those either, the button promises less.
TEST_F(SquadRepairAll, ItWorksWithoutKitsForSingleRobots) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(OpenBest());
    auto squad = Player().GetTopCharacters(2);
    std::int64_t& cash = Player().m_wallet->m_Currencies[eCurrency::Cash];
    for (bool isForTeams : {false, true}) {
        SCOPED_TRACE(isForTeams);
        cash = 100000;
        for (const ItemInfo& kit : RepairKits::All())
            if (auto type = eHealKitType(kit.Subtype1); !HealthReviveKitCollection::GetHealKitRevive(type) &&
                                                        HealthReviveKitCollection::GetHealKitTeam(type) == isForTeams)
                if (int most = ItemShop::Most(kit))
                    ItemShop::Buy(
                        kit, [] {}, most);
        TakeKits();
        Player().m_PlayerInventory->Add({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::REVIVE_KIT_XL});
        for (auto& robot : squad) robot->SetCurrentHealth(robot == squad[0] ? 0 : 1);
        PanelMenuSquadInfoEvents::OnItemsRefreshEvent();
        ASSERT_TRUE(Press("PanelMenuSquadInfoDetails", "OnButton_Repair"));
        ASSERT_TRUE(ComesIn("PanelPopupRepair"));
        const std::string word = Localize(isForTeams ? "k_REPAIR_PARTLY" : "k_REPAIR_ALL");
        const Currency price = RepairPlan(squad).Price();
        const std::string told = price.Valid() ? FormatText("{0}: {1:n0}", word, price.Amount) : word;
        EXPECT_EQ(ui.Text("PanelPopupRepair", "labelAll"), told);
        const std::int64_t before = cash;
        ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_All"));
        engine::RunFrames(5);
        EXPECT_EQ(cash, before - std::int64_t(price.Amount));
        for (auto& robot : squad)  // the kit for defeated robots has repaired the first one completely
            EXPECT_EQ(robot->IsHurt(), isForTeams && robot != squad[0]) << robot->GetNameDisplay();
        ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Close"));
        engine::RunFrames(60);
    }
}

TEST_F(SquadRepairPaid, NothingIsBoughtUntilThereIsMoneyForAllOfIt) {
    ASSERT_TRUE(Start());
    auto squad = Player().GetTopCharacters(2);
    TakeKits();
    for (auto& robot : squad) robot->SetCurrentHealth(robot == squad[0] ? 0 : 0.3f * robot->m_Health);
    const auto price = std::int64_t(RepairPlan(squad).Price().Amount);
    PlayerWallet& wallet = *Player().m_wallet;
    wallet.m_Currencies[eCurrency::Cash] = price - 1, wallet.m_Currencies[eCurrency::Gold] = 10;
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupRepair>("PanelPopupRepair", "", {});
    popup->ShowPopup(squad[1]);
    engine::RunFrames(30);
    for (bool isAgreed : {false, true}) {
        ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_All"));
        ASSERT_TRUE(Press("PanelPopupYesNo", isAgreed ? "OnButton_Right" : "OnButton_Left"));
        engine::RunFrames(30);
        EXPECT_EQ(wallet.Cash(), isAgreed ? 0 : price - 1);
        EXPECT_EQ(wallet.Gold(), isAgreed ? 9 : 10);
        for (auto& robot : squad) EXPECT_NE(robot->IsHurt(), isAgreed) << robot->GetNameDisplay();
    }
}

TEST_F(SquadBoosts, ABoostThatWouldEndAnotherAsksFirst) {
    ASSERT_TRUE(Start());
    auto& items = *Player().m_PlayerInventory;
    for (eBoostID boost : {eBoostID::HP_BOOST_1, eBoostID::SUPER_BOOST_1})
        items.m_ItemsInventory->Add({eItemCategory::BOOSTS, boost});
    int held = items.Count({eItemCategory::BOOSTS, eBoostID::SUPER_BOOST_1});
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupRepair>("PanelPopupRepair", "", {});
    popup->ShowPopup(Best());
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Page"));
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Use"));
    EXPECT_TRUE(items.GetActiveBoostOfType(eBoostType::HP_BOOST));
    engine::RunFrames(2);
    EXPECT_FALSE(ui.Text("PanelMenuItemSelectBoostObject", "labelTimer").empty()) << "the remaining time is shown";
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Use"));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Left")) << "the question is in front";
    EXPECT_EQ(items.Count({eItemCategory::BOOSTS, eBoostID::SUPER_BOOST_1}), held);
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelPopupRepair", "OnButton_Use"));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    EXPECT_EQ(items.Count({eItemCategory::BOOSTS, eBoostID::SUPER_BOOST_1}), held - 1);
}

// After a defeat, the game replaces the beaten robot in the team by another one.
TEST_F(SquadKits, ADefeatedRobotStillBelongsToTheTeam) {
    PlayerData player;
    player.InitialiazeTeamSystem();
    player.Initialiaze();
    player.m_XpLevels->m_CurrentXpLevel = 20;
    std::vector<SquadInfo> robots;
    for (auto name : {eCharacterNames::Zada, eCharacterNames::Tavro, eCharacterNames::Krillo}) {
        player.AddedCharactersToOwnedList(name, eRarity::STAR_2, 1);
        robots.emplace_back(name, eRarity::STAR_2);
    }
    MapPosition before = std::exchange(MapPosition::Current(), {});
    MapPosition::Current().m_gameMode = eGameMode::PVE_EVENT;
    MapPosition::Current().fighters = {robots[0]};
    player.m_teamSystem->m_pveEventTeam.SetCharactersForSlots(eGameMode::PVE_EVENT, {robots[1], robots[2]}, "");
    auto beaten = player.GetOwnedCharacterDetails(robots[0].ID, robots[0].Rarity);
    player.m_teamSystem->m_storyModeTeam.SetCharacterForSlot(beaten, 0);
    auto squad = RepairKits::Squad(beaten);
    ASSERT_EQ(squad.size(), 3u);
    EXPECT_EQ(squad[0], beaten);
    MapPosition::Current() = before;
}

TEST_F(SquadKits, ATeamKitHelpsTheTeamOnly) {
    PlayerData player;
    player.InitialiazeTeamSystem();
    player.Initialiaze();
    player.m_XpLevels->m_CurrentXpLevel = 20;  // all slots of the team are unlocked
    std::vector<Ptr<CharacterDetails>> team;
    for (auto name : {eCharacterNames::Zada, eCharacterNames::Tavro, eCharacterNames::Krillo}) {
        player.AddedCharactersToOwnedList(name, eRarity::STAR_2, 1);
        team.push_back(player.GetOwnedCharacterDetails(name, eRarity::STAR_2));
    }
    auto kit = [&](eHealKitType type) {
        player.m_PlayerInventory->Add({eItemCategory::HEAL_REVIVE_KIT, type});
        return ItemFamily::Unit({eItemCategory::HEAL_REVIVE_KIT, type});
    };
    float health[] = {0, 0.1f, 0.9f};
    for (std::size_t i = 0; i < 3; ++i) {
        team[i]->SetCurrentHealth(health[i] * team[i]->m_Health);
        player.m_teamSystem->m_storyModeTeam.SetCharacterForSlot(team[i], int(i));
    }
    auto expect = [&](float first, float second, float third) {
        auto now = player.m_teamSystem->m_storyModeTeam.GetCharacters();  // as the next fight finds them
        EXPECT_NEAR(now[0]->HealthFactor(), first, 0.001f);
        EXPECT_NEAR(now[1]->HealthFactor(), second, 0.001f);
        EXPECT_NEAR(now[2]->HealthFactor(), third, 0.001f);
    };
    EXPECT_TRUE(RepairKits::Use(kit(eHealKitType::TEAM_HEAL_KIT), team[0]));
    expect(0, 0.5f, 1);
    EXPECT_FALSE(RepairKits::Use(kit(eHealKitType::HEAL_KIT), team[0])) << "the robot is defeated";
    EXPECT_FALSE(RepairKits::Use(kit(eHealKitType::HEAL_KIT), team[2])) << "the robot isn't damaged";
    EXPECT_EQ(player.m_PlayerInventory->Count({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT}), 2);
    EXPECT_TRUE(RepairKits::Use(kit(eHealKitType::TEAM_REVIVE_KIT), team[1]));
    expect(0.4f, 0.5f, 1);
    EXPECT_TRUE(RepairKits::Use(kit(eHealKitType::HEAL_KIT), team[1], 9));
    expect(0.4f, 1, 1);
    EXPECT_EQ(player.m_PlayerInventory->Count({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT}), 1)
        << "two of three kits were enough";

    team[2]->SetCurrentHealth(0.597f * team[2]->m_Health);
    EXPECT_TRUE(RepairKits::Use(kit(eHealKitType::HEAL_KIT), team[2]));
    EXPECT_FALSE(team[2]->IsHurt()) << "no second kit is needed for the rest";
}

TEST_F(InMenu, AKitRepairsTheDamageOfTheModeThatThePlayerIsIn) {
    ASSERT_TRUE(Start());
    PlayerData& player = *PlayerData::Instance;
    player.AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_2, 1);
    auto robot = player.GetOwnedCharacterDetails(eCharacterNames::Zada, eRarity::STAR_2);
    robot->SetHealthFactor(0.25f, eGameMode::STORY_MODE);
    robot->SetHealthFactor(0.5f, eGameMode::PVE_EVENT);
    MapPosition& place = MapPosition::Current();
    place = {{.m_gameMode = eGameMode::PVE_EVENT}};
    player.m_PlayerInventory->Add({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT});
    const ItemInfo usual = ItemFamily::Unit({eItemCategory::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT});
    place.m_PvEEvent = Make<EventData>();
    place.m_PvEEvent->m_isHealReviveDisabled = true;
    EXPECT_FALSE(RepairKits::Use(usual, robot)) << "this event forbids repairs";
    place.m_PvEEvent = nullptr;
    EXPECT_TRUE(RepairKits::Use(usual, robot));
    EXPECT_FLOAT_EQ(robot->HealthFactor(eGameMode::PVE_EVENT), 0.9f);
    EXPECT_FLOAT_EQ(robot->HealthFactor(eGameMode::STORY_MODE), 0.25f);

    // The alliance's kits are for its fights only.
    player.m_PlayerInventory->Add({eItemCategory::ALLIANCE_HEAL_REVIVE_KIT, eAllianceHealKitType::ALLIANCE_HEAL_KIT});
    auto held = [&] {
        auto kits = RepairKits::For(robot);
        std::erase_if(
            kits, [](auto& kit) { return kit.Item != eItemCategory::ALLIANCE_HEAL_REVIVE_KIT || kit.Quantity < 1; });
        return kits;
    };
    robot->SetCurrentHealth(robot->m_Health * 0.25f);
    EXPECT_TRUE(held().empty());
    place.m_gameMode = eGameMode::ALLIANCE_EVENT;
    place.isAway = true;  // the player is elsewhere in the menu, for example on the page of the robots
    EXPECT_TRUE(held().empty());
    place.isAway = false;
    robot->SetCurrentHealth(robot->m_Health * 0.25f);
    ASSERT_EQ(held().size(), 1u);
    EXPECT_TRUE(RepairKits::Use(held()[0], robot));
    EXPECT_GT(robot->CurrentHealth(), robot->m_Health * 0.25f + 1);
    EXPECT_TRUE(held().empty());
}

TEST_F(SquadFilter, AFilterKeepsItsClassAndTheBackButtonClosesItFirst) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_1"));
    ASSERT_TRUE(ShownWithin("PanelMenuSquadInfoSelect", 5));
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelMenuFilterObject", "OnButton_FilterToggle"));
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelMenuFilterTypeObject", "OnButton_Select"));  // shows only robots of the first class
    int shown = 0;
    for (auto* tile : engine::FindAll<PanelMenuSquadInfoSelectObject>()) {
        auto robot = CharMasterCollection::Instance().GetCharacter(tile->Info().ID, tile->Info().Rarity);
        ASSERT_TRUE(robot);
        EXPECT_EQ(robot->m_characterColors, eCharacterColors::ZADUZOD);
        ++shown;
    }
    EXPECT_GT(shown, 0);
    engine::UIView* filter = ui.Find("PanelMenuFilterObject");
    UIManager::Instance->OnInput_Back();
    EXPECT_FALSE(static_cast<PanelMenuFilterObject*>(filter)->FilterActive());
    EXPECT_FALSE(PopupManager::Instance->PopupActive());
    UIManager::Instance->OnInput_Back();
    EXPECT_TRUE(PopupManager::Instance->PopupActive()) << "the question whether to close the game";
}

// The developers can hide robots that the player doesn't own.
TEST_F(SquadHidden, AListOfOnlyHiddenRobotsIsCalledEmpty) {
    ASSERT_TRUE(Start());
    const_cast<GameVariables&>(GameVariables::Instance()).m_HideUnOwnedCharaters = true;
    for (auto& robot : Player().AllCharacters()) robot->m_characterColors = eCharacterColors::HITECH;
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_1") && ShownWithin("PanelMenuSquadInfoSelect", 5));
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelMenuFilterObject", "OnButton_FilterToggle"));
    engine::RunFrames(30);
    engine::SceneObject* nobody = ui.Find("PanelMenuFilterObject")->Object().FindChild("labelFilterEmpty");
    EXPECT_FALSE(nobody->IsActive());
    ASSERT_TRUE(Press("PanelMenuFilterTypeObject", "OnButton_Select"));  // shows only robots of the first class
    EXPECT_TRUE(nobody->IsActive());
}

// The result of a fight and a tutorial may both lead to the same robot.
TEST_F(SquadTab, ShowsAllRobotsAfterARobotWasOpenedTwice) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_2"));
    engine::RunFrames(60);
    for (int i = 0; i < 2; ++i) PanelMenuSquadInfo::ShowSquad(Best());
    ASSERT_TRUE(ComesIn("PanelMenuSquadInfoDetails"));
    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(ComesIn("PanelMenuStory"));
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_1"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadInfoSelect"));
    PanelMenuSquadInfo::ShowSquad(Player().GetTopCharacters(2)[1]);  // this time the list of robots is on the screen
    EXPECT_TRUE(ShownWithin("PanelMenuSquadInfoDetails", 5));
}

// The player goes from a map to a robot, to the store for chips, and home.
TEST_F(SquadTab, BackLeadsFromTheRobotToTheListWhereverItWasOpened) {
    ASSERT_TRUE(Start() && Press("PanelMenuNavigation", "Nav_2") && ComesIn("PanelMenuStory"));
    PanelMenuSquadInfo::ShowSquad(Best());
    ASSERT_TRUE(ComesIn("PanelMenuSquadInfoDetails"));
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::STORE);
    ASSERT_TRUE(ComesIn("PanelMenuStore"));
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    ASSERT_TRUE(ComesIn("PanelMenuHome") && Press("PanelMenuNavigation", "Nav_1"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadInfoDetails"));
    UIManager::Instance->OnInput_Back();
    EXPECT_TRUE(ComesIn("PanelMenuSquadInfoSelect"));
}
