#include "GameScenes.h"
#include "InMenu.h"
#include "analytics/QVA.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/Arenas.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "engine/base/Files.h"
#include "engine/net/Http.h"
#include "engine/render/Window.h"
#include "engine/scene/Scenes.h"
#include "engine/widgets/UISprite.h"
#include "engine/widgets/UITouch.h"
#include "engine/widgets/UIView.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/menu/MenuManagerEvents.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "hub/GameManager.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/QuestCallbackManager.h"
#include "player/TeamSystem.h"
#include "player/TutorialProgressionData.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/MapPosition.h"
#include "progression/PlayerProgressionData.h"
#include "progression/RepairKits.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/tutorial/DueLessons.h"
#include "progression/tutorial/LessonEvents.h"
#include "robots/CharacterDetails.h"
#include "save/PlayerSaveData.h"
#include "screens/frame/MainButton.h"
#include "screens/frame/UIManager.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/squadselect/PanelMenuSquadSelectObject.h"
#include "screens/squadselect/PanelMenuSquadSelectTeam.h"
#include "screens/story/NextStoryFight.h"
#include "tester/Walkthrough.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelTutorialEvents.h"
#include "ui/widgets/NewsBadge.h"

namespace {

class Lessons : public InMenu {
protected:
    TutorialProgressionData& Steps() { return *PlayerProgressionData::Instance->m_tutorial; }
    std::size_t Robots() { return PlayerData::Instance->m_ownedCharacters.size(); }
    // Gives all robots of the player one class, counted from that of the next opponent: 0 is the same class, 1 the one
    // that the opponent's class beats.
    static void BecomeClass(int further) {
        auto opponent = NextStoryFight().Opponents().at(0)->m_characterColors;
        for (auto& robot : PlayerData::Instance->AllCharacters())
            robot->m_characterColors = eCharacterColors((Number(opponent) - 1 + further) % 6 + 1);
    }
    // Changes the robots' classes, so that only the second best robot's class beats that of the next opponent. Returns
    // this robot, which now has the green arrow.
    static Ptr<CharacterDetails> SecondBeatsOpponent() {
        BecomeClass(5);
        auto winner = PlayerData::Instance->GetTopCharacters(2).at(1);
        const eCharacterColors beats = winner->m_characterColors;
        BecomeClass(0);
        winner->m_characterColors = beats;
        return winner;
    }
    static bool IsTold(const std::string& step) {  // whether the analytics contain this step
        return Files::Read(Files::DataFolder() + "/analytics.txt").Or({}).find(step) != std::string::npos;
    }
    bool IsOver(eTutorial lesson) { return Steps().GetTutorialComplete(lesson) && !TutorialEvents::Active(); }
    // Presses only the main button until the condition is true.
    template <class Test>
    bool GoOnUntil(Test test) {
        for (int left = 120; left-- && !test(); engine::RunFrames(45)) Walkthrough::Hold(engine::Key::Return);
        return test();
    }
};

// Most tests have a fixture of their own, and so a new player.
class UpgradeLesson : public Lessons {};
class ClassLesson : public Lessons {};
class ClassLessonLeft : public Lessons {};
class ClassLessonLate : public Lessons {};
class ClassLessonWaits : public Lessons {};
class EarlierPlayer : public Lessons {};
class RepairLesson : public Lessons {};
class RepairLessonTeam : public Lessons {};
class LessonsFight : public Lessons {};
class LessonAfterADefeat : public Lessons {};
class LessonLeft : public Lessons {};
class TeamLessonLeft : public Lessons {};
class LessonWaits : public Lessons {};
class LessonPutOff : public Lessons {};
class LessonLeftHalfway : public Lessons {};
class SkippedLesson : public Lessons {};
class LessonOnTheEpisodesPage : public Lessons {};
class OutdatedLesson : public Lessons {};
class LessonsFightLeft : public Lessons {};
class FirstTour : public Lessons {};
class GuidedFights : public Lessons {
protected:
    using Step = eTutorialControlState;
    bool StartFirst() {
        engine::Http::SetFrameWait(5);
        GameScenes::Register();
        Scenes::Load("_Intro");
        return ShownWithin("PanelMenuEula", 20) && Press("PanelMenuEula", "OnButton_Accept");
    }
    bool IsAsked(Step step) {  // waits until the tutorial asks for this step, and has shown its text for a moment
        bool isAsked = RunUntil([=] { return TutorialEvents::TutorialControlState() == step; }, 5);
        engine::RunFrames(100);
        return isAsked;
    }
    bool Succeeds(Key key, int frames = 4, Key with = Key::None) {
        Step step = TutorialEvents::TutorialControlState();
        Input::FeedKey(with, true);
        engine::RunFrames(6);
        Walkthrough::Hold(key, frames);
        Input::FeedKey(with, false);
        return RunUntil([=] { return TutorialEvents::TutorialControlState() != step; }, 3);
    }
    float Health() { return Fight::Current().teams.GetActivePlayerControlScript()->m_HealthManager->m_CurrentHealth; }
};
class GuidedFightPaused : public GuidedFights {};

}  // namespace

