#include <algorithm>

#include "OnService.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/base/Files.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/items/PlayerWallet.h"
#include "player/items/UpgradeMaterials.h"
#include "player/store/StoreCustomer.h"
#include "player/store/StoreDataItem.h"
#include "player/store/StoreDataManager.h"
#include "player/store/StoreDataProgression.h"
#include "progression/PlayerProgressionData.h"
#include "screens/films/FilmReward.h"
#include "screens/frame/UIManager.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/store/PanelMenuStoreItem.h"
#include "screens/store/StoreLook.h"
#include "shop/adverts/Adverts.h"
#include "shop/adverts/SponsorFilm.h"
#include "tester/Walkthrough.h"

TEST_F(InMenu, AFilmBringsEnergyToAPlayerWhoWatchesItToTheEnd) {
    ASSERT_TRUE(Start());
    auto& energy = *PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT);
    ASSERT_TRUE(energy.AttemptConsumeEnergy(energy.EnergyLevel()));
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Energy"));
    ASSERT_TRUE(Press("PanelPopupEnergyInfo", "OnButton_Free"));
    ASSERT_TRUE(ShownWithin("PanelPopupFilm", 1));
    EXPECT_TRUE(FindAll<SponsorFilm>().empty()) << "the film's stage would shine through the page";
    ASSERT_TRUE(Press("PanelPopupFilm", "OnButton_Close"));
    ASSERT_TRUE(Press("PanelPopupEnergyInfo", "OnButton_Free"));
    EXPECT_TRUE(ui.Find("PanelNotificationText")) << "the player is told to wait";
    engine::RunFrames(320);  // a film can only start some seconds after the one before
    EXPECT_EQ(energy.EnergyLevel(), 0) << "the player has left the film early";
    ASSERT_TRUE(Press("PanelPopupEnergyInfo", "OnButton_Free")) << "he can watch it again";
    ASSERT_TRUE(ComesIn("PanelPopupFilm"));
    EXPECT_NE(ui.Text("PanelPopupFilm", "labelSentence"), "") << "the film has a text";
    EXPECT_TRUE(RunUntil([&] { return !ui.Find("PanelPopupFilm"); }, 40)) << "the film ends by itself";
    engine::RunFrames(60);
    EXPECT_GT(energy.EnergyLevel(), 0);
    EXPECT_EQ(ui.Text("PanelPopupOk", "labelTitle"), ToUpper(Localize("k_AdReward")));
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    EXPECT_TRUE(ShownWithin("PanelPopupEnergyInfo", 2)) << "the popup is open again";
}

using FilmsForGold = InMenu;  // a suite of its own, because this test moves the clock to the next day

TEST_F(FilmsForGold, AreCountedForTheWeekAndLimitedPerDay) {
    ASSERT_TRUE(Start());
    constexpr std::int64_t Day = 86400, Lasts = 300;
    if (GameClock::Seconds() % Day > Day - Lasts) GTEST_SKIP() << "midnight would come between two films";
    Ptr<StoreDataItem> gold;
    StoreDataManager::Instance->ForEachItem([&](const Ptr<StoreDataItem>& item) {
        if (item->m_AdOnlyItem) gold = item;
    });
    ASSERT_TRUE(gold);
    UIManager::Instance->ShowStoreProduct(gold->m_ItemID, false);
    ASSERT_TRUE(ComesIn("PanelMenuStore"));
    auto open = [&] {
        for (auto* tile : FindAll<PanelMenuStoreItem>())
            if (tile->Sold(gold->m_ItemID)) return tile->OnButton_Purchase(), ComesIn("PanelPopupFreeReward");
        return false;
    };
    ASSERT_TRUE(open());
    Walkthrough::Hold(Key::Return);
    ASSERT_TRUE(ComesIn("PanelPopupFilm")) << "the coloured button opens it";
    for (int i = 0; i < 3; ++i) Walkthrough::Hold(Key::Return), engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelPopupFilm", "OnButton_Close")) << "the key for the main button doesn't close it";
    engine::RunFrames(320);
    for (int film = 1; film <= 2; ++film) {
        EXPECT_EQ(StoreLook::Of(*gold).again, "");
        ASSERT_TRUE(film < 2 || open()) << "more films are left today";
        bool isOver = false;
        FilmReward::Earn(*gold, [&] { isOver = true; });
        ASSERT_TRUE(RunUntil([&] { return isOver; }, 60));
        EXPECT_EQ(Adverts::ThisWeek().seen, film);
        EXPECT_TRUE(TakeRewards());
        engine::RunFrames(320);
    }
    EXPECT_NE(StoreLook::Of(*gold).again, "") << "two films a day";
    ASSERT_TRUE(ShownWithin("PanelPopupFreeReward", 5));
    EXPECT_FALSE(ui.CanPress("PanelPopupFreeReward", "OnButton_Video"));
    GameClock::SetTest(GameClock::Seconds() + 86400);
    EXPECT_TRUE(RunUntil([&] { return ui.CanPress("PanelPopupFreeReward", "OnButton_Video"); }, 5))
        << "films are available again on the next day";
    GameClock::SetTest(0);
    ASSERT_TRUE(Press("PanelPopupFreeReward", "OnButton_Close"));
    engine::RunFrames(60);
    EXPECT_TRUE(gold->GetItemValid(false, StoreCustomer::Now())) << "the product stays in the store";
    EXPECT_FALSE(Adverts::CountForWeek()) << "the first day brings no weekly reward";
    PlayerData::Instance->m_intallDate = std::to_string(GameClock::Seconds() - 2 * Day);
    EXPECT_TRUE(Adverts::CountForWeek()) << "the third film is the last that counts";
    EXPECT_FALSE(Adverts::CountForWeek());
}

