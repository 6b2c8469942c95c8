#include "InMenu.h"
#include "app/GameManager.h"
#include "economy/PlayerWallet.h"
#include "progression/quests/AchivementManager.h"
#include "save/PlayerData.h"
#include "ui/UIManager.h"
#include "ui/events/PanelNotificationEvents.h"

namespace {

class Objectives : public InMenu {};

}  // namespace

TEST_F(Objectives, AnAchievementIsSeenTakenAndListed) {
    ASSERT_TRUE(Start());
    engine::RunFrames(60);  // home has seen that the inbox is empty
    // As in a fight: the banner waits until the menu is there again.
    for (int i = 0; i < 25; ++i) AchivementManager::m_OnSpecialDone({}, false);
    GameManager::Instance->AchivementManager().ReportProgressAtGameEnd();
    ASSERT_TRUE(RunUntil(
        [&] {
            return ui.Find("PanelNotification") &&
                   ui.Text("PanelNotification", "labelTitleAchievement") == "Something Special I";
        },
        15));

    std::int64_t gold = PlayerData::Instance->m_wallet->Gold();
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Inbox"));
    ASSERT_TRUE(ShownWithin("PanelMenuSocial", 5));
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelMenuSocial", "OnButton_Collect"));
    EXPECT_EQ(PlayerData::Instance->m_wallet->Gold(), gold + 5);
    ASSERT_TRUE(TakeRewards());

    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Objectives"));
    ASSERT_TRUE(ShownWithin("PanelMenuObjectivesAchievements", 5));
    EXPECT_EQ(ui.Text("PanelMenuObjectivesAchievementsObject", "labelProgress"), "2/3");
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back"));
    EXPECT_TRUE(ShownWithin("PanelMenuHome", 5));
}