TEST_F(Lessons, AnInterruptedTutorialAboutLootCasesContinues) {
    ASSERT_TRUE(Start({eTutorial::GAMEPLAY_1}));
    EXPECT_EQ(TutorialEvents::Tutorial(), eTutorial::LOOT_1);
    EXPECT_FALSE(ui.CanPress("PanelMenuHome", "OnButton_Fight")) << "the player has no robot yet";
    ASSERT_TRUE(GoOnUntil([&] { return ui.CanPress("PanelPopupStoreItemInfo", "OnButton_Info"); }));
    EXPECT_TRUE(MainButton::Find() && MainButton::Find()->handler == "OnButton_Purchase")
        << "the hand points at this button";
    // Opens the list of what the case can contain, with the chances.
    ASSERT_TRUE(Press("PanelPopupStoreItemInfo", "OnButton_Info"));
    ASSERT_TRUE(ComesIn("PanelPopupItemGachaInfo"));
    Walkthrough::Hold(engine::Key::Return);
    EXPECT_TRUE(RunUntil([&] { return !ui.Find("PanelPopupItemGachaInfo"); }, 3))
        << "the key closes the popup in front";
    EXPECT_TRUE(ui.Find("PanelPopupStoreItemInfo"));
    ASSERT_TRUE(GoOnUntil([] { return IsTold("Drag_Lootcase1"); }));
    EXPECT_EQ(Robots(), 0u) << "the closed case is visible";
    ASSERT_TRUE(GoOnUntil([&] { return ui.CanPress("PanelMenuLootOpen", "OnButton_SkipAll"); }));
    Walkthrough::Hold(engine::Key::Escape);
    EXPECT_EQ(TutorialEvents::Tutorial(), eTutorial::LOOT_1) << "the key was for the animation";
    ASSERT_TRUE(GoOnUntil([&] { return Robots() == 1; }));
    const std::string told = Files::Read(Files::DataFolder() + "/analytics.txt").Or({});
    EXPECT_LT(told.find("FTUE\tLootcase_Open1;"), told.find("Lootcase\tOpened;FTUE1;"))
        << "the tutorial's step is reported first";
    PlayerSaveData::Instance->Save(SaveTo::Disk);

    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(Robots(), 1u);
    ASSERT_TRUE(GoOnUntil([&] { return Steps().GetTutorialComplete(eTutorial::LOOT_1); }));
    EXPECT_EQ(Robots(), 2u);
    auto& items = *PlayerData::Instance->m_PlayerInventory->m_ItemsInventory;
    EXPECT_FALSE(items.GetGacha(GachaType::FTUE1) || items.GetGacha(GachaType::FTUE2));

    // The next tutorial leads into a fight. A player who wants to look around first can leave it, and continue it
    // later.
    ASSERT_TRUE(ShownWithin("PanelMenuStory", 10));
    EXPECT_EQ(TutorialEvents::Tutorial(), eTutorial::STORY_1);
    ASSERT_TRUE(Press("PanelTutorial", "OnButton_Later"));
    EXPECT_FALSE(TutorialEvents::Active());
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_6"));
    EXPECT_TRUE(ShownWithin("PanelMenuLoot", 5)) << "the page where the cases were";
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Objectives"));
    ASSERT_TRUE(ShownWithin("PanelMenuObjectives", 5));
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelMenuObjectives", "OnButton_Lesson"));
    EXPECT_TRUE(ShownWithin("PanelMenuStory", 10));
    EXPECT_EQ(TutorialEvents::Tutorial(), eTutorial::STORY_1);
    engine::RunFrames(60);
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Objectives"));
    EXPECT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuObjectives", "OnButton_Lesson"); }, 2))
        << "even directly after leaving the tutorial";

    ASSERT_TRUE(Press("PanelMenuObjectives", "OnButton_Lesson"));
    EXPECT_FALSE(IsTold("Fight2_Node_Select"));
    ASSERT_TRUE(GoOnUntil([&] { return ui.Find("PanelMenuSquadSelect"); }));
    EXPECT_TRUE(RunUntil([] { return IsTold("Fight2_Node_Select"); }, 3));
    ASSERT_TRUE(TutorialEvents::IsInMenuLesson());
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back"));
    EXPECT_TRUE(RunUntil([&] { return !ui.Find("PanelMenuSquadSelect"); }, 3))
        << "one press leaves the tutorial and the page";
}

TEST_F(LessonLeft, GivesTheFirstRobotsAndBeginsNoFight) {
    ASSERT_TRUE(Start({eTutorial::GAMEPLAY_1}));
    ASSERT_TRUE(GoOnUntil([&] { return ui.CanPress("PanelTutorial", "OnButton_GachaOpen"); }))
        << "the button is in front of the tutorial's layer";
    static int opened = 0;
    QuestCallbackManager::Instance().m_OnGachaOpen.Add([](auto& cases) { opened += int(cases.size()); });
    ASSERT_TRUE(Press("PanelTutorial", "OnButton_Later"));
    EXPECT_TRUE(ShownWithin("PanelPopupItemReward", 3));
    EXPECT_EQ(Robots(), 2u);
    EXPECT_EQ(opened, 2) << "the cases count for the player's goals";
    EXPECT_EQ(PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->GetGachaQuantity(GachaType::FTUE1), 0)
        << "the robots were in these cases";
    EXPECT_EQ(ui.Badge("Nav_1"), NewsBadge::Dot) << "the badge appears at once";
    Steps().SetLeft(eTutorial::STORY_1);
    PlayerSaveData::Instance->Save(SaveTo::Disk);
    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(GameManager::State(), eGameState::MENU);
}

