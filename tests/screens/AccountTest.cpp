// The first online mode asks for a name, once, and nothing else changes for the player.
#include "InMenu.h"
#include "economy/PlayerWallet.h"
#include "economy/XpLevels.h"
#include "engine/widgets/UIInput.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "save/PlayerData.h"
#include "screens/events/PanelMenuNavigationEvents.h"
#include "ui/UIManager.h"

using Tabs = PanelMenuNavigationEvents;

TEST_F(InMenu, TheFirstOnlineModeAsksForANameAndOpens) {
    ASSERT_TRUE(Start());
    XpLevels& levels = *PlayerData::Instance->m_XpLevels;
    levels.AddXp(int(levels.GetXpRequired(levels.m_CurrentXpLevel, 3)));
    std::int64_t gold = PlayerData::Instance->m_wallet->Gold();
    Tabs::OnAttemptNavigationEvent(Tabs::NavigationState::EVENTS);
    ASSERT_TRUE(ShownWithin("PanelPopupLogin", 5));
    EXPECT_EQ(Tabs::State(), Tabs::NavigationState::HOME);
    engine::RunFrames(30);
    UIInput::Selected()->Type("Sh1t_Bot");
    ASSERT_TRUE(Press("PanelPopupLogin", "OnButton_Create"));
    ASSERT_TRUE(Press("PanelPopupOk", "OnButton_Center"));
    EXPECT_EQ(QV_AsyncMultiplayer::userName, "");
    engine::RunFrames(30);
    Tabs::OnAttemptNavigationEvent(Tabs::NavigationState::EVENTS);
    ASSERT_TRUE(ShownWithin("PanelPopupLogin", 5));
    engine::RunFrames(30);
    UIInput::Selected()->Type("Rusty");
    ASSERT_TRUE(Press("PanelPopupLogin", "OnButton_Create"));
    ASSERT_TRUE(RunUntil([] { return Tabs::State() == Tabs::NavigationState::EVENTS; }, 10));
    EXPECT_FALSE(ui.Find("PanelPopupLogin"));
    EXPECT_EQ(QV_AsyncMultiplayer::userName, "Rusty");
    EXPECT_EQ(PlayerData::Instance->m_wallet->Gold(), gold);

    engine::RunFrames(120);
    Tabs::OnAttemptNavigationEvent(Tabs::NavigationState::HOME);
    engine::RunFrames(120);
    Tabs::OnAttemptNavigationEvent(Tabs::NavigationState::EVENTS);
    engine::RunFrames(60);
    EXPECT_FALSE(ui.Find("PanelPopupLogin"));
}
