#include "InMenu.h"
#include "config/Localization.h"
#include "engine/widgets/Widgets.h"
#include "hub/Permission.h"
#include "screens/home/PanelPopupMoreGames.h"
#include "ui/UISounds.h"
#include "ui/settings/GameSettingsData.h"
#include "ui/settings/PlayerControls.h"

using Kind = AudioSwitches::Kind;

TEST_F(InMenu, AChangedSettingWorksAtOnceAndAfterARestart) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Settings"));
    ASSERT_TRUE(Press("PanelMenuSettings", "toggleMusic"));
    EXPECT_TRUE(AudioSwitches::IsMuted(Kind::Music));
    EXPECT_FALSE(AudioSwitches::IsMuted(Kind::Effects));
    ASSERT_TRUE(Press("PanelMenuSettings", "toggleLarger"));
    ASSERT_TRUE(Press("PanelMenuSettings", "toggleReminders"));
    auto* volume = ui.Find("PanelMenuSettings")->Object().GetInChildren<UIProgressBar>();
    UITouch::Down(0, volume->transform().Position());
    UITouch::Up(0, volume->transform().Position());
    EXPECT_FALSE(AudioSwitches::IsMuted(Kind::Music)) << "turning the volume up switches the music on";
    EXPECT_NEAR(AudioSwitches::Volume(Kind::Music), 0.5, 0.051);
    ASSERT_TRUE(Press("PanelMenuSettings", "toggleMusic"));
    bool saver = GameSettingsData::Instance->IsBatterySaverOn;
    ASSERT_TRUE(Press("PanelMenuSettings", "toggleBatterySaver"));
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back"));
    ASSERT_TRUE(ShownWithin("PanelMenuHome", 5));

    ASSERT_TRUE(StartAgain());
    EXPECT_TRUE(AudioSwitches::IsMuted(Kind::Music));
    EXPECT_NEAR(AudioSwitches::Volume(Kind::Music), 0.5, 0.051);
    EXPECT_TRUE(UILabel::IsLarger());
    EXPECT_TRUE(Permission::IsGranted(Permission::Kind::Reminders));
    EXPECT_EQ(GameSettingsData::Instance->IsBatterySaverOn, !saver);
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Settings"));
    ASSERT_TRUE(Press("PanelMenuSettings", "OnButton_ResetSettings"));
    engine::RunFrames(5);
    EXPECT_FALSE(AudioSwitches::IsMuted(Kind::Music));
    EXPECT_EQ(AudioSwitches::Volume(Kind::Music), 1);
    EXPECT_FALSE(UILabel::IsLarger());
    EXPECT_EQ(GameSettingsData::Instance->IsBatterySaverOn, saver);
}

TEST_F(InMenu, ANewLanguageAppliesToTheMenusBars) {
    ASSERT_TRUE(Start());
    Localization::Merge("Key,English,German\nk_NAV_HOME,Home,Zuhause\nk_LEVEL_LABEL,Level {0},Stufe {0}\n");
    EXPECT_EQ(ui.Text("PanelMenuNavigation", "labelNav"), "Home");
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Settings"));
    ASSERT_TRUE(Press("PanelMenuSettings", "OnButton_Language"));
    engine::RunFrames(30);
    ASSERT_TRUE(ComesIn("PanelMenuSettings")) << "the settings are open again";
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back"));
    ASSERT_TRUE(ComesIn("PanelMenuNavigation"));
    EXPECT_EQ(ui.Text("PanelMenuNavigation", "labelNav"), "Zuhause");
    EXPECT_TRUE(ui.Text("PanelMenuPlayer", "labelExperienceLevel").starts_with("Stufe "));
    Localization::SetLanguage("English"), Localization::Reload();
}

TEST_F(InMenu, ANewKeyForAMoveReplacesTheOneThatWasClicked) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Settings"));
    ASSERT_TRUE(ShownWithin("PanelMenuSettings", 5));
    engine::RunFrames(30);
    ASSERT_TRUE(OpenTab("Moves"));
    ASSERT_TRUE(ui.Press("PanelMenuSettings", "_key"));  // clicks the first key, which is A
    Input::FeedKey(Key::Space, true), Input::FeedKey(Key::Space, false);
    engine::RunFrames(5);
    EXPECT_TRUE(ui.Find("PanelMenuSettings")) << "the new key doesn't act on the page";
    EXPECT_EQ(PlayerControls::Chosen(Key::A), Key::Space);
    EXPECT_EQ(PlayerControls::Chosen(Key::Space), Key::A);
    ASSERT_TRUE(Press("PanelMenuSettings", "OnButton_Usual"));
    EXPECT_EQ(PlayerControls::Chosen(Key::A), Key::A);
    ASSERT_TRUE(ui.Press("PanelMenuSettings", "_key"));  // the game ends while it waits for a new key
}