TEST_F(LessonLeftHalfway, GivesTheSecondRobotAsWell) {
    ASSERT_TRUE(Start({eTutorial::GAMEPLAY_1}));
    ASSERT_TRUE(GoOnUntil([&] { return Robots() == 1; }));
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelTutorial", "OnButton_Later"); }, 20));
    ASSERT_TRUE(Press("PanelTutorial", "OnButton_Later"));
    EXPECT_TRUE(ShownWithin("PanelPopupItemReward", 3));
    EXPECT_EQ(Robots(), 2u);
    EXPECT_EQ(PlayerData::Instance->m_teamSystem->m_storyModeTeam.GetCharacterListForTeam().size(), 2u);
}

TEST_F(SkippedLesson, ThePlayerStillChoosesWhoFights) {
    ASSERT_TRUE(Start({eTutorial::GAMEPLAY_1, eTutorial::LOOT_1, eTutorial::STORY_1, eTutorial::GAMEPLAY_2}));
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelTutorial", "OnButton_Later"); }, 10));
    ASSERT_TRUE(Press("PanelTutorial", "OnButton_Later"));
    for (int won : {1, 2}) EXPECT_EQ(StoryModeProgressionData::Current()->HandleStoryModeProgression(), won > 1);
    HearOfLevels();
    engine::RunFrames(30);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0"));
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuHome", "OnButton_Fight"); }, 5));
    const_cast<TUTORIAL_DATA&>(GameVariables::Instance().TutorialData).FTUE_FIGHT3_ARENA = eArenaType::HANGAR;
    static eArenaType shown;
    MenuManagerEvents::OnStageArenaEvent.Add([](eArenaType arena) { shown = arena; });
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ShownWithin("PanelMenuSquadSelect", 5));
    ASSERT_TRUE(PressFight());
    EXPECT_TRUE(GoOnUntil([] { return GameManager::State() == eGameState::GAME; }));
    EXPECT_EQ(TutorialEvents::Tutorial(), eTutorial::GAMEPLAY_3);
    EXPECT_EQ(Fight::Current().setup.arena, eArenaType::HANGAR);
    EXPECT_EQ(shown, eArenaType::HANGAR) << "the page before the fight shows another arena";
}

TEST_F(LessonOnTheEpisodesPage, MentionsTheButtonsOfTheMapOnlyOnTheMap) {
    ASSERT_TRUE(Start({eTutorial::GAMEPLAY_1, eTutorial::LOOT_1}));
    auto reads = [this](const char* key) {
        auto isTold = [&] {
            return ui.CanPress("PanelTutorial", "OnButton_Later") &&
                   ui.Text("PanelTutorial", "labelTutorial") == Localize(key);
        };
        return RunUntil(isTold, 20);
    };
    ASSERT_TRUE(reads("k_TUT_STORY_1_1"));
    ASSERT_TRUE(Press("PanelTutorial", "OnButton_Later") && Press("PanelMenuStory", "OnButton_Episodes"));
    engine::RunFrames(60);
    LessonEvents::OnStartLesson(eTutorial::STORY_1);  // the player continues the tutorial
    EXPECT_TRUE(reads("k_TUT_STORY_3_0")) << "the page of the episodes has no such button";
}

TEST_F(OutdatedLesson, DoesNotLeadBackToAFightThatWasWon) {
    ASSERT_TRUE(Start({eTutorial::GAMEPLAY_1, eTutorial::LOOT_1}));
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelTutorial", "OnButton_Later"); }, 10));
    auto& story = *StoryModeProgressionData::Current();
    while (story.m_currentEpisodeIndex < 2) story.HandleStoryModeProgression();
    HearOfLevels();
    engine::RunFrames(30);
    ASSERT_TRUE(GoOnUntil([&] { return ui.CanPress("PanelMenuSquadSelect", "OnButton_Fight"); }));
    EXPECT_EQ(TutorialEvents::Tutorial(), eTutorial::STORY_1);
    ASSERT_TRUE(PressFight());
    ASSERT_TRUE(GoOnUntil([] { return GameManager::State() == eGameState::GAME; }));
    EXPECT_FALSE(TutorialEvents::Active());
    EXPECT_EQ(story.m_currentEpisodeIndex, 2);
}

TEST_F(LessonAfterADefeat, IsNotRepeatedWhileTheOpponentIsStillDamaged) {
    ASSERT_TRUE(Start({eTutorial::GAMEPLAY_1, eTutorial::LOOT_1, eTutorial::STORY_1}));
    auto& story = *StoryModeProgressionData::Current();
    story.HandleStoryModeProgression();
    float left = 0.7f * float(story.GetOpponentHealth(0, 0, 0));
    story.SetOpponentHealthAfterFight(0, 0, 0, 0, left);
    story.GetDifficultyData()->m_status = eStatus::ACTIVE;  // as after a defeat on this map
    ASSERT_TRUE(Walkthrough::EnterFight(90));
    ASSERT_EQ(TutorialEvents::Tutorial(), eTutorial::GAMEPLAY_2);
    engine::RunFrames(90);
    EXPECT_NEAR(Fight::Current().teams.GetActiveOpponentControlScript()->m_HealthManager->CurrentHealth(), left, 1);
    EXPECT_EQ(ui.Text("PanelIngameTutorial", "m_tutorialLabel"), "");
}

