#include "Test.h"
#include "Ui.h"
#include "config/Localization.h"
#include "core/CharacterTypes.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/Widgets.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/items/PlayerWallet.h"
#include "player/items/XpLevels.h"
#include "screens/items/ItemLook.h"
#include "screens/menu/PanelMenuPlayer.h"
#include "screens/menu/PanelMenuSubNavigation.h"
#include "ui/PopupManager.h"
#include "ui/UISounds.h"

namespace {

class Menu : public testing::Test {
protected:
    Menu() {
        GameClock::SetTest(1000000);
        player.InitialiazeTeamSystem();
        player.Initialiaze();
        player.m_wallet->m_Currencies[eCurrency::Cash] = 100;
        player.m_wallet->m_Currencies[eCurrency::Gold] = 20;
    }
    ~Menu() override {
        engine::Reset();
        GameClock::SetTest(0);
    }
    template <class Panel>
    Panel* Show(const std::string& name) {
        auto* panel = Layout::Create<Panel>("03_UI_Assets/Prefabs/Menu/" + name, &UIRoot::Get().Object());
        panel->Initialize(true);
        panel->Enable(true);
        return panel;
    }
    std::string Cash() { return ui.Text("PanelMenuPlayer", "labelCurrencySoft"); }

    PlayerData player;
    Ui ui;
};

}  // namespace

TEST_F(Menu, AnAmountOfMoneyCountsUpToTheNewBalanceInASecond) {
    Show<PanelMenuPlayer>("PanelMenuPlayer");
    EXPECT_EQ(Cash(), "100");
    player.m_wallet->AttemptCredit(eCurrency::Cash, 1000);
    RunUntil([] { return false; }, 0.5f);
    EXPECT_NE(Cash(), "100");
    EXPECT_NE(Cash(), "1,100");
    EXPECT_TRUE(RunUntil([&] { return Cash() == "1,100"; }, 0.6f));

    // The money bar mustn't count now, because a popup will report the gain.
    PanelMenuPlayerEvents::OnToggleTallyEvent(false);
    player.m_wallet->AttemptCredit(eCurrency::Cash, 400);
    RunUntil([] { return false; }, 1.5f);
    EXPECT_EQ(Cash(), "1,100");
    PanelMenuPlayerEvents::OnCurrencyToggleEvent(eCurrency::Cash, 400);
    EXPECT_TRUE(RunUntil([&] { return Cash() == "1,500"; }, 1.2f));
}

TEST_F(Menu, TheCountingSoundStopsWhenTheMoneyBarIsHidden) {
    auto* bar = Show<PanelMenuPlayer>("PanelMenuPlayer");
    bool isHeard = false;
    UISounds::OnPlay.Add(&UIRoot::Get(), [&](const std::string& key, bool) { isHeard |= key == "Numbers"; });
    UISounds::OnStop.Add(&UIRoot::Get(), [&](const std::string& key) { isHeard &= key != "Numbers"; });
    player.m_wallet->AttemptCredit(eCurrency::Cash, 1000);
    RunUntil([] { return false; }, 0.5f);
    EXPECT_TRUE(isHeard);
    bar->Disable(true);  // hides the bar, as the results of a fight do
    EXPECT_FALSE(isHeard);
}

TEST_F(Menu, TheMoneyBarShowsCashOrTheCurrencyThatHasJustChanged) {
    auto* bar = Show<PanelMenuPlayer>("PanelMenuPlayer");
    EXPECT_EQ(bar->InSlot(), eCurrency::Cash);
    player.m_wallet->AttemptCredit(eCurrency::Respect, 30);
    EXPECT_EQ(bar->InSlot(), eCurrency::Respect) << "the bar must show the currency that changes";
    EXPECT_TRUE(RunUntil([&] { return Cash() == "30"; }, 1.1f));
    EXPECT_TRUE(RunUntil([&] { return bar->InSlot() == eCurrency::Cash; }, 4.1f));
    EXPECT_FALSE(RunUntil([&] { return bar->InSlot() != eCurrency::Cash; }, 8.2f))
        << "the bar must keep showing cash, in case the player wants to pay";
}