TEST_F(InMenu, AFilmBringsAKitEvenIfNoMoreCanBeBought) {
    ASSERT_TRUE(Start());
    Ptr<StoreDataItem> kit = StoreDataManager::Instance->GetStoreDataItem("zelt2.heal_revive_kit.heal_kit");
    PlayerProgressionData::Instance->m_StoreData->SetPurchaseCount(kit->m_ItemID, kit->m_PurchaseLimitCount,
                                                                   kit->GetPurchaseLimitId(GameClock::Seconds()));
    ASSERT_NE(StoreLook::Of(*kit).again, "");
    UIManager::Instance->ShowStoreProduct(kit->m_ItemID, false);
    ASSERT_TRUE(ComesIn("PanelMenuStore"));
    auto tiles = FindAll<PanelMenuStoreItem>();
    auto tile = std::ranges::find_if(tiles, [&](auto* it) { return it->Sold(kit->m_ItemID) != nullptr; });
    ASSERT_NE(tile, tiles.end());
    EXPECT_TRUE((*tile)->Object().FindChild("objButton")->IsActiveInScene());
}

// The developers can set numbers that aren't whole.
TEST_F(OnService, FilmRewardsCanBeHalfMinutesButOnlyWholeChips) {
    *Files::WriteWhole(offered + "/variables.json", R"({"SpeedUp_DAILY": "0.5", "FreeUpgrade": "2.5"})");
    ASSERT_TRUE(Start());
    EXPECT_EQ(Adverts::OfferTime("SpeedUp_DAILY"), 30);
    PlayerInventory& items = *PlayerData::Instance->m_PlayerInventory;
    while (!items.GetOwnedLevelUpMaterial().empty()) ASSERT_TRUE(items.Use(items.GetOwnedLevelUpMaterial()[0]->Unit()));
    PanelMenuSquadInfo::ShowSquad(PlayerData::Instance->AllCharacters().front());
    ASSERT_TRUE(ComesIn("PanelMenuSquadInfoDetails"));
    EXPECT_EQ(ui.Text("PanelMenuSquadInfoDetails", "labelFree"), Localize("k_UI_FREE_CHIPS", 3));
}

TEST_F(OnService, GoldForRealMoneyComesOnlyOnceThePlayerHasPaid) {
    *Files::WriteWhole(offered + "/variables.json", R"({"SANDBOX_STORE": "1"})");
    ASSERT_TRUE(Start());
    auto& wallet = *PlayerData::Instance->m_wallet;
    std::int64_t gold = wallet.Gold();
    for (const char* answer : {"OnButton_Close", "OnButton_Right", "OnButton_Center"}) {
        UIManager::Instance->ShowStoreProduct("zelt2.money.gold_500", true);
        ASSERT_TRUE(Press("PanelPopupStoreItemInfo", "OnButton_Purchase")) << answer;
        EXPECT_EQ(wallet.Gold(), gold);
        ASSERT_TRUE(ShownWithin("PanelPopupSandboxStore", 5));
        EXPECT_TRUE(ui.Text("PanelPopupSandboxStore", "labelInfo").find("$4.99") != std::string::npos);
        ASSERT_TRUE(Press("PanelPopupSandboxStore", answer));
        engine::RunFrames(60);
        PutAway();
    }
    EXPECT_TRUE(RunUntil([&] { return wallet.Gold() == gold + 500; }, 5)) << wallet.Gold() - gold;
}
