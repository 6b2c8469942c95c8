#include "InMenu.h"
#include "app/GameManager.h"
#include "characters/PlayerInventory.h"
#include "economy/ItemInventory.h"
#include "economy/PlayerWallet.h"
#include "economy/store/StoreDataManager.h"
#include "save/PlayerData.h"
#include "screens/events/PanelMenuStoreEvents.h"
#include "ui/UIManager.h"

namespace {

PlayerWallet& Wallet() { return *GameManager::Instance->MyPlayerData().m_wallet; }
StoreDataManager& Goods() { return GameManager::Instance->MyStoreDataManager(); }
int Kits() {
    int count = 0;
    for (auto& kit : GameManager::Instance->MyPlayerData().m_PlayerInventory->m_ItemsInventory->GetHealReviveItems())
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
};

}  // namespace

TEST_F(StoreScreen, ThingsAreChosenPaidAndThere) {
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
    ASSERT_TRUE(TakeRewards());
    EXPECT_TRUE(ui.CanPress("PanelMenuStore", "zelt2.heal_revive_kit.heal_kit")) << "he may buy more";
}

TEST_F(StoreScreen, ABoughtCaseWaitsToBeOpened) {
    ASSERT_TRUE(OpenStore());
    ASSERT_TRUE(Press("PanelMenuStore", "zelt2.gacha.premium"));
    ASSERT_TRUE(Press("PanelPopupStoreItemInfo", "OnButton_Purchase"));
    ASSERT_TRUE(TakeRewards());
    EXPECT_TRUE(Press("PanelMenuLoot", "OnButton_GachaOpen"));
}

TEST_F(StoreScreen, WhoLacksGoldIsShownHowToEarnIt) {
    ASSERT_TRUE(OpenStore());
    std::int64_t gold = Wallet().Gold();
    UIManager::Instance->ShowStoreProduct("zelt2.item_bundle.premium_10", true);
    ASSERT_TRUE(Press("PanelPopupStoreItemInfo", "OnButton_Purchase"));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    EXPECT_TRUE(ShownWithin("PanelMenuObjectives", 5));
    EXPECT_EQ(Wallet().Gold(), gold);
}