TEST_F(LessonsFightLeft, IsGuidedAgainAtTheNextTry) {
    ASSERT_TRUE(Start(
        {eTutorial::GAMEPLAY_1, eTutorial::LOOT_1, eTutorial::STORY_1, eTutorial::GAMEPLAY_2, eTutorial::STORY_2}));
    for (int won : {1, 2}) EXPECT_EQ(StoryModeProgressionData::Current()->HandleStoryModeProgression(), won > 1);
    PlayerSaveData::Instance->Save(SaveTo::Disk);
    ASSERT_TRUE(StartAgain());
    for (bool givesUp : {true, false}) {
        SCOPED_TRACE(givesUp);
        ASSERT_EQ(GameManager::State(), eGameState::MENU);
        ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
        ASSERT_TRUE(PressFight());
        ASSERT_TRUE(GoOnUntil([] { return GameManager::State() == eGameState::GAME; }));
        EXPECT_EQ(TutorialEvents::Tutorial(), eTutorial::GAMEPLAY_3);
        EXPECT_EQ(Fight::Current().teams.PlayerTagTeam()->PlayerDetails().size(), 1u);
        if (!givesUp) break;
        ASSERT_TRUE(RunUntil([] { return Fight::Current().stage == Fight::Stage::On; }, 30));
        Walkthrough::Hold(Key::Escape);
        ASSERT_TRUE(Press("PanelGamePauseNew", "OnButton_Menu"));
        ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
        ASSERT_TRUE(ShownWithin("PanelMenuHome", 20)) << "the player leaves the fight, not the game";
        EXPECT_FALSE(TutorialEvents::Active());
        engine::RunFrames(60);
    }
}

TEST_F(UpgradeLesson, ArrowKeysReachTheRobot) {
    ASSERT_TRUE(Start({eTutorial::GAMEPLAY_1, eTutorial::LOOT_1, eTutorial::STORY_1, eTutorial::GAMEPLAY_2,
                       eTutorial::STORY_2, eTutorial::GAMEPLAY_3, eTutorial::STORY_3}));
    auto isAsked = [this] { return ui.Text("PanelTutorial", "labelTutorial") == Localize("k_TUT_UPGRADE_1_2"); };
    ASSERT_TRUE(GoOnUntil(isAsked));
    engine::RunFrames(60);
    struct : engine::Tracked {
        eMenuView view{};
    } stage;
    MenuManagerEvents::OnUnitPlayerPreviewEvent.Add(&stage,
                                                    [&](auto&, eMenuView view, auto&&...) { stage.view = view; });
    Walkthrough::Hold(Key::Right);
    Walkthrough::Hold(Key::Return);
    EXPECT_TRUE(ShownWithin("PanelMenuSquadInfoDetails", 5));
    engine::RunFrames(60);
    EXPECT_EQ(stage.view, eMenuView::SQUAD) << "the robot's page is open";
    EXPECT_TRUE(TutorialEvents::Active()) << "the tutorial continues";
}

TEST_F(UpgradeLesson, CanAlwaysBePaid) {
    ASSERT_TRUE(Start({eTutorial::GAMEPLAY_1, eTutorial::LOOT_1, eTutorial::STORY_1, eTutorial::GAMEPLAY_2,
                       eTutorial::STORY_2, eTutorial::GAMEPLAY_3, eTutorial::STORY_3}));
    PlayerData& player = *PlayerData::Instance;
    player.m_wallet->AttemptDebit(eCurrency::Cash, int(player.m_wallet->Cash()), "test");
    ASSERT_TRUE(RunUntil([] { return TutorialEvents::Tutorial() == eTutorial::UPGRADE_1; }, 3));
    EXPECT_TRUE(GoOnUntil([] { return IsTold("Use_Protein_Shakes"); }));
    EXPECT_FALSE(player.GetUpgradedCharacter()) << "the chip is only selected";
    EXPECT_TRUE(GoOnUntil([&] { return Steps().GetTutorialComplete(eTutorial::UPGRADE_1); }));
    EXPECT_TRUE(player.GetUpgradedCharacter());
    EXPECT_TRUE(ShownWithin("PanelMenuStory", 5));
    EXPECT_FALSE(TutorialEvents::Active());
}

TEST_F(ClassLesson, EndsWhenTheFightBegins) {
    ASSERT_TRUE(Start({eTutorial::GAMEPLAY_1, eTutorial::LOOT_1, eTutorial::STORY_1, eTutorial::GAMEPLAY_2,
                       eTutorial::STORY_2, eTutorial::GAMEPLAY_3, eTutorial::UPGRADE_1}));
    auto winner = SecondBeatsOpponent();
    winner->SetCurrentHealth(0.7f * winner->m_Health);  // so damaged that the other robot would be the better choice
    UIManager::Instance->GetMenuTutorialActive();
    ASSERT_TRUE(RunUntil([] { return TutorialEvents::Tutorial() == eTutorial::STORY_3; }, 3));
    EXPECT_TRUE(ComesIn("PanelMenuNodeSelect")) << "the map is open, not the list of episodes";
    ASSERT_TRUE(GoOnUntil([&] { return ui.Find("PanelMenuSquadSelect"); }));
    EXPECT_EQ(ui.Text("PanelMenuSquadSelectVersusObject", "labelName"), engine::ToUpper(winner->GetNameDisplay()))
        << "this robot has the green arrow";
    EXPECT_FALSE(Steps().GetTutorialComplete(eTutorial::STORY_3));
    ASSERT_TRUE(PressFight());
    EXPECT_TRUE(GoOnUntil([] { return GameManager::State() == eGameState::GAME; }));
    engine::RunFrames(60);
    EXPECT_TRUE(Steps().GetTutorialComplete(eTutorial::STORY_3));
    EXPECT_FALSE(TutorialEvents::Active());
    EXPECT_TRUE(IsTold("Class_Bonus_Pop_Up;;") && !IsTold("Class_Bonus_Pop_Up;;;")) << "with the robots of the team";
}