TEST_F(InMenu, TheSettingsNameTheHeavyAttacks) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Settings"));
    ASSERT_TRUE(ShownWithin("PanelMenuSettings", 5));
    std::string moves;
    for (UILabel* label : ui.Find("PanelMenuSettings")->Object().GetAllInChildren<UILabel>(true))
        if (label->Object().name == "labelsHeavy") moves += label->Text() + ";";
    EXPECT_EQ(moves, "Uppercut;Charging Punch;Double Uppercut;Turbo Blow;Haymaker;");
}

TEST_F(InMenu, AButtonInTheSettingsOpensThePopupThatItNames) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Settings"));
    ASSERT_TRUE(ShownWithin("PanelMenuSettings", 5));
    engine::RunFrames(30);
    ASSERT_TRUE(OpenTab("About"));
    ASSERT_TRUE(Press("PanelMenuSettings", "PanelPopupCredits"));
    ASSERT_TRUE(ShownWithin("PanelPopupCredits", 2));
    auto* names = ui.Find("PanelPopupCredits")->Object().GetInChildren<UIScrollView>();
    auto rollsOn = [names] {
        const glm::vec2 before = names->Panel().Place();
        engine::RunFrames(50);
        return names->Panel().Place() != before;
    };
    engine::RunFrames(30);
    EXPECT_TRUE(rollsOn());
    UITouch::Down(0, {0, 0});
    engine::RunFrames(2);
    EXPECT_FALSE(rollsOn()) << "stopped by a touch";
    UITouch::Up(0, {0, 0});
    EXPECT_FALSE(rollsOn()) << "for a second longer";
    engine::RunFrames(20);
    EXPECT_TRUE(rollsOn());
    ASSERT_TRUE(Press("PanelPopupCredits", "OnButton_Close"));
    EXPECT_FALSE(ui.Find("PanelPopupCredits"));
    for (const char* rules : {"OnButton_Terms", "OnButton_License", "OnButton_Privacy"}) {
        ASSERT_TRUE(Press("PanelMenuSettings", rules));
        ASSERT_TRUE(ComesIn("PanelPopupEula"));
        auto* text = ui.Find("PanelPopupEula")->Object().GetInChildren<UIScrollView>();
        EXPECT_LE(text->Bounds().Height(), text->Panel().ClipRect().Height()) << rules << ": fits without scrolling";
        ASSERT_TRUE(Press("PanelPopupEula", "OnButton_Center"));
    }
}

TEST_F(InMenu, TheDevelopersOtherGamesTakeTurnsOnTheirButton) {
    ASSERT_TRUE(Start());
    engine::RunFrames(60);  // until the service has answered that there are no other games
    for (const char* name : {"Ants", "Bees", "Cats"}) {
        ButtonMoreGames::feeds.push_back(Make<UIFeed>());
        ButtonMoreGames::feeds.back()->text = name, ButtonMoreGames::feeds.back()->newFeed.emplace();
    }
    auto shown = [this] {
        EXPECT_TRUE(Press("ButtonMoreGames", "OnButton_MoreGames") && ComesIn("PanelPopupMoreGames"));
        std::string name = ui.Text("PanelPopupMoreGames", "labelTitle");
        EXPECT_TRUE(Press("PanelPopupMoreGames", "OnButton_Close"));
        return name;
    };
    for (int visit = 0; visit < 2; ++visit) {
        ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Settings"));
        ASSERT_TRUE(ComesIn("PanelMenuSettings"));
        ASSERT_TRUE(visit > 0 || OpenTab("About"));
        std::string first = shown();
        engine::RunFrames(300);
        EXPECT_NE(shown(), first) << visit;
        ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back"));
        ASSERT_TRUE(ShownWithin("PanelMenuHome", 5));
    }
}
