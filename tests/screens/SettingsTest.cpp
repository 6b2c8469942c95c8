#include "InMenu.h"
#include "app/GameManager.h"
#include "app/GameSettingsData.h"
#include "engine/widgets/Widgets.h"
#include "ui/UISounds.h"

using Kind = AudioSwitches::Kind;

TEST_F(InMenu, WhatIsSetHoldsAtOnceAndTheNextDay) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Settings"));
    ASSERT_TRUE(Press("PanelMenuSettings", "OnButton_ToggleMusic"));
    EXPECT_TRUE(AudioSwitches::IsMuted(Kind::Music));
    EXPECT_FALSE(AudioSwitches::IsMuted(Kind::Effects));
    bool saver = GameManager::Instance->MyGameSettingsData().IsBatterySaverOn;
    ASSERT_TRUE(Press("PanelMenuSettings", "OnButton_BatterySaver"));
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back"));
    ASSERT_TRUE(ShownWithin("PanelMenuHome", 5));

    ASSERT_TRUE(StartAgain());
    EXPECT_TRUE(AudioSwitches::IsMuted(Kind::Music));
    EXPECT_EQ(GameManager::Instance->MyGameSettingsData().IsBatterySaverOn, !saver);
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Settings"));
    ASSERT_TRUE(Press("PanelMenuSettings", "OnButton_ResetSettings"));
    engine::RunFrames(5);
    EXPECT_FALSE(AudioSwitches::IsMuted(Kind::Music));
    EXPECT_EQ(GameManager::Instance->MyGameSettingsData().IsBatterySaverOn, saver);
}

TEST_F(InMenu, SettingsNameTheMovesThatTheKeysLeadTo) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Settings"));
    ASSERT_TRUE(ShownWithin("PanelMenuSettings", 5));
    std::string moves;
    for (UILabel* label : ui.Find("PanelMenuSettings")->Object().GetAllInChildren<UILabel>(true))
        if (label->Object().name == "labelsHeavy") moves += label->Text() + ";";
    EXPECT_EQ(moves, "Uppercut;Charging Punch;Double Uppercut;Turbo Blow;Haymaker;");
}