TEST_F(Menu, TheTimerBelongsToTheVisibleTypeOfEnergy) {
    auto* bar = Show<PanelMenuPlayer>("PanelMenuPlayer");
    auto isShown = [&] { return bar->Object().FindChild("spriteTimerBg")->IsActive(); };
    EXPECT_FALSE(isShown());
    player.m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT)->AttemptConsumeEnergy(2);
    EXPECT_TRUE(isShown());
    player.m_wallet->AttemptCredit(eCurrency::Mettle, 30);
    EXPECT_EQ(bar->InSlot(), eCurrency::Mettle);
    EXPECT_FALSE(isShown()) << "the alliance energy is full, so it needs no timer";
}

TEST_F(Menu, TheNewLevelAndItsMaximumEnergyAppearTogether) {
    Show<PanelMenuPlayer>("PanelMenuPlayer");
    ModeSpecificEnergy& energy = *player.m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT);
    energy.AttemptConsumeEnergy(2);
    auto shown = [this] { return ui.Text("PanelMenuPlayer", "labelEnergy"); };
    auto now = [&] { return FormatText("{0}/{1}", energy.EnergyLevel(), energy.GetMaxEnergy()); };
    auto rise = [&] {
        for (int most = energy.GetMaxEnergy(), steps = 0; energy.GetMaxEnergy() == most && steps < 100; ++steps)
            player.m_XpLevels->AddXp(100);
    };
    const std::string before = now();
    rise();
    ASSERT_NE(now(), before);
    EXPECT_EQ(shown(), now());

    PanelMenuPlayerEvents::OnToggleTallyEvent(false);  // the bar must wait, because a prize is still flying to it
    const std::string level = ui.Text("PanelMenuPlayer", "labelExperienceLevel"), room = shown();
    rise();
    player.m_PlayerModeEnergy->UpdateEnergyLevel();
    EXPECT_EQ(ui.Text("PanelMenuPlayer", "labelExperienceLevel"), level);
    EXPECT_EQ(shown(), room);
    // This prize has arrived at the bar, but others are still on their way.
    PanelMenuPlayerEvents::OnExperienceToggleEvent(true, true);
    EXPECT_NE(ui.Text("PanelMenuPlayer", "labelExperienceLevel"), level);
    energy.SetEnergyLevel(energy.EnergyLevel() + 1);
    EXPECT_NE(shown(), room) << "the energy must still be updated";
    PanelMenuPlayerEvents::OnToggleTallyEvent(true);
    EXPECT_EQ(shown(), now());
}

TEST_F(Menu, MissingCashCanBePaidInGold) {
    SceneObject::New("PopupManager")->Add<PopupManager>();
    Show<PanelMenuPlayer>("PanelMenuPlayer");
    int paid = 0, refused = 0;
    PlayerWallet::WalletUpdateCallback answer(&UIRoot::Get(), [&](bool success) { ++(success ? paid : refused); });
    // The player has 100 cash, so 250 are missing. They cost 2 gold.
    EXPECT_FALSE(player.m_wallet->AttemptDebit(eCurrency::Cash, 350, "test", answer));
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelPopupYesNo", "OnButton_Right"); }, 2));
    ui.Press("PanelPopupYesNo", "OnButton_Right");
    EXPECT_EQ(paid, 1);
    EXPECT_EQ(refused, 0);
    EXPECT_EQ(player.m_wallet->Gold(), 18);
    EXPECT_EQ(player.m_wallet->Cash(), 0);

    player.m_wallet->AttemptDebit(eCurrency::Cash, 350, "test", answer);
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelPopupYesNo", "OnButton_Right"); }, 2));
    EXPECT_TRUE(PopupManager::Instance->AttemptClosePopup());  // what the back key does
    EXPECT_EQ(std::exchange(refused, 0), 1);

    // Too little gold: the game offers a way to more, and takes nothing.
    player.m_wallet->m_Currencies[eCurrency::Gold] = 1;
    player.m_wallet->AttemptDebit(eCurrency::Cash, 350, "test", answer);
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelPopupYesNo", "OnButton_Right"); }, 2));
    ui.Press("PanelPopupYesNo", "OnButton_Right");
    EXPECT_EQ(refused, 1);
    EXPECT_EQ(player.m_wallet->Gold(), 1);
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelPopupYesNo", "OnButton_Right"); }, 2));
    EXPECT_EQ(ui.Text("PanelPopupYesNo", "labelInfo"), Localize("k_GOLD_BUY"));
}

