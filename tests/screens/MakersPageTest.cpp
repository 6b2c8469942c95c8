#include "InMenu.h"
#include "engine/input/Input.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/Widgets.h"
#include "fight/fighter/AnimationController.h"
#include "fight/match/Fight.h"
#include "fight/tag/ZELTTagManager.h"
#include "progression/EpisodeNode.h"
#include "robots/CharacterDetails.h"
#include "screens/frame/UIManager.h"
#include "screens/story/NextStoryFight.h"

static Ptr<OpponentData> NextOpponent() { return NextStoryFight().Node()->GetOpponent(0, 0); }

TEST_F(InMenu, OnlyDevelopersFindTheirPageAndItsSettingsWork) {
    ASSERT_TRUE(Start());
    auto pressKey = [] {
        Input::FeedKey(Key::F9, true), Input::FeedKey(Key::F9, false);
        engine::RunFrames(5);
    };
    pressKey();
    EXPECT_FALSE(ui.Find("PanelMenuAICheat"));

    Settings::SetBool("developer", true);
    ASSERT_TRUE(StartAgain());
    pressKey();
    ASSERT_TRUE(Press("PanelMenuAICheat", "_robotOn"));
    engine::RunFrames(5);
    auto before = NextOpponent()->m_eName;
    for (auto* slider : ui.Find("PanelMenuAICheat")->Object().GetAllInChildren<UIProgressBar>()) {
        if (slider->Object().name != "_name") continue;
        glm::vec2 place(slider->transform().Position());
        UITouch::Down(0, place);
        UITouch::Up(0, place);
    }
    EXPECT_NE(NextOpponent()->m_eName, before);
    EXPECT_NE(ui.Text("PanelMenuAICheat", "_nameText"), "");
    auto chosen = NextOpponent()->m_eName;
    ASSERT_TRUE(Press("PanelMenuAICheat", "_close"));
    engine::RunFrames(5);
    EXPECT_FALSE(ui.CanPress("PanelMenuAICheat", "_close"));
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(EnterFight());
    auto opponent = [] { return Fight::Current().teams.GetActiveOpponentControlScript(); };
    ASSERT_TRUE(RunUntil([&] { return bool(opponent()); }, 30));
    EXPECT_EQ(opponent()->CharacterDetailsRef()->m_eNames, chosen);

    using Page = UIManager::GameState;
    ASSERT_TRUE(RunUntil([] { return Fight::Current().stage == Fight::Stage::On; }, 30));
    UIManager::OnGameUITransitionEvent(Page::CHEAT);
    engine::Loop::Focus(false);  // the developers use another window
    EXPECT_TRUE(RunUntil([] { return UIManager::StateGame() == Page::PAUSE; }, 2));
    engine::Loop::Focus(true);
    engine::RunFrames(30);
    for (Page page : {Page::CHEAT, Page::FIGHT}) {
        UIManager::Instance->OnInput_Back();
        engine::RunFrames(30);
        EXPECT_EQ(UIManager::StateGame(), page) << "the back key returns to the fight";
    }
    Settings::Delete("developer");
}