TEST_F(ClassLessonLeft, ContinuesBeforeAFight) {
    ASSERT_TRUE(Start());
    BecomeClass(1);
    Steps().SetLeft(eTutorial::STORY_3);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_2"));
    ASSERT_TRUE(GoOnUntil([&] { return ui.Find("PanelMenuSquadSelect"); }));
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Objectives"));
    ASSERT_TRUE(Press("PanelMenuObjectives", "OnButton_Lesson"));
    auto isTold = [this] { return ui.Text("PanelTutorial", "labelTutorial") == Localize("k_TUT_STORY_3_1"); };
    EXPECT_TRUE(RunUntil(isTold, 5)) << "on the page to which the player comes back";
    EXPECT_TRUE(PressFight());
    EXPECT_TRUE(RunUntil([&] { return IsOver(eTutorial::STORY_3); }, 10));
}

TEST_F(FirstTour, AnalyticsReportALookAtItAndItsStartSeparately) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_2"));
    ASSERT_TRUE(Press("PanelMenuStory", "OnButton_Episodes"));
    Steps().ResetTutorial(eTutorial::STORY_3);
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_1"));
    engine::RunFrames(60);
    EXPECT_TRUE(IsTold("Begin_Tour_1"));
    EXPECT_FALSE(IsTold("Begin_Chapter_1"));
    ASSERT_TRUE(Press("00_Episode", "OnButton_Select"));
    engine::RunFrames(60);
    EXPECT_TRUE(IsTold("Begin_Chapter_1"));
}

TEST_F(ClassLessonLate, SelectsTheBestRobotNotAWeakOneOfTheBetterClass) {
    ASSERT_TRUE(Start());
    auto winner = SecondBeatsOpponent(), best = PlayerData::Instance->GetTopCharacters(1).at(0);
    winner->m_CharRating *= 0.3f, winner->m_Health *= 0.5f;
    Steps().SetLeft(eTutorial::STORY_3);
    LessonEvents::OnStartLesson(eTutorial::STORY_3);
    ASSERT_TRUE(GoOnUntil([&] { return ui.Find("PanelMenuSquadSelect"); }));
    EXPECT_EQ(TutorialEvents::Tutorial(), eTutorial::STORY_3);
    EXPECT_EQ(ui.Text("PanelMenuSquadSelectVersusObject", "labelName"), engine::ToUpper(best->GetNameDisplay()));
}

// The tutorial explains the arrows beside robots whose class is an advantage or a disadvantage. So it waits until there
// is such a robot.
TEST_F(ClassLessonWaits, UntilARobotsClassBeatsTheNextOpponentsOrLosesToIt) {
    ASSERT_TRUE(Start());
    BecomeClass(0);
    Steps().ResetTutorial(eTutorial::STORY_3);
    UIManager::Instance->GetMenuTutorialActive();
    EXPECT_FALSE(TutorialEvents::Active());
    Steps().SetLeft(eTutorial::STORY_3);
    EXPECT_EQ(DueLessons::ToTakeUp(), eTutorial::NONE);
    Steps().ResetTutorial(eTutorial::STORY_3);
    BecomeClass(1);
    UIManager::Instance->GetMenuTutorialActive();
    EXPECT_EQ(TutorialEvents::Tutorial(), eTutorial::STORY_3);
    ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
    BecomeClass(0);  // the player chooses other robots
    ASSERT_TRUE(GoOnUntil([&] { return ui.Find("PanelMenuSquadSelect"); }));
    EXPECT_TRUE(RunUntil([] { return !TutorialEvents::Active(); }, 3));
    EXPECT_FALSE(Steps().GetTutorialComplete(eTutorial::STORY_3)) << "the tutorial comes again";
}

TEST_F(EarlierPlayer, SeesNoTutorialsForBeginners) {
    ASSERT_TRUE(Start());
    for (int episodes = 2; episodes;) episodes -= !StoryModeProgressionData::Current()->HandleStoryModeProgression();
    for (eTutorial step : {eTutorial::LOOT_1, eTutorial::UPGRADE_1, eTutorial::HEAL_1}) Steps().ResetTutorial(step);
    PlayerSaveData::Instance->Save(SaveTo::Disk);
    ASSERT_TRUE(StartAgain());
    EXPECT_FALSE(TutorialEvents::Active());
    for (eTutorial step : {eTutorial::LOOT_1, eTutorial::UPGRADE_1, eTutorial::HEAL_1})
        EXPECT_TRUE(Steps().GetTutorialComplete(step)) << NameOf(step);
}