TEST_F(Menu, APageChangesOnlyIfItsScreenAllowsIt) {
    auto* row = Show<PanelMenuSubNavigation>("PanelMenuSubNavigation");
    int asked = 0;
    PanelMenuSubNavigationEvents::OnSubNavigationNavEvent(1, {"ONE", "TWO", "THREE"}, [&](int page) {
        ++asked;
        return page == 2;
    });
    RunUntil([] { return false; }, 0.5f);
    EXPECT_EQ(row->Index(), 1);
    PanelMenuSubNavigationEvents::OnAttemptSubNavigationEvent(0);
    EXPECT_EQ(row->Index(), 1);
    PanelMenuSubNavigationEvents::OnAttemptSubNavigationEvent(2);
    EXPECT_EQ(row->Index(), 2);
    PanelMenuSubNavigationEvents::OnAttemptSubNavigationEvent(2);
    EXPECT_EQ(asked, 2);

    auto loseFirst = [](int page) {  // the first page disappears when the player chooses another
        PanelMenuSubNavigationEvents::OnSubNavigationNavEvent(page - 1, {"TWO", "THREE"}, {});
        return true;
    };
    PanelMenuSubNavigationEvents::OnSubNavigationNavEvent(0, {"ONE", "TWO", "THREE"}, loseFirst);
    PanelMenuSubNavigationEvents::OnAttemptSubNavigationEvent(2);
    EXPECT_EQ(row->Index(), 1);
    PanelMenuSubNavigationEvents::OnSubNavigationNavEvent(8, std::vector<std::string>(9, "PAGE"), {});
    EXPECT_EQ(row->Index(), 8) << "there may be many types of events";
    PanelMenuSubNavigationEvents::OnSubNavigationNavEvent(-1, {}, {});
    EXPECT_TRUE(RunUntil([&] { return !row->Active(); }, 1));
}

TEST(ItemLook, ThePictureOfAnItemDependsOnItsType) {
    using Category = eItemCategory;
    EXPECT_EQ(ItemLook::GetIcon({Category::REWARD_BOX, 0, 0}), "EventRewardBox1");
    EXPECT_EQ(ItemLook::GetIcon({Category::REWARD_BOX, 14, 0}), "EventRewardBox6");
    EXPECT_EQ(ItemLook::GetIcon({Category::REWARD_BOX, 15, 0}), "EventRewardBox7");
    EXPECT_EQ(ItemLook::GetIcon({Category::HEAL_REVIVE_KIT, 13, 0}), "ReviveTeamKit2");
    EXPECT_EQ(ItemLook::GetIcon({Category::BOOSTS, 15, 0}), "BoostCash1");
    EXPECT_EQ(ItemLook::GetIconOverlay({Category::CHAR_RANKUP_MATERIAL, 3, 1}), "");
    EXPECT_EQ(ItemLook::GetIconOverlay({Category::CHAR_RANKUP_MATERIAL, 3, 2}), "RankMatMask3");
    EXPECT_EQ(ItemLook::GetTimer(90061), "25:01:01");
    EXPECT_EQ(ItemLook::GetTier(eTierType::NONE), "NONE");
}
