#include "OnService.h"
#include "engine/scene/Loop.h"
#include "integrations/daily/QV_DailyReward.h"
#include "save/PlayerSaveData.h"
#include "save/SyncInfo.h"
#include "ui/PopUpBase.h"
#include "ui/UIManager.h"

// The service has a save from another machine, with more progress than this one. It may tell of it at any moment.
class AnotherSave : public OnService {};

TEST_F(AnotherSave, ReplacesWhatAnyPageShows) {
    ASSERT_TRUE(OpenEvents());
    double before = PlayerSaveData::Instance->GetLocalSyncInfo()->progression;
    for (auto screen : {"SQUAD", "STORY", "VERSUS", "EVENTS", "LOOT", "STORE", "SETTINGS", "OBJECTIVES", "HOME"}) {
        UIManager::OnMenuUITransitionEvent(ParseEnum<UIManager::MenuState>(screen));
        engine::RunFrames(120);
        HearOfAnotherSave();
        engine::RunFrames(120);
        for (int page = 0; page < 8; ++page) {
            std::string tab = "Tab_" + std::to_string(page);
            if (!ui.CanPress("PanelMenuSubNavigation", tab)) continue;
            ui.Press("PanelMenuSubNavigation", tab);
            engine::RunFrames(60);
            HearOfAnotherSave();
            engine::RunFrames(60);
        }
    }
    EXPECT_GT(PlayerSaveData::Instance->GetLocalSyncInfo()->progression, before);
}

// The popup shows the calendars of the save before; its buttons are pressed before it has noticed.
TEST_F(AnotherSave, ReplacesTheCalendarsThatThePlayerLooksAt) {
    ASSERT_TRUE(OpenEvents());
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_DailyRewards"));
    ASSERT_TRUE(ComesIn("PanelPopupDailyRewards"));
    QV_DailyReward::Instance().ClaimRewards();
    HearOfAnotherSave();
    if (ui.CanPress("PanelDailyRewardGrid", "OnButton_Next")) ui.Press("PanelDailyRewardGrid", "OnButton_Next");
    engine::RunFrames(120);
    EXPECT_TRUE(ui.Find("PanelDailyRewardGrid"));
}

TEST_F(AnotherSave, ReplacesTheMapAndTheFightThatHeIsAboutToBegin) {
    ASSERT_TRUE(OpenEvents() && OpenMap(true));
    for (int frames : {0, 1, 20, 60, 200}) {
        if (ui.CanPress("00_Node", "OnButton_Select")) ui.Press("00_Node", "OnButton_Select");
        engine::RunFrames(frames);
        HearOfAnotherSave();
        engine::RunFrames(60);
        if (ui.Find("PanelMenuSquadSelect")) UIManager::Instance->OnInput_Back(), engine::RunFrames(90);
    }
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::HOME);
    engine::RunFrames(120);
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight") && ComesIn("PanelMenuSquadSelect"));
    HearOfAnotherSave();
    ASSERT_TRUE(EnterFight());
    HearOfAnotherSave();
    engine::RunFrames(300);
}