TEST_F(RepairLesson, GivesAKitForTheFirstBadlyDamagedRobot) {
    ASSERT_TRUE(Start());
    auto robot = PlayerData::Instance->GetTopCharacters(1).at(0);
    robot->SetCurrentHealth(0.4f * robot->m_Health);
    UIManager::Instance->GetMenuTutorialActive();
    EXPECT_FALSE(TutorialEvents::Active()) << "the player knows this tutorial already";
    Steps().ResetTutorial(eTutorial::HEAL_1);
    UIManager::Instance->GetMenuTutorialActive();
    ASSERT_TRUE(ShownWithin("PanelMenuSquadInfo", 5));

    // If the player closes the popup for repairs, the tutorial leads back to it.
    ASSERT_TRUE(GoOnUntil([&] { return ui.CanPress("PanelPopupRepair", "OnButton_Use"); }));
    ASSERT_TRUE(PopupManager::Instance->AttemptClosePopup());
    ASSERT_TRUE(RunUntil(
        [&] {
            return ui.CanPress("PanelMenuSquadInfo", "OnButton_Repair") ||
                   ui.CanPress("PanelTutorial", "OnButton_Repair");
        },
        5));
    EXPECT_TRUE(GoOnUntil([&] { return IsOver(eTutorial::HEAL_1); }));
    EXPECT_GT(robot->CurrentHealth(), 0.5f * robot->m_Health);
    engine::RunFrames(120);
    EXPECT_TRUE(ui.Find("PanelMenuSquadInfo")) << "the player may want to upgrade the robot now";
    EXPECT_TRUE(Press("PanelMenuPlayer", "OnButton_Back") && ShownWithin("PanelMenuHome", 5));
}

// The game proposes another team for other opponents, or after other damage. So only a team that the player has built
// counts.
TEST_F(RepairLessonTeam, ADamagedRobotIsListedWithItsTeamOnlyIfThePlayerHasBuiltThatTeam) {
    ASSERT_TRUE(Start());
    PlayerData::Instance->AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_1, 1);
    const auto robots = PlayerData::Instance->AllCharacters();
    ASSERT_EQ(robots.size(), 3u);
    robots[0]->SetCurrentHealth(0.4f * robots[0]->m_Health);
    EXPECT_EQ(RepairKits::Squad(robots[0]), RepairKits::Robots{robots[0]});
    PlayerData::Instance->m_teamSystem->m_storyModeTeam.m_id = Team::PlayersChoice;
    EXPECT_EQ(RepairKits::Squad(robots[0]).size(), 2u) << "a team that the player has built stays as it is";
}

// The player leaves the tutorial after using the kit, or leaves it before and then uses the kit without help.
TEST_F(RepairLesson, GivesNoSecondKitToAPlayerWhoLeavesIt) {
    ASSERT_TRUE(Start());
    auto robot = PlayerData::Instance->GetTopCharacters(1).at(0);
    const Thing kit{eItemCategory::HEAL_REVIVE_KIT, eHealKitType::HEAL_KIT_XXL};
    auto hurt = [&] { robot->SetCurrentHealth(0.4f * robot->m_Health); };
    for (bool usesItAlone : {false, true}) {
        SCOPED_TRACE(usesItAlone);
        hurt();
        Steps().ResetTutorial(eTutorial::HEAL_1);
        UIManager::Instance->GetMenuTutorialActive();
        ASSERT_TRUE(GoOnUntil([&] {
            return usesItAlone ? PlayerData::Instance->m_PlayerInventory->Count(kit) > 0
                               : robot->CurrentHealth() > 0.5f * robot->m_Health;
        }));
        ASSERT_TRUE(TutorialEvents::IsInMenuLesson());
        PanelTutorialEvents::OnTutorialLeaveEvent();
        EXPECT_EQ(DueLessons::ToTakeUp(), usesItAlone ? eTutorial::HEAL_1 : eTutorial::NONE);
        EXPECT_EQ(RepairKits::Use(ItemFamily::Unit(kit), robot, 1), usesItAlone);
        hurt();
        EXPECT_EQ(DueLessons::ToTakeUp(), eTutorial::NONE);
        EXPECT_EQ(DueLessons::Repair(), eTutorial::NONE);
    }
}

TEST_F(RepairLesson, EndsWhenTheNightlyRepairHasFixedTheRobot) {
    ASSERT_TRUE(Start());
    auto robot = PlayerData::Instance->GetTopCharacters(1).at(0);
    for (float lesson : {0.0f, 0.5f, 3.0f, 6.0f}) {  // seconds for which the tutorial has run
        SCOPED_TRACE(lesson);
        robot->SetCurrentHealth(0.4f * robot->m_Health);
        Steps().ResetTutorial(eTutorial::HEAL_1);
        UIManager::Instance->GetMenuTutorialActive();
        engine::RunFrames(int(60 * lesson));
        ASSERT_TRUE(TutorialEvents::IsInMenuLesson());
        robot->SetCurrentHealth(robot->m_Health);
        EXPECT_TRUE(GoOnUntil([] { return !TutorialEvents::Active(); }));
    }
}

// After a defeat the player has opened the page of another robot, to upgrade it.
TEST_F(RepairLesson, LeadsBackToTheRobotWhosePageItHasCovered) {
    ASSERT_TRUE(Start());
    auto best = PlayerData::Instance->GetTopCharacters(2);
    best[0]->SetCurrentHealth(0.4f * best[0]->m_Health);
    PanelMenuSquadInfo::ShowSquad(best[1]);
    ASSERT_TRUE(ComesIn("PanelMenuSquadInfo"));
    Steps().ResetTutorial(eTutorial::HEAL_1);
    UIManager::Instance->GetMenuTutorialActive();
    ASSERT_TRUE(GoOnUntil([&] { return IsOver(eTutorial::HEAL_1); }));
    engine::RunFrames(60);
    auto* squad = dynamic_cast<PanelMenuSquadInfo*>(UIManager::Instance->_pnlMenuSquadInfo.Get());
    ASSERT_TRUE(squad && squad->Active());
    EXPECT_EQ(squad->Details().Character(), best[1]);
}

// A robot's damage in the story and its damage in events are counted separately.
TEST_F(RepairLesson, RepairsTheDamageOfTheStoryEvenAfterAFightInAnEvent) {
    ASSERT_TRUE(Start());
    auto robot = PlayerData::Instance->GetTopCharacters(1).at(0);
    robot->SetHealthFactor(0.4f, eGameMode::STORY_MODE);
    MapPosition::Current().m_gameMode = eGameMode::PVE_EVENT;
    MapPosition::Current().isAway = false;
    Steps().ResetTutorial(eTutorial::HEAL_1);
    UIManager::Instance->GetMenuTutorialActive();
    EXPECT_TRUE(GoOnUntil([&] { return IsOver(eTutorial::HEAL_1); }));
    EXPECT_GT(robot->HealthFactor(eGameMode::STORY_MODE), 0.5f);
}

// The player was faster than the tutorial, and has opened a dialogue in which a host talks about a choice of two
// fights.
TEST_F(RepairLesson, WaitsForADialogueOnTheMap) {
    ASSERT_TRUE(Start());
    auto& story = *StoryModeProgressionData::Current();
    while (story.GetCurrentNode()->m_nodeType != eNodeType::CHOICE_NODE) story.HandleStoryModeProgression();
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    auto robot = PlayerData::Instance->GetTopCharacters(1).at(0);
    robot->SetCurrentHealth(0.4f * robot->m_Health);
    Steps().ResetTutorial(eTutorial::HEAL_1);
    LessonEvents::OnStartLesson(eTutorial::HEAL_1);
    ASSERT_TRUE(ComesIn("PanelMenuNarration"));
    engine::RunFrames(120);
    EXPECT_TRUE(UIManager::Instance->NarrationActive());
    EXPECT_FALSE(ui.Find("PanelMenuSquadInfo"));
    Walkthrough::Hold(Key::Escape);
    EXPECT_TRUE(TutorialEvents::IsInMenuLesson()) << "a key can't leave a tutorial that isn't visible yet";
    bool together = false;
    EXPECT_TRUE(GoOnUntil([&] {
        together = together || (ui.Find("PanelMenuSquadInfo") && ui.Find("PanelMenuNarration"));
        return IsOver(eTutorial::HEAL_1);
    }));
    EXPECT_FALSE(together);
    EXPECT_TRUE(Press("PanelMenuPlayer", "OnButton_Back"));
    EXPECT_TRUE(ShownWithin("PanelMenuSquadSelect", 5)) << "the arrow leads back to the page before the tutorial";
}

TEST_F(LessonsFight, CostsTheSameWithAndWithoutTheTutorial) {
    ASSERT_TRUE(Start());
    auto isPriced = [&](const char* place) {
        auto* shown = ui.Find(place);
        auto* cost = shown ? shown->Object().FindChild("objCost") : nullptr;
        return cost && cost->IsActiveInScene();
    };
    EXPECT_TRUE(isPriced("PanelMenuHome"));
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_2"));
    ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
    EXPECT_TRUE(isPriced("00_Node"));
    auto robot = PlayerData::Instance->GetTopCharacters(1).at(0);
    robot->SetCurrentHealth(0.4f * robot->m_Health);
    Steps().ResetTutorial(eTutorial::HEAL_1);
    UIManager::Instance->GetMenuTutorialActive();
    ASSERT_TRUE(TutorialEvents::IsInMenuLesson());
    EXPECT_TRUE(isPriced("00_Node"));
    ASSERT_TRUE(GoOnUntil([&] { return IsOver(eTutorial::HEAL_1); }));
    ASSERT_TRUE(ComesIn("PanelMenuSquadInfo"));
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back"));
    ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
    EXPECT_TRUE(isPriced("00_Node"));
}

TEST_F(TeamLessonLeft, CanBeContinuedFromTheObjectives) {
    ASSERT_TRUE(Start());
    PlayerData::Instance->AddedCharactersToOwnedList(eCharacterNames::Tavro, eRarity::STAR_4, 1);
    Steps().SetLeft(eTutorial::TEAM_1);
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Objectives"));
    ASSERT_TRUE(Press("PanelMenuObjectives", "OnButton_Lesson"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelectTeam"));
    EXPECT_EQ(TutorialEvents::Tutorial(), eTutorial::TEAM_1);
    ASSERT_TRUE(Press("PanelMenuSquadSelectTeamObject", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelPopupTeamInfo"));
    ASSERT_TRUE(Press("PanelPopupTeamInfo", "OnButton_Left"));
    ASSERT_TRUE(Press("PanelMenuFilterObject", "OnButton_FilterToggle"));
    engine::RunFrames(30);
    Walkthrough::Hold(Key::Escape);
    EXPECT_FALSE(dynamic_cast<PanelMenuSquadSelectTeam*>(ui.Find("PanelMenuSquadSelectTeam"))->IsFiltering());
    EXPECT_EQ(TutorialEvents::Tutorial(), eTutorial::TEAM_1) << "the key was for the filters";
    auto& builder = dynamic_cast<PanelMenuSquadSelectTeam&>(*ui.Find("PanelMenuSquadSelectTeam"));
    builder.NextStep()->Get<PanelMenuSquadSelectListObject>()->OnButton_Select();
    builder.OnButton_SelectList();
    ASSERT_TRUE(RunUntil([&] { return !builder.ListActive(); }, 5));
    UIManager::Instance->HideSquadSelectTeam();
    EXPECT_TRUE(RunUntil([&] { return IsOver(eTutorial::TEAM_1); }, 5));
    EXPECT_FALSE(Steps().HasLeft(eTutorial::TEAM_1));
    EXPECT_TRUE(ComesIn("PanelMenuObjectives"));
    EXPECT_FALSE(ui.Find("PanelMenuObjectives")->Object().FindChild("buttonLesson")->IsActive());
}

TEST_F(LessonWaits, DoesNotLeadAwayFromARewardOnTheMap) {
    ASSERT_TRUE(Start());
    while (!NextStoryFight().IsReward()) StoryModeProgressionData::Current()->HandleStoryModeProgression();
    auto robot = PlayerData::Instance->GetTopCharacters(1).at(0);
    robot->SetCurrentHealth(0.4f * robot->m_Health);
    Steps().ResetTutorial(eTutorial::HEAL_1);
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    engine::RunFrames(120);
    EXPECT_FALSE(NextStoryFight().IsReward());
    EXPECT_FALSE(TutorialEvents::Active());
    EXPECT_TRUE(ui.Find("PanelMenuHome"));
}

TEST_F(LessonPutOff, WaitsForThePlayerOnTheHomePage) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_2"));
    ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
    auto robot = PlayerData::Instance->GetTopCharacters(1).at(0);
    robot->SetCurrentHealth(0.4f * robot->m_Health);
    Steps().ResetTutorial(eTutorial::HEAL_1);
    RewardAnalyser::CacheRewards(eGameMode::QUEST, "Quest", "Well done.", {{eCurrency::Cash, 1}});
    UIManager::Instance->GetMenuTutorialActive();
    ASSERT_TRUE(TakeRewards());
    engine::RunFrames(120);
    EXPECT_FALSE(TutorialEvents::Active());
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_6"));
    ASSERT_TRUE(ComesIn("PanelMenuLoot"));
    EXPECT_FALSE(TutorialEvents::Active());
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0"));
    EXPECT_TRUE(ShownWithin("PanelMenuSquadInfo", 5));
    EXPECT_TRUE(GoOnUntil([&] { return IsOver(eTutorial::HEAL_1); }));
}

// Each requested move succeeds at the first try, even if the player has pressed something else many times before.
TEST_F(GuidedFights, TheOpponentLetsTheRequestedMovesSucceed) {
    ASSERT_TRUE(StartFirst());
    ASSERT_TRUE(Walkthrough::EnterFight(90));
    ASSERT_TRUE(IsAsked(Step::DPAD));
    QVA::BlockGameQVA = false;
    Walkthrough::Hold(Key::D, 100);
    EXPECT_TRUE(IsAsked(Step::LPBUTTON) && !IsTold("Intro_Fight1;Tap_Right1"));
    EXPECT_TRUE(Succeeds(Key::J) && IsTold("Intro_Fight1;Tap_Right1"));
    EXPECT_TRUE(IsAsked(Step::HPBUTTON) && Succeeds(Key::K));
    EXPECT_TRUE(IsAsked(Step::BLOCKBUTTON) && Succeeds(Key::L, 60));
    ASSERT_TRUE(Walkthrough::Fight(300));

    engine::RunFrames(120);
    ASSERT_TRUE(Walkthrough::EnterFight(90));
    ASSERT_TRUE(IsAsked(Step::COMBO_ATTACK_PLAY_1));
    float health = Health();
    for (int i = 0; i < 25; ++i) {
        Walkthrough::Hold(Key::K, 42);
        ASSERT_FALSE(Fight::Current().teams.GetActiveOpponentControlScript()->IsInBlock()) << "after " << i;
    }
    EXPECT_TRUE(Succeeds(Key::K, 4, Key::D));
    EXPECT_TRUE(IsAsked(Step::COMBO_ATTACK_PLAY_2) && Succeeds(Key::K, 4, Key::W));
    EXPECT_EQ(Health(), health) << "the opponent doesn't attack during the tutorial";
    ASSERT_TRUE(IsAsked(Step::COMBO_ATTACK_INFO));
    AnimationController& robot = *Fight::Current().teams.GetActivePlayerControlScript();
    ASSERT_TRUE(robot.battleGauge->CheckSpecailMoveAvailable());
    engine::RunFrames(120);
    auto* special = ui.Find("PanelGameControls")->Object().FindChild("m_objSpButton")->Get<UISprite>();
    EXPECT_EQ(special->SpriteName(), "button_sp_" + std::to_string(robot.battleGauge->ReachedLevel() + 1));
    Walkthrough::Hold(Key::Space);
    Walkthrough::Hold(Key::Space);
    EXPECT_TRUE(RunUntil([&] { return States::IsSpecial(robot.state) || States::IsSpecialFail(robot.state); }, 2));
}

// The fight is paused twice: after the machine was asleep, and by the back key. In the second pause the player is asked
// whether to leave the fight, and stays.
TEST_F(GuidedFightPaused, ContinuesAfterAPause) {
    ASSERT_TRUE(StartFirst() && Walkthrough::EnterFight(90) && IsAsked(Step::DPAD));
    engine::Window::OnWake();
    for (bool asks : {false, true}) {
        ASSERT_TRUE(ComesIn("PanelGamePauseNew"));
        if (asks) {
            ASSERT_TRUE(Press("PanelGamePauseNew", "OnButton_Menu") && Press("PanelPopupYesNo", "OnButton_Left"));
        }
        ASSERT_TRUE(Press("PanelGamePauseNew", "OnButton_Resume"));
        engine::RunFrames(120);
        EXPECT_FALSE(ui.Find("PanelGamePauseNew"));
        if (!asks) UIManager::Instance->OnInput_Back();
    }
}
