#include "InMenu.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/AbilityTypes.h"
#include "core/ItemCategory.h"
#include "core/MatchTypes.h"
#include "engine/base/Text.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/UIRoot.h"
#include "fight/match/Fight.h"
#include "fight/match/MatchKinds.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "hub/GameManager.h"
#include "player/PlayerData.h"
#include "player/PlayerModeEnergy.h"
#include "player/TeamSystem.h"
#include "player/TutorialProgressionData.h"
#include "player/items/BeltBonus.h"
#include "player/items/Gacha.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/Warehouse.h"
#include "player/items/XpLevels.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeNode.h"
#include "progression/FightBase.h"
#include "progression/MatchUp.h"
#include "progression/PlayedMap.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/mapfight/OpponentHealth.h"
#include "progression/mapfight/ProposedTeam.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "robots/DynamicAbility.h"
#include "screens/frame/MainButton.h"
#include "screens/frame/UIManager.h"
#include "screens/nodemap/MapFight.h"
#include "screens/nodemap/PanelMenuNodeSelect.h"
#include "screens/nodemap/PanelMenuNodeSelectObject.h"
#include "screens/story/NextStoryFight.h"
#include "screens/story/PanelMenuStory.h"
#include "screens/story/StoryTitles.h"
#include "tester/Walkthrough.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/events/PanelTooltipEvents.h"
#include "ui/events/ScreenBackEvents.h"

namespace {

class StoryMap : public InMenu {
protected:
    static StoryModeProgressionData& Story() { return *StoryModeProgressionData::Current(); }
    static eStatus Shown(int node) { return PanelMenuNodeSelect::Instance()->GetNodeObject(node)->Status(); }
    bool StartTour() {  // starts the game, and a tour (a side story) from its beginning
        if (!Start()) return false;
        StoryModeManager::Instance().m_storyIndex = 0;
        Story().m_currentSeasonIndex = Story().m_currentEpisodeIndex = 0;
        Story().ResetProgression();
        return true;
    }
    static engine::UIRect Box(SceneObject* object) {  // where the object is on the screen
        return object->Get<UIWidget>()->RectIn(UIRoot::Get().Object());
    }
    bool OpenStory() {
        auto tryIt = [&] {  // closes popups about rewards, which come first
            PopupManager::Instance->AttemptClosePopup();
            if (ui.CanPress("PanelMenuNavigation", "Nav_2")) ui.Press("PanelMenuNavigation", "Nav_2");
            return ui.Find("PanelMenuNodeSelect") != nullptr;
        };
        bool isShown = RunUntil(tryIt, 20);
        engine::RunFrames(30);  // until the map has slid in
        return isShown;
    }
};

class MapsTeam : public StoryMap {};  // as a suite of its own, it begins with a new player
class TeamTogether : public StoryMap {};
class PastSeason : public StoryMap {};
class StoryDifficulties : public StoryMap {};
class PaidEpisode : public StoryMap {};
class LookAtATour : public StoryMap {};
class PlayedAgain : public StoryMap {};
class NewsAfterLesson : public StoryMap {};
class TourOfALevel : public StoryMap {};

}  // namespace

TEST_F(StoryMap, FightsBeginOnTheMapAndItShowsTheirResult) {
    ASSERT_TRUE(Start());
    ASSERT_TRUE(OpenStory());
    while (Story().m_currentEpisodeIndex == 0) Story().HandleStoryModeProgression();
    ASSERT_TRUE(Press("PanelMenuStory", "OnButton_Episodes"));
    ASSERT_TRUE(Press("01_Episode", "OnButton_Select"));
    ASSERT_TRUE(ui.Press("PanelMenuDifficultyObject", "OnButton_Select"));
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 5));
    EXPECT_EQ(Shown(1), eStatus::LOCKED);
    ASSERT_TRUE(Press("01_Node", "OnButton_Select"));
    engine::RunFrames(60);
    EXPECT_EQ(Story().m_currentNodeIndex, 0) << "a closed node can't be entered";

    ASSERT_TRUE(EnterFight("00_Node"));
    Story().HandleStoryModeProgression();
    GameManager::Instance->AttemptChangeState(eGameState::MENU);
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 30));
    EXPECT_EQ(UIManager::StateMenu(), UIManager::MenuState::STORY);
    EXPECT_TRUE(MapStays());
    EXPECT_TRUE(RunUntil([] { return Shown(0) == eStatus::COMPLETED && Shown(1) == eStatus::UNLOCKED; }, 10));
    EXPECT_TRUE(ShownWithin("PanelMenuNavigation", 10)) << "the player can continue";

    ASSERT_TRUE(RunUntil(
        [&] {
            PopupManager::Instance->AttemptClosePopup();
            return ui.CanPress("01_Node", "OnButton_Select");
        },
        20));
    ASSERT_TRUE(EnterFight("01_Node"));
    while (Story().HandleStoryModeProgression()) {
    }
    GameManager::Instance->AttemptChangeState(eGameState::MENU);
    EXPECT_TRUE(ShownWithin("02_Episode", 30)) << "after the last fight of an episode the next episode is offered";
}

TEST_F(NewsAfterLesson, ATitleFightIsAnnouncedAfterTheLessonAboutRepairs) {
    ASSERT_TRUE(Start());
    while (Story().m_currentEpisodeIndex == 0) Story().HandleStoryModeProgression();
    Story().GetCurrentEpisode()->GetNode(0, 1)->m_nodeFightList.at(0)->m_fightType = eFightType::FIGHT_1v1_TITLE;
    HearOfLevels();
    ASSERT_TRUE(OpenStory());
    ASSERT_TRUE(EnterFight("00_Node"));
    Story().HandleStoryModeProgression();
    HearOfLevels(), RewardAnalyser::ClearQueues();
    auto robot = PlayerData::Instance->GetTopCharacters(1).at(0);
    robot->SetCurrentHealth(0.4f * robot->m_Health);
    auto& lessons = *PlayerProgressionData::Instance->m_tutorial;
    lessons.ResetTutorial(eTutorial::HEAL_1);
    GameManager::Instance->AttemptChangeState(eGameState::MENU);
    ASSERT_TRUE(RunUntil([] { return TutorialEvents::Active(); }, 60));
    for (int i = 0; i < 60 && TutorialEvents::Active(); ++i)
        Walkthrough::Hold(engine::Key::Return), engine::RunFrames(45);
    ASSERT_TRUE(lessons.GetTutorialComplete(eTutorial::HEAL_1));
    ASSERT_TRUE(Press("PanelMenuPlayer", "OnButton_Back"));
    EXPECT_TRUE(ShownWithin("PanelPopupTitleShot", 5));
}

TEST_F(StoryDifficulties, HaveAWayBackAfterALookAtAnotherPage) {
    ASSERT_TRUE(Start());
    while (Story().HandleStoryModeProgression()) {
    }
    HearOfLevels();
    ASSERT_TRUE(OpenStory());
    ASSERT_TRUE(Press("PanelMenuStory", "OnButton_Difficulty"));
    engine::RunFrames(30);
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::LOOT);
    ASSERT_TRUE(ShownWithin("PanelMenuLoot", 5));
    engine::RunFrames(30);
    UIManager::OnMenuUITransitionEvent(UIManager::MenuState::STORY);
    ASSERT_TRUE(ShownWithin("PanelMenuStory", 5));
    engine::RunFrames(30);
    ScreenBackEvents::OnStoryBackEvent();
    EXPECT_TRUE(ShownWithin("PanelMenuNodeSelect", 3));
}

TEST_F(StoryMap, TheNextFightIsUnlockedIfThePlayerHasLeftDuringTheAnimation) {
    using enum UIManager::MenuState;
    ASSERT_TRUE(Start());
    ASSERT_TRUE(OpenStory());
    ASSERT_TRUE(EnterFight("00_Node"));
    Story().HandleStoryModeProgression();
    GameManager::Instance->AttemptChangeState(eGameState::MENU);
    ASSERT_TRUE(RunUntil([] { return UIManager::StateMenu() == STORY; }, 30));
    UIManager::OnMenuUITransitionEvent(SETTINGS);
    engine::RunFrames(60);
    UIManager::OnMenuUITransitionEvent(STORY);
    EXPECT_TRUE(RunUntil([&] { return ui.CanPress("01_Node", "_go"); }, 5));
    EXPECT_TRUE(ShownWithin("PanelMenuNavigation", 1));
}

TEST_F(StoryMap, AFightWonFromHomeAdvancesTheMap) {
    using enum UIManager::MenuState;
    ASSERT_TRUE(Start());
    ASSERT_TRUE(OpenStory());
    const int at = Story().m_currentNodeIndex;
    ASSERT_TRUE(Press(fmt::format("{:02}_Node", at), "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuSquadSelect"));
    UIManager::OnMenuUITransitionEvent(HOME);
    engine::RunFrames(60);
    Story().HandleStoryModeProgression();
    UIManager::OnMenuUITransitionEvent(STORY);
    EXPECT_TRUE(RunUntil([&] { return ui.CanPress(fmt::format("{:02}_Node", at + 1), "_go"); }, 5));
}

TEST_F(StoryMap, AHiddenOpponentIsASilhouette) {
    ASSERT_TRUE(StartTour());
    Story().GetCurrentNode()->m_nodeFightList.at(0)->m_matchType = eMatchType::MELEE;
    ASSERT_TRUE(OpenStory());
    auto* node = PanelMenuNodeSelect::Instance()->GetNodeObject(Story().m_currentNodeIndex);
    EXPECT_EQ(node->Object().FindChild("textureCharacter")->Get<UITexture>()->GetColor(), Color::Black);
}

TEST_F(StoryMap, APathThatIsNotTakenCloses) {
    ASSERT_TRUE(StartTour());
    Story().HandleStoryModeProgression();
    ASSERT_TRUE(OpenStory());
    EXPECT_EQ(Shown(1), eStatus::UNLOCKED);
    EXPECT_EQ(Shown(2), eStatus::UNLOCKED);
    ASSERT_TRUE(Press("02_Node", "OnButton_Select"));
    EXPECT_TRUE(RunUntil([] { return Shown(1) == eStatus::INVALID && Shown(2) == eStatus::ACTIVE; }, 5));
    EXPECT_EQ(Story().m_currentNodeIndex, 2);
    EXPECT_FALSE(Story().GetNodePlayable(1));
}

TEST_F(StoryMap, TheReturnKeyOpensTheNodeThatThePlayerTriedLast) {
    ASSERT_TRUE(StartTour());
    Story().HandleStoryModeProgression();
    for (int tried : {2, 1}) {
        Story().m_currentNodeIndex = tried;
        ASSERT_TRUE(OpenStory());
        ASSERT_TRUE(RunUntil([] { return MainButton::Find() != nullptr; }, 3));
        const SceneObject& button = MainButton::Find()->Object();
        EXPECT_TRUE(button.IsBelow(&PanelMenuNodeSelect::Instance()->GetNodeObject(tried)->Object()));
        ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0") && ComesIn("PanelMenuHome"));
    }
}

TEST_F(StoryMap, ThePrizesOfOnePathDoNotCoverTheTextOfAnother) {
    ASSERT_TRUE(StartTour());
    Story().HandleStoryModeProgression();
    ASSERT_TRUE(OpenStory());
    auto part = [](int node, const char* name) {
        return PanelMenuNodeSelect::Instance()->GetNodeObject(node)->Object().FindChild(name);
    };
    ASSERT_GT(Box(part(1, "_go")).bottom, Box(part(2, "_go")).top);
    SceneObject* prize = part(1, "gridRewards")->Child(0);
    ASSERT_TRUE(prize->IsActiveInScene());
    EXPECT_GT(Box(prize).bottom, Box(part(2, "widgetAbility")).top);
}

TEST_F(StoryMap, AnArrowToAnOpenNodeEndsBeforeItsButton) {
    ASSERT_TRUE(StartTour());
    Story().HandleStoryModeProgression();
    Story().GetCurrentEpisode()->GetNode(0, 2)->m_InfluenceData.m_influencers = {1};
    ASSERT_TRUE(OpenStory());
    auto box = [](const UIWidget& widget) { return widget.RectIn(UIRoot::Get().Object()); };
    auto button = box(*ui.Find("02_Node")->Object().FindChild("_go")->Get<UIWidget>());
    int arrows = 0;
    for (UISprite* part : ui.Find("02_Node")->Object().GetAllInChildren<UISprite>()) {
        if (part->Object().name != "textureArrowLink" || !part->Object().IsActiveInScene()) continue;
        auto arrow = box(*part);
        EXPECT_TRUE(arrow.bottom >= button.top || arrow.top <= button.bottom) << arrow.bottom << " " << button.top;
        ++arrows;
    }
    EXPECT_EQ(arrows, 1);
}

TEST_F(StoryMap, ARuleIsShownEvenIfTheNodeOffersAdvantages) {
    ASSERT_TRUE(StartTour());
    EpisodeNode& node = *Story().GetCurrentNode();
    node.m_nodeFightList.at(0)->m_matchType = eMatchType::BestOf3Rounds;
    node.m_EnhancementChoices.resize(2);
    ASSERT_TRUE(OpenStory());
    SceneObject& place = PanelMenuNodeSelect::Instance()->GetNodeObject(Story().m_currentNodeIndex)->Object();
    std::vector<std::string> words;
    for (UILabel* label : place.GetAllInChildren<UILabel>()) words.push_back(label->Text());
    EXPECT_EQ(std::ranges::count(words, MatchKind::Of(eNodeBadgeType::MATCH_BEST_OF_3)->Title()), 1);
}

TEST_F(StoryMap, AnEpisodeOfATourCanBePlayedAgain) {
    ASSERT_TRUE(Start());
    StoryModeManager::Instance().m_storyIndex = 0;
    while (Story().HandleStoryModeProgression()) {
    }
    ASSERT_EQ(Story().m_currentEpisodeIndex, 1);
    ASSERT_TRUE(StartAgain());
    ASSERT_EQ(Story().m_currentEpisodeIndex, 1);
    ASSERT_TRUE(OpenStory());
    ASSERT_TRUE(Press("PanelMenuStory", "OnButton_Episodes"));
    EXPECT_EQ(ui.Text("00_Episode", "labelSelect"), Localize("k_UI_EPISODE_AGAIN"));
    Story().m_currentDifficultyIndex = 1;
    for (const char* tab : {"Nav_0", "Nav_2"}) ASSERT_TRUE(Press("PanelMenuNavigation", tab));
    EXPECT_EQ(ui.Text("00_Episode", "labelSelect"), Localize("k_UI_EPISODE_START"))
        << "at a higher difficulty there are still rewards";
    Story().m_currentDifficultyIndex = 0;
    ASSERT_TRUE(Press("00_Episode", "OnButton_Select"));
    EXPECT_EQ(Story().m_currentEpisodeIndex, 0);
    EXPECT_TRUE(Story().GetNodePlayable(0));
    EXPECT_FALSE(Story().GetNodePlayable(1));
}

// The next season of the tour, a side story, needs a higher level.
TEST_F(StoryMap, TheMainStoryContinuesWhenATourHasNothingLeft) {
    ASSERT_TRUE(Start());
    StoryModeManager& before = StoryModeManager::Instance();
    Reach(before.LevelOf(1, 0));
    before.UnlockStory(1);
    before.m_storyIndex = 1;
    const int last = int(Story().GetSeasonData(0)->m_episodes.size()) - 1;
    while (Story().m_currentEpisodeIndex < last) Story().HandleStoryModeProgression();
    ASSERT_TRUE(StartAgain());
    Story().m_currentDifficultyIndex = 1;  // the first season isn't complete at this difficulty
    while (Story().m_currentNodeIndex + 1 < Story().GetDifficultyData()->NodesCount())
        Story().HandleStoryModeProgression();
    ASSERT_TRUE(OpenStory());
    ASSERT_TRUE(Press(fmt::format("{:02}_Node", Story().m_currentNodeIndex), "OnButton_Select"));
    ASSERT_TRUE(RunUntil([this] { return PutAway(), EnterFight(); }, 60));  // closes the offer before the title fight
    Story().HandleStoryModeProgression();
    GameManager::Instance->AttemptChangeState(eGameState::MENU);
    auto isSaidToBeOpen = [this] {
        bool isShown = ui.Find("PanelPopupEpisodeUnlocked") != nullptr;
        if (!isShown) PopupManager::Instance->AttemptClosePopup();
        return isShown;
    };
    EXPECT_FALSE(RunUntil(isSaidToBeOpen, 20));
    EXPECT_FALSE(StoryModeManager::Instance().IsExtendedStory());
}

TEST_F(StoryMap, TheNextSeasonOfATourIsAnnouncedOnce) {
    ASSERT_TRUE(Start());
    StoryModeManager::Instance().m_storyIndex = 0;
    Reach(20), HearOfLevels();
    for (bool isNew : {true, false}) {
        Story().EnterEpisode(0, int(Story().GetSeasonData(0)->m_episodes.size()) - 1);
        while (Story().GetCurrentNode()->m_eBranchNodeType != eBranchNodeType::END_NODE)
            Story().HandleStoryModeProgression();
        RewardAnalyser::ClearQueues();
        PanelMenuStory::OpenMap();
        ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
        PutAway(), engine::RunFrames(60);  // a popup about rewards in the inbox may be open
        ASSERT_TRUE(Press(fmt::format("{:02}_Node", Story().m_currentNodeIndex), "OnButton_Select"));
        // Closes the offer before the title fight.
        ASSERT_TRUE(RunUntil([this] { return PutAway(), EnterFight(); }, 60));
        Story().HandleStoryModeProgression();
        EXPECT_EQ(Story().m_currentSeasonIndex, 1);
        GameManager::Instance->AttemptChangeState(eGameState::MENU);
        auto isTold = [this] {
            bool isShown = ui.Find("PanelPopupEpisodeUnlocked") != nullptr;
            if (!isShown) PopupManager::Instance->AttemptClosePopup();
            return isShown;
        };
        EXPECT_EQ(RunUntil(isTold, 20), isNew);
        if (!isNew) break;
        EXPECT_EQ(ui.Text("PanelPopupEpisodeUnlocked", "labelTitle"), Localize("k_STORY_UNLOCKED_SEASON_TITLE"));
        ASSERT_TRUE(Press("PanelPopupEpisodeUnlocked", "OnButton_Close"));
        ASSERT_TRUE(RunUntil([this] { return PutAway(), ui.Press("PanelMenuNavigation", "Nav_0"); }, 20));
        ASSERT_TRUE(ComesIn("PanelMenuHome"));
    }
}

// After a fight the story's page may unlock a tour (a side story) before the player is told about the new level.
TEST_F(TourOfALevel, IsAnnouncedWhenThePlayerReachesItsLevel) {
    ASSERT_TRUE(Start());
    StoryModeManager& stories = StoryModeManager::Instance();
    XpLevels& levels = *PlayerData::Instance->m_XpLevels;
    auto titleAtLevel = [&](int level) {
        stories.LeaveFinishedTour();
        HearOfLevels(), RewardAnalyser::ClearQueues();
        levels.AddXp(int(levels.GetXpRequired(levels.m_CurrentXpLevel, level)));
        levels.levelUpModes.clear();
        stories.UnlockNewStoryCheck();
        auto isTold = [this] { return ui.Find("PanelPopupEpisodeUnlocked") || (PutAway(), false); };
        return RunUntil(isTold, 30) ? ui.Text("PanelPopupEpisodeUnlocked", "labelTitle") : "";
    };
    StoryModeProgressionData& tour = *StoryModeProgressionData::Of(0);
    auto playAtLevel = [&](int level, StoryModeProgressionData& story, auto isDone) {
        levels.m_CurrentXpLevel = level;
        auto curve = std::exchange(levels.XpCurveBaseData, {});  // so that the level doesn't rise
        for (int fights = 0; !isDone() && fights < 2000; ++fights) story.HandleStoryModeProgression();
        levels.XpCurveBaseData = curve, levels.m_CurrentXp = 0;
        return isDone();
    };
    stories.m_storyIndex = 0;
    ASSERT_TRUE(playAtLevel(5, tour, [&] { return tour.m_CompletionRwdGiven; }));
    ASSERT_EQ(StoryModeProgressionData::Of(1)->m_status, eStatus::LOCKED);
    EXPECT_EQ(titleAtLevel(stories.LevelOf(1, 0)), Localize("k_STORY_UNLOCKED_STORY_TITLE"));
    ASSERT_TRUE(Press("PanelPopupEpisodeUnlocked", "OnButton_Close"));
    stories.m_storyIndex = 1;
    ASSERT_TRUE(
        playAtLevel(levels.m_CurrentXpLevel, Story(), [] { return Story().GetSeasonStatus(0) == eStatus::COMPLETED; }));
    ASSERT_EQ(Story().GetSeasonStatus(1), eStatus::LOCKED);
    EXPECT_EQ(titleAtLevel(stories.LevelOf(1, 1)), Localize("k_STORY_UNLOCKED_SEASON_TITLE"));
}

TEST_F(StoryDifficulties, UnlockAtTheirLevels) {
    ASSERT_TRUE(Start());
    StoryModeManager::Instance().m_storyIndex = 0;
    Reach(GameVariables::Instance().StoryModeConfig.InsaneLevelRequirement - 1);
    auto& second = Story().GetCurrentEpisode()->m_difficulty.at(1);
    for (eDifficulty name : {eDifficulty::INSANE, eDifficulty::MEDIUM}) {
        second.m_targetDifficulty = name;
        NextStoryFight().SetDifficulty(1);
        EXPECT_EQ(Story().m_currentDifficultyIndex, int(name == eDifficulty::MEDIUM));
    }
}

TEST_F(StoryDifficulties, ShowTheSameRatingAsTheEpisode) {
    ASSERT_TRUE(Start());
    Reach(30);
    StoryModeManager::Instance().m_storyIndex = 0;
    NextStoryFight().SetDifficulty(2);
    auto asked = [this](const char* card) { return ui.Find(card)->Object().FindChild("labelRating")->Get<UILabel>(); };
    ASSERT_TRUE(OpenStory());
    ASSERT_TRUE(Press("PanelMenuStory", "OnButton_Episodes"));
    ASSERT_TRUE(ComesIn("00_Episode"));
    const std::string rating = asked("00_Episode")->Text();
    EXPECT_EQ(asked("00_Episode")->GetColor(), engine::Theme::GetColor("red"))
        << rating << " is too much for one robot";
    ASSERT_TRUE(Press("00_Episode", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuDifficultyObject"));
    ui.Find("PanelMenuDifficultyObject")->Object().Parent()->Children().at(2)->name = "Hard";
    EXPECT_EQ(asked("Hard")->Text(), rating);
    EXPECT_EQ(asked("Hard")->GetColor(), engine::Theme::GetColor("red"));
    auto button = [this] {
        return ui.Find("Hard")->Object().FindChild("buttonSelect")->Get<engine::UISprite>()->SpriteName();
    };
    EXPECT_EQ(button(), "ButtonBlue") << "Return leads to an easier difficulty";
    ASSERT_TRUE(Press("Hard", "OnButton_Select") && ComesIn("PanelMenuNodeSelect"));
    ASSERT_TRUE(Press("PanelMenuStory", "OnButton_Difficulty") && ComesIn("Hard"));
    EXPECT_EQ(button(), "ButtonGold") << "the difficulty chosen for this episode is kept";

    EpisodeData& episode = *Story().GetCurrentEpisode();
    const std::string picture = StoryTitles::Picture(episode);
    episode.m_difficulty.at(2).m_DiffBG = "THE_PIT";
    EXPECT_EQ(StoryTitles::Picture(episode, 1), picture);
    EXPECT_TRUE(StoryTitles::Picture(episode, 2).ends_with("/THE_PIT")) << "this difficulty has a picture of its own";
}

TEST_F(PlayedAgain, ACompletedDifficultyBeginsAgainEvenIfAnotherWasChosenSince) {
    ASSERT_TRUE(Start());
    Reach(30);
    StoryModeManager::Instance().m_storyIndex = 0;
    while (Story().HandleStoryModeProgression()) {
    }
    auto choose = [this](std::size_t difficulty) {
        if (!ComesIn("PanelMenuDifficultyObject")) return false;
        SceneObject* card = ui.Find("PanelMenuDifficultyObject")->Object().Parent()->Children().at(difficulty);
        card->name = fmt::format("Difficulty{}", difficulty);
        return Press(card->name, "OnButton_Select") && ComesIn("PanelMenuNodeSelect");
    };
    ASSERT_TRUE(OpenStory());
    ASSERT_TRUE(Press("PanelMenuStory", "OnButton_Difficulty") && choose(1));
    ASSERT_TRUE(Press("PanelMenuStory", "OnButton_Episodes") && Press("00_Episode", "OnButton_Select") && choose(1));
    ASSERT_TRUE(Press("PanelMenuStory", "OnButton_Difficulty") && choose(0));
    EXPECT_EQ(Shown(0), eStatus::ACTIVE);
    EXPECT_EQ(Shown(1), eStatus::LOCKED);
    EXPECT_TRUE(Press("00_Node", "OnButton_Select") && ComesIn("PanelMenuSquadSelect"));
}

TEST_F(StoryDifficulties, ALookAtACompletedEpisodeDoesNotMoveThePlayer) {
    ASSERT_TRUE(Start());
    Reach(30);
    int& played = StoryModeManager::Instance().m_storyIndex = 0;
    while (Story().HandleStoryModeProgression()) {
    }
    // Closes popups about rewards, and opens a screen by its tab.
    auto goTo = [this](const char* tab, const char* panel) {
        auto isFree = [&] { return PutAway(), ui.CanPress("PanelMenuNavigation", tab); };
        return RunUntil(isFree, 20) && Press("PanelMenuNavigation", tab) && ShownWithin(panel, 5);
    };
    for (int own : {0, -1}) {
        played = own;
        for (const char* way : {"PanelMenuPlayer/OnButton_Back", "PanelMenuNavigation/Nav_0", "map"}) {
            ASSERT_TRUE(goTo("Nav_2", "PanelMenuStory"));
            engine::RunFrames(60);
            if (ui.CanPress("PanelMenuStory", "OnButton_Episodes")) Press("PanelMenuStory", "OnButton_Episodes");
            ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_1"));
            ASSERT_TRUE(Press("00_Episode", "OnButton_Select"));
            ASSERT_TRUE(ComesIn("PanelMenuDifficultyObject"));
            std::string path = way;
            if (path == "map") {
                ASSERT_TRUE(Press("PanelMenuDifficultyObject", "OnButton_Select"));
                ASSERT_TRUE(ComesIn("00_Node"));
                path = "PanelMenuNavigation/Nav_0";
            }
            ASSERT_TRUE(Press(path.substr(0, path.find('/')), path.substr(path.find('/') + 1)));
            engine::RunFrames(60);
            EXPECT_EQ(played, own) << way;
            EXPECT_EQ(StoryModeProgressionData::Of(0)->m_currentEpisodeIndex, 1) << way;
            ASSERT_TRUE(goTo("Nav_0", "PanelMenuHome"));
        }
    }
}

TEST_F(LookAtATour, KeepsThePlayersStoryIfTheProgramIsClosed) {
    ASSERT_TRUE(Start());
    Reach(30);
    StoryModeManager::Instance().m_storyIndex = 0;
    while (Story().HandleStoryModeProgression()) {
    }
    StoryModeManager::Instance().m_storyIndex = -1;
    auto look = [this] {
        auto isFree = [this] { return PutAway(), ui.CanPress("PanelMenuNavigation", "Nav_2"); };
        return RunUntil(isFree, 20) && Press("PanelMenuNavigation", "Nav_2") && ComesIn("PanelMenuStory") &&
               Press("PanelMenuStory", "OnButton_Episodes") && Press("PanelMenuSubNavigation", "Tab_1") &&
               Press("00_Episode", "OnButton_Select") && ComesIn("PanelMenuDifficultyObject");
    };
    ASSERT_TRUE(look());
    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(StoryModeManager::Instance().m_storyIndex, -1);
    EXPECT_EQ(StoryModeProgressionData::Of(0)->m_currentEpisodeIndex, 1);

    ASSERT_TRUE(look() && Press("PanelMenuDifficultyObject", "OnButton_Select") && ComesIn("PanelMenuNodeSelect"));
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0") && ComesIn("PanelMenuHome"));
    EXPECT_EQ(StoryModeManager::Instance().m_storyIndex, -1) << "looking at a completed episode changes nothing";
    EXPECT_EQ(StoryModeProgressionData::Of(0)->m_currentEpisodeIndex, 1);
}

TEST_F(StoryDifficulties, ALookAtAnotherEpisodeKeepsTheProgressOfOneThatIsPlayedAgain) {
    ASSERT_TRUE(Start());
    Reach(30);
    StoryModeManager::Instance().m_storyIndex = 0;
    while (Story().HandleStoryModeProgression()) {
    }
    ASSERT_TRUE(OpenStory());
    ASSERT_TRUE(Press("PanelMenuStory", "OnButton_Episodes"));
    ASSERT_TRUE(Press("00_Episode", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuDifficultyObject"));
    ui.Find("PanelMenuDifficultyObject")->Object().Parent()->Children().at(1)->name = "Medium";
    ASSERT_TRUE(Press("Medium", "OnButton_Select"));
    ASSERT_TRUE(ComesIn("PanelMenuNodeSelect"));
    auto lookAtTheOther = [this] {  // opens the map of another episode at an easier difficulty, and returns
        return Press("PanelMenuPlayer", "OnButton_Back") && Press("01_Episode", "OnButton_Select") &&
               Press("PanelMenuDifficultyObject", "OnButton_Select") && ComesIn("PanelMenuNodeSelect") &&
               Press("PanelMenuPlayer", "OnButton_Back") && Press("00_Episode", "OnButton_Select") &&
               ComesIn("PanelMenuNodeSelect");
    };
    ASSERT_TRUE(NextStoryFight().PayEntry());
    ASSERT_TRUE(lookAtTheOther());
    EXPECT_EQ(NextStoryFight().EnergyCost(), 0) << "the entry is paid";
    Story().HandleStoryModeProgression();
    ASSERT_TRUE(lookAtTheOther());
    EXPECT_EQ(Story().m_currentNodeIndex, 1);
    EXPECT_EQ(Shown(0), eStatus::COMPLETED);
}

TEST_F(StoryMap, AfterTheFirstEntryIsPaidTheEpisodesCardSaysContinue) {
    ASSERT_TRUE(Start());
    StoryModeManager::Instance().m_storyIndex = -1;
    while (Story().m_currentNodeIndex > 0) Story().HandleStoryModeProgression();
    const std::string card = fmt::format("{:02}_Episode", Story().m_currentEpisodeIndex);
    ASSERT_TRUE(OpenStory());
    ASSERT_TRUE(Press("PanelMenuStory", "OnButton_Episodes"));
    EXPECT_EQ(ui.Text(card, "labelSelect"), Localize("k_UI_EPISODE_START"));
    auto comeBack = [&] { return Press("PanelMenuNavigation", "Nav_0") && Press("PanelMenuNavigation", "Nav_2"); };
    ASSERT_TRUE(NextStoryFight().PayEntry());
    ASSERT_TRUE(comeBack());
    EXPECT_EQ(ui.Text(card, "labelSelect"), Localize("k_UI_EPISODE_OPEN"));
    EXPECT_EQ(ui.Text(card, "labelEnergyRequired"), "0");
    while (NextStoryFight().EnergyCost() == 0) Story().HandleStoryModeProgression();
    ASSERT_TRUE(comeBack());
    EXPECT_EQ(ui.Text(card, "labelEnergyRequired"), "1") << "for the second fight";
}

TEST_F(PastSeason, StaysCompletedOnTheNextDay) {
    ASSERT_TRUE(Start());
    StoryModeManager::Instance().m_storyIndex = -1;
    int season = Story().m_currentSeasonIndex;
    while (Story().m_currentSeasonIndex == season) Story().HandleStoryModeProgression();
    ASSERT_TRUE(StartAgain());
    for (int episode : {0, 1}) EXPECT_EQ(Story().GetEpisodeStatus(season, episode), eStatus::COMPLETED) << episode;
    EXPECT_NE(Story().GetEpisodeStatus(season + 1, 0), eStatus::COMPLETED);
}

TEST_F(PastSeason, TheArrowSkipsSeasonsWithoutEpisodes) {
    ASSERT_TRUE(Start());
    StoryModeManager::Instance().m_storyIndex = -1;
    int season = Story().m_currentSeasonIndex;
    while (!Story().IsDynamicEpisodeGenerationStarted()) Story().HandleStoryModeProgression();
    while (Story().m_currentSeasonIndex < season + 9) Story().HandleStoryModeProgression();
    auto pages = [this] {
        std::vector<std::string> seasons;
        if (!OpenStory() || !Press("PanelMenuStory", "OnButton_Episodes")) return seasons;
        do {
            seasons.push_back(ui.Text("PanelMenuStory", "labelSeason"));
            EXPECT_TRUE(ui.Find("PanelMenuEpisodeSelectObject")) << seasons.back();
        } while (ui.CanPress("PanelMenuStory", "OnButton_SeasonPrev") &&
                 Press("PanelMenuStory", "OnButton_SeasonPrev"));
        return seasons;
    };
    const auto before = pages();
    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(pages(), before);
    EXPECT_GT(before.size(), 2u);
}

TEST_F(StoryMap, ALookAtAnotherStoryDoesNotChangeTheCurrentOne) {
    ASSERT_TRUE(Start());
    int& played = StoryModeManager::Instance().m_storyIndex = -1;
    ASSERT_TRUE(OpenStory());
    ASSERT_TRUE(Press("PanelMenuStory", "OnButton_Episodes"));
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_1"));
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0") && ShownWithin("PanelMenuHome", 5));
    EXPECT_EQ(played, -1);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_2") && ShownWithin("PanelMenuStory", 5));
    ASSERT_TRUE(Press("PanelMenuSubNavigation", "Tab_1"));
    ASSERT_TRUE(Press("00_Episode", "OnButton_Select"));
    EXPECT_EQ(played, 0);
}

TEST_F(StoryMap, ARewardOnTheMapIsCollectedThere) {
    ASSERT_TRUE(Start());
    StoryModeManager::Instance().m_storyIndex = -1;
    while (Story().GetCurrentNode()->m_nodeType != eNodeType::REWARD_ONLY) Story().HandleStoryModeProgression();
    int at = Story().m_currentNodeIndex;
    ASSERT_TRUE(OpenStory());
    ASSERT_TRUE(Press(fmt::format("{:02}_Node", at), "OnButton_Select"));
    EXPECT_TRUE(RunUntil(
        [&] {
            PopupManager::Instance->AttemptClosePopup();
            return Shown(at) == eStatus::COMPLETED && Shown(at + 1) == eStatus::UNLOCKED;
        },
        20));
    EXPECT_EQ(Story().m_currentNodeIndex, at + 1);
    EXPECT_TRUE(Press(fmt::format("{:02}_Node", at + 1), "OnButton_Select")) << "the next node can be entered";
}

TEST_F(StoryMap, ABeltAndAnAbilityExplainThemselves) {
    ASSERT_TRUE(StartTour());
    PlayerData::Instance->m_activeBeltBonusList->Win(eGameMode::STORY_MODE, 1.25f, 600);
    auto taught = Make<DynamicAbilityGroup>();
    taught->m_ability = eCharacterAbility::DAMAGE;
    Story().GetCurrentEpisode()->GetNode(0, 1)->m_dynamicAbility.m_abilityGroupList = {taught};
    ASSERT_TRUE(OpenStory());
    ASSERT_TRUE(Press("beltBonus", "OnButton_Info"));
    ASSERT_TRUE(ShownWithin("PanelPopupBeltBonus", 2));
    ASSERT_TRUE(Press("PanelPopupBeltBonus", "OnButton_Close"));
    ASSERT_TRUE(Press("01_Node", "OnButton_Select")) << "the node is closed, and explains its ability";
    ASSERT_TRUE(ShownWithin("PanelPopupAbilityNode", 2));
    Story().GetCurrentEpisode()->GetNode(0, 1)->m_dynamicAbility.m_abilityGroupList.clear();
    EXPECT_TRUE(RunUntil([this] { return !ui.Find("PanelPopupAbilityNode"); }, 2))
        << "the popup closes when the ability ends";
}

TEST_F(StoryMap, TheZoomLevelIsShownOnItsButton) {
    ASSERT_TRUE(StartTour());
    ASSERT_TRUE(OpenStory());
    SceneObject* nodes = ui.Find("PanelMenuNodeSelect")->Object().FindChild("objNodes");
    auto percent = [&] {
        std::string text = ui.Text("PanelMenuNodeSelect", "labelZoom");
        text.pop_back();
        return float(ParseInt(text, 0));
    };
    auto scale = [&] { return nodes->transform.LocalScale().x; };
    const float usual = scale() / percent();
    SceneObject* window = ui.Find("PanelMenuNodeSelect")->Object().FindChild("panelNodeScroll");
    for (int press = 0; press < 4; ++press) {
        ASSERT_TRUE(Press("PanelMenuNodeSelect", "OnButton_Zoom"));
        EXPECT_NEAR(scale() / percent(), usual, 0.0001f) << percent();
    }
    for (const char* word : {"labelStoryEpisode", "labelStorySeason", "labelEventTimer"})
        EXPECT_GE(ui.Find("PanelMenuNodeSelect")->Object().FindChild(word)->Get<UIWidget>()->RectIn(*window).bottom,
                  window->Get<UIPanel>()->ClipRect().top)
            << word << " is in front of everything that is scrolled there";
}

TEST_F(StoryMap, TheNextFightStaysVisibleWhenTheMapGrows) {
    ASSERT_TRUE(StartTour());
    ASSERT_TRUE(OpenStory());
    SceneObject& map = ui.Find("PanelMenuNodeSelect")->Object();
    for (int press = 0; press < 4; ++press) {
        ASSERT_TRUE(Press("PanelMenuNodeSelect", "OnButton_Zoom"));
        engine::RunFrames(90);
        const engine::UIRect next = Box(ui.Find("00_Node")->Object().FindChild("spriteNode"));
        EXPECT_GT(next.left, -UIRoot::Screen().x / 2) << ui.Text("PanelMenuNodeSelect", "labelZoom");
        EXPECT_LT(next.right, UIRoot::Screen().x / 2) << ui.Text("PanelMenuNodeSelect", "labelZoom");
        EXPECT_LT(next.top, Box(map.FindChild("panelNodeScroll")).top);
    }
}

TEST_F(StoryMap, NothingCoversTheNextFightOnANarrowScreen) {
    UIRoot::SetScreen(1440, 1080);
    ASSERT_TRUE(Start());
    PlayerData::Instance->m_activeBeltBonusList->Win(eGameMode::STORY_MODE, 1.2f, 3600);
    ASSERT_TRUE(OpenStory());
    SceneObject* fight = ui.Find("00_Node")->Object().FindChild("_go");
    EXPECT_LT(Box(fight).right, Box(&ui.Find("PanelMenuNodeSelectBeltObject")->Object()).left);
    SceneObject* ability = ui.Find("00_Node")->Object().FindChild("widgetAbility");
    EXPECT_LT(Box(ability).right, Box(ui.Find("PanelMenuStory")->Object().FindChild("buttonDifficulty")).left);
    UIRoot::SetScreen(1920, 1080);
}

TEST_F(StoryMap, ThePrizesOfTheLowestPathLieAboveTheObjectsInTheCorners) {
    ASSERT_TRUE(StartTour());
    ASSERT_TRUE(OpenStory());
    for (; ui.Text("PanelMenuNodeSelect", "labelZoom") != "100%"; engine::RunFrames(60))
        ASSERT_TRUE(Press("PanelMenuNodeSelect", "OnButton_Zoom"));
    SceneObject& map = ui.Find("PanelMenuNodeSelect")->Object();
    const float corners = std::max(Box(map.FindChild("buttonZoom")).top, Box(map.FindChild("shardObject")).top);
    int prizes = 0;
    for (int i = 0; auto* node = PanelMenuNodeSelect::Instance()->GetNodeObject(i); ++i)
        for (SceneObject* prize : node->Object().FindChild("gridRewards")->Children())
            if (prize->IsActiveInScene()) {
                EXPECT_GT(Box(prize).bottom, corners) << i;
                ++prizes;
            }
    EXPECT_GT(prizes, 0);
}

TEST_F(StoryMap, TheLootCaseLooksAsOnTheLootScreen) {
    ASSERT_TRUE(Start());
    Gacha& loot = *Warehouse::Instance().MyGachaWarehouse->GetGachaReference(GachaType::STORY_SHARDS);
    const Gacha before = loot;
    loot.m_PathShardOverlay1 = "LootMarkCash", loot.m_PathShardOverlay2 = loot.m_Path2DOverlay2 = "LootMarkChip";
    ASSERT_TRUE(OpenStory());
    auto layers = [this](const char* name) {
        std::vector<std::string> names;
        SceneObject* shown = ui.Find("PanelMenuNodeSelect")->Object().FindChild("shardObject")->FindChild(name);
        for (auto* sprite : shown->GetAllInChildren<engine::UISprite>(true)) names.push_back(sprite->SpriteName());
        return names;
    };
    EXPECT_EQ(layers("spriteShard"), std::vector<std::string>({"ShardBase", "LootMarkCash", "LootMarkChip"}));
    EXPECT_EQ(layers("spriteLoot"), std::vector<std::string>({"LootBasicBase", "LootMarkStory", "LootMarkChip"}));
    loot = before;
}

TEST_F(StoryMap, CardsBeyondTheEdgeOfTheMapStayHiddenAfterAnUpdate) {
    ASSERT_TRUE(Start());
    StoryModeManager::Instance().m_storyIndex = -1;
    while (Story().m_currentEpisodeIndex == 0) Story().HandleStoryModeProgression();
    ASSERT_TRUE(OpenStory());
    auto circles = [] {
        std::vector<float> seen;
        for (int i = 0; auto* node = PanelMenuNodeSelect::Instance()->GetNodeObject(i); ++i)
            seen.push_back(node->Object().FindChild("spriteNode")->Get<UIWidget>()->Alpha());
        return seen;
    };
    const std::vector<float> before = circles();
    ASSERT_TRUE(std::ranges::count(before, 0));
    PanelMenuNodeSelect::Instance()->RefreshNodes();
    EXPECT_EQ(circles(), before);
}

TEST_F(StoryMap, ThePlayerChoosesAPathOnTheMapEvenWhenComingFromHome) {
    ASSERT_TRUE(StartTour());
    for (int won = 0; !MapFight().IsParting() && Story().HandleStoryModeProgression();)
        EXPECT_EQ(MapFight().Fights().won, ++won);
    ASSERT_TRUE(OpenStory());
    // Leaves the story on its list of episodes; the button on the home page must still open the map.
    ASSERT_TRUE(Press("PanelMenuStory", "OnButton_Episodes"));
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0") && ComesIn("PanelMenuHome"));
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight") && ComesIn("PanelMenuNodeSelect"));
    EXPECT_TRUE(MapFight().IsParting()) << "all paths are still open";
    int won = MapFight().Fights().won;
    Story().SetNodeActive(++Story().m_currentNodeIndex);  // takes the other path
    Story().HandleStoryModeProgression();
    EXPECT_EQ(MapFight().Fights().won, won + 1) << "an opponent on another path isn't counted as beaten";

    for (; !Story().GetCurrentNode()->m_childrenID.empty(); Story().HandleStoryModeProgression())
        Story().SetNodeActive(Story().m_currentNodeIndex);
    auto [beaten, all] = MapFight().Fights();
    EXPECT_EQ(beaten + 1, all) << "only the last fight is left";
    HearOfLevels();
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0") && ComesIn("PanelMenuHome"));
    EXPECT_EQ(ui.Text("PanelMenuHome", "labelNode"), fmt::format("{} / {}", beaten, all));
    ASSERT_TRUE(OpenStory());
    ASSERT_TRUE(Press("PanelMenuStory", "OnButton_Episodes"));
    EXPECT_EQ(ui.Text("00_Episode", "labelProgress"), fmt::format("{} / {}", beaten, all));
}

TEST_F(StoryMap, TheButtonOnTheHomePageSkipsNothingThatIsDecidedOnTheMap) {
    ASSERT_TRUE(StartTour());
    EpisodeNode& place = *Story().GetCurrentNode();
    const EpisodeNode before = place;
    struct Case {
        const char* name;
        std::function<void()> begins;
    };
    const Case cases[] = {
        {"he takes an advantage", [&] { place.m_EnhancementChoices.resize(2); }},
        {"a gate asks for a robot that he hasn't got",
         [&] { place.m_nodeType = eNodeType::GATE_NODE, place.m_entryEligibility.rarityList = {eRarity::STAR_6}; }},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        one.begins();
        ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0") && ComesIn("PanelMenuHome"));
        ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
        EXPECT_TRUE(ComesIn("PanelMenuNodeSelect"));
        EXPECT_EQ(Story().m_currentNodeIndex, 0);
        place = before;
    }
}

TEST_F(StoryMap, TeamsOfOpponentsDoNotOverlap) {
    ASSERT_TRUE(Start());
    StoryModeManager::Instance().m_storyIndex = -1;
    while (Story().m_currentEpisodeIndex == 0) Story().HandleStoryModeProgression();
    for (int node : {0, 1}) {
        NodeFight& fight = *Story().GetCurrentEpisode()->GetNode(0, node)->m_nodeFightList.at(0);
        fight.m_fightType = eFightType::FIGHT_TAG;
        fight.m_opponentList.resize(2, fight.m_opponentList.at(0));
    }
    ASSERT_TRUE(OpenStory());
    auto box = [](SceneObject* object) { return object->Get<UIWidget>()->RectIn(UIRoot::Get().Object()); };
    SceneObject* lastCard = ui.Find("00_Node")->Object().FindChild("gridFight")->Child(1);
    EXPECT_LT(box(lastCard).right, box(ui.Find("01_Node")->Object().FindChild("badgeFight")).left);
}

TEST_F(StoryMap, TeamsOfOpponentsDoNotOverlapOnAMapWithSeveralPaths) {
    ASSERT_TRUE(StartTour());
    std::vector<int> teams;
    for (const auto& node : Story().GetCurrentEpisode()->GetDifficulty(0).Nodes) {
        if (!node->HasFight()) continue;
        NodeFight& fight = *node->m_nodeFightList.at(0);
        fight.m_fightType = eFightType::FIGHT_3v3_TAG;
        fight.m_opponentList.resize(3, fight.m_opponentList.at(0));
        teams.push_back(node->m_id);
    }
    ASSERT_TRUE(OpenStory());
    auto card = [](int node, int index) {
        SceneObject& place = PanelMenuNodeSelect::Instance()->GetNodeObject(node)->Object();
        return place.FindChild("gridFight")->Child(index)->Get<UIWidget>()->RectIn(UIRoot::Get().Object());
    };
    for (int left : teams)
        for (int right : teams) {
            auto last = card(left, 2), first = card(right, 0);
            bool isBeside =
                left != right && card(left, 0).left < first.left && last.bottom < first.top && first.bottom < last.top;
            EXPECT_TRUE(!isBeside || last.right < first.left) << left << " and " << right;
        }
}

TEST_F(StoryMap, ANodeCostsNothingIfThePlayerLacksTheRequiredRobot) {
    ASSERT_TRUE(StartTour());
    Story().HandleStoryModeProgression();
    Story().GetCurrentEpisode()->GetNode(0, 1)->m_entryEligibility.rarityList = {eRarity::STAR_5};
    ASSERT_TRUE(OpenStory());
    auto energy = [] {
        return PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT)->EnergyLevel();
    };
    int before = energy();
    ASSERT_TRUE(Press("01_Node", "OnButton_Select"));
    EXPECT_TRUE(ShownWithin("PanelPopupOk", 2));
    EXPECT_FALSE(Story().GetNodeActive(1));
    EXPECT_EQ(energy(), before);
    SceneObject& node = PanelMenuNodeSelect::Instance()->GetNodeObject(1)->Object();
    auto isRed = [&] { return node.FindChild("spriteRequirementMask")->Get<UISprite>()->GetColor().g == 0; };
    EXPECT_TRUE(isRed());
    auto robot = CharMasterCollection::Instance().GetRandomCharacterByRarity(eRarity::STAR_5);
    PlayerData::Instance->AddedCharactersToOwnedList(robot->m_eNames, eRarity::STAR_5, 1);
    EXPECT_FALSE(isRed()) << "the player has got such a robot";
}

TEST_F(StoryMap, ACornerOfTheMapShowsHowManyRewardBoxesWereCollected) {
    ASSERT_TRUE(StartTour());
    EpisodeNode& node = *Story().GetCurrentNode();
    node.m_nodeType = eNodeType::REWARD_BOX;
    RewardItem box;
    box.m_ItemCategory = eItemCategory::REWARD_BOX;
    box.m_subType1 = 1, box.m_quantity = 1;
    node.m_nodeReward.m_ItemList = {box};
    ASSERT_TRUE(OpenStory());
    EXPECT_FALSE(ui.Find("boxObject"));
    ASSERT_TRUE(Press("00_Node", "OnButton_Select"));
    EXPECT_TRUE(RunUntil([&] { return ui.Find("boxObject") && ui.Text("boxObject", "labelCount") == "x1"; }, 5));
}

TEST_F(StoryMap, ALentRobotFightsForThePlayer) {
    ASSERT_TRUE(StartTour());
    NodeFight& fight = *Story().GetCurrentNode()->m_nodeFightList.at(0);
    fight.m_fightType = eFightType::FIGHT_SURPRISE;
    fight.m_surpriseID = eCharacterNames::Gravecaller;
    fight.m_surpriseRarity = eRarity::STAR_2;
    ASSERT_TRUE(OpenStory());
    ASSERT_TRUE(Press("00_Node", "OnButton_Select"));
    ASSERT_TRUE(Press("PanelPopupSurpriseFight", "OnButton_Close"));
    ASSERT_TRUE(PressFight());
    auto fighter = Fight::Current().teams.PlayerTagTeam()->GetPlayerDetails(0);
    EXPECT_EQ(fighter->m_eNames, eCharacterNames::Gravecaller);
}

TEST_F(StoryMap, AGiantShowsTheHealthThatEarlierTriesHaveLeft) {
    ASSERT_TRUE(StartTour());
    OpponentData& giant = *Story().GetCurrentNode()->GetOpponent(0, 0);
    giant.m_overrideType = eOpponentOverride::HEALTH;
    giant.m_overridenHealth = 3200;
    Story().OpponentMultiplier(0);  // creates the opponents, as an earlier visit to the map would
    Story().SetOpponentHealthAfterFight(0, 0, 0, 0, 1200);
    Story().GetCurrentNode()->m_nodeFightList.at(0)->m_matchType = eMatchType::BestOf3Rounds;
    Story().GetCurrentNode()->m_EnhancementChoices.resize(2);
    ASSERT_TRUE(OpenStory());
    EXPECT_EQ(ui.Text("00_Node", "labelHealth"), "1,200 / 3,200");
    SceneObject* badge = PanelMenuNodeSelect::Instance()->GetNodeObject(0)->Object().FindChild("badgeMatch");
    EXPECT_EQ(badge->FindChild("labelWord")->Get<UILabel>()->Text(), Localize("k_MATCH_CHOICE_TITLE"))
        << "the advantages can still be chosen";
    EXPECT_GT(ParseDouble(engine::Replace(ui.Text("00_Node", "labelRating"), ",", "")),
              1.5 * giant.m_characterDetails->m_CharRating)
        << "its rating rises with its health";
}

TEST_F(StoryMap, AGiantIsRecognisedInSecondPlaceOfATeam) {
    ASSERT_TRUE(StartTour());
    NodeFight& fight = *Story().GetCurrentNode()->m_nodeFightList.at(0);
    fight.m_fightType = eFightType::FIGHT_TAG;
    auto giant = Make<OpponentData>(*fight.m_opponentList.at(0));
    giant->m_overrideType = eOpponentOverride::HEALTH;
    giant->m_overridenHealth = 3200;
    giant->m_characterDetails.Reset();  // its health and strength are calculated anew
    giant->InitDetails();
    fight.m_opponentList.resize(1);
    fight.m_opponentList.push_back(giant);
    ASSERT_TRUE(OpenStory());
    EXPECT_EQ(ui.Text("00_Node", "labelHealth"), "3,200 / 3,200");
}

TEST_F(StoryMap, AnOpponentThatManyPlayersFightTogetherShowsItsHealth) {
    ASSERT_TRUE(StartTour());
    EpisodeNode& place = *Story().GetCurrentNode();
    ASSERT_EQ(place.GetOpponent(0, 0)->m_overrideType, eOpponentOverride::NONE);
    place.m_nodeType = eNodeType::ALLIANCE_COOP_NODE;
    ASSERT_TRUE(OpenStory());
    const std::string health = FormatText("{0:n0}", std::ceil(place.GetOpponent(0, 0)->m_characterDetails->m_Health));
    EXPECT_EQ(ui.Text("00_Node", "labelHealth"), health + " / " + health);
}

// On maps that the player doesn't share with others, only giants keep all their damage until the next try.
TEST_F(StoryMap, OpponentsArePartlyRepairedBeforeTheNextTry) {
    ASSERT_TRUE(StartTour());
    OpponentData& data = *Story().GetCurrentNode()->GetOpponent(0, 0);
    auto healthAfterDefeat = [&] {
        EXPECT_EQ(MapFight(&Story()).Prepare(), MapFight::Outcome::Ready);
        Story().SetOpponentHealthAfterFight(0, 0, 0, 0, 10);
        EXPECT_EQ(MapFight(&Story()).Prepare(), MapFight::Outcome::Ready);
        return data.m_characterDetails->CurrentHealth();
    };
    EXPECT_GT(healthAfterDefeat(), 0.6f * data.m_characterDetails->m_Health);
    eFightType& type = Story().GetCurrentNode()->m_nodeFightList[0]->m_fightType;
    const eFightType usual = std::exchange(type, eFightType::FIGHT_SURPRISE);
    EXPECT_EQ(healthAfterDefeat(), 10);
    type = usual;
    data.m_overrideType = eOpponentOverride::HEALTH;
    data.m_overridenHealth = 3200;
    data.m_characterDetails.Reset();
    data.InitDetails();
    EXPECT_EQ(healthAfterDefeat(), 10);
    EXPECT_EQ(OpponentHealth::PatchedUp(*data.m_characterDetails), 0) << "the text after the fight uses the same value";
}

// The entry fee is paid before the fight is prepared. Even so, the opponent must not keep damage as after a first try.
TEST_F(StoryMap, AnOpponentIsUndamagedBeforeTheFirstFight) {
    ASSERT_TRUE(StartTour());
    // Health that is noted below as if it came from a time when the opponent was weaker.
    int noted = Story().GetOpponentHealth(0, 0, 0);
    Story().SetOpponentHealthAfterFight(0, 0, 0, 0, float(noted) * 0.8f);
    ASSERT_TRUE(MapFight(&Story()).PayEntry());
    ASSERT_EQ(MapFight(&Story()).Prepare(), MapFight::Outcome::Ready);
    const CharacterDetails& robot = *Story().GetCurrentNode()->GetOpponent(0, 0)->m_characterDetails;
    EXPECT_EQ(robot.CurrentHealth(), robot.m_Health);
}

TEST_F(StoryMap, APaidEntryStaysPaidWhenTheProgramEnds) {
    ASSERT_TRUE(Start());
    while (MapFight(&Story()).EnergyCost() == 0) ASSERT_TRUE(Story().HandleStoryModeProgression());
    engine::RunFrames(60);
    ASSERT_TRUE(MapFight(&Story()).PayEntry());
    engine::Frame();
    ASSERT_TRUE(StartAgain());
    EXPECT_EQ(MapFight(&Story()).EnergyCost(), 0);
}

// The player may want an easier difficulty after seeing the opponents.
TEST_F(PaidEpisode, GivesItsEnergyBackIfThePlayerLeavesWithoutAFight) {
    ASSERT_TRUE(Start());
    while (Story().HandleStoryModeProgression()) {
    }
    ASSERT_TRUE(OpenStory());
    auto* energy = PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eGameMode::STORY_MODE);
    const int before = energy->EnergyLevel();
    ASSERT_TRUE(Press("00_Node", "OnButton_Select") && ComesIn("PanelMenuSquadSelect"));
    ASSERT_LT(energy->EnergyLevel(), before);
    engine::RunFrames(60);
    UIManager::Instance->OnInput_Back();
    ASSERT_TRUE(ShownWithin("PanelMenuNodeSelect", 10));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("panelNodes", "OnButton_Quit") && ShownWithin("PanelPopupYesNo", 5));
    ASSERT_TRUE(Press("PanelPopupYesNo", "OnButton_Right"));
    EXPECT_TRUE(RunUntil([&] { return energy->EnergyLevel() == before; }, 5));
    engine::RunFrames(60);
    ASSERT_TRUE(Press("00_Node", "OnButton_Select") && ComesIn("PanelMenuSquadSelect"));
    EXPECT_LT(energy->EnergyLevel(), before) << "the player enters it again";
}

TEST_F(StoryMap, AMapWithASingleRowIsNotScrolledVertically) {
    ASSERT_TRUE(Start());
    StoryModeManager::Instance().m_storyIndex = 0;
    ASSERT_TRUE(OpenStory());
    SceneObject* map = PanelMenuNodeSelect::Instance()->Object().FindChild("panelNodeScroll");
    map->Get<UIScrollView>()->MoveRelative({0, 150});
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0") && ShownWithin("PanelMenuHome", 5));
    StoryModeManager::Instance().m_storyIndex = -1;
    ASSERT_TRUE(OpenStory());
    EXPECT_EQ(map->Get<UIScrollView>()->Panel().ClipOffset().y, 0);
}

TEST_F(MapsTeam, IsTheTeamThatWillFight) {
    ASSERT_TRUE(Start());
    while (Story().GetCurrentNode()->m_nodeType != eNodeType::REWARD_ONLY) Story().HandleStoryModeProgression();
    HearOfLevels();
    PlayerData& player = *PlayerData::Instance;
    Team& team = player.m_teamSystem->m_storyModeTeam;
    team.SetTeamEditable(false);
    player.AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_5, 1);
    SquadInfo best = player.GetTopCharacters(1)[0]->Info();
    ASSERT_FALSE(team.Holds(best));
    ASSERT_TRUE(OpenStory());
    ASSERT_TRUE(Press(fmt::format("{:02}_Node", Story().m_currentNodeIndex), "OnButton_Select"));
    EXPECT_TRUE(RunUntil(
        [&] {
            PopupManager::Instance->AttemptClosePopup();
            return team.Holds(best);
        },
        20));
}

TEST_F(MapsTeam, IsRepairedOnTheMapIfNobodyCanTryAgain) {
    ASSERT_TRUE(Start());
    PlayerData& player = *PlayerData::Instance;
    auto comeBackBeaten = [&] {
        for (auto& robot : player.AllCharacters()) robot->SetCurrentHealth(0);
    };
    auto areWhole = [&] {
        return std::ranges::none_of(player.AllCharacters(), [](auto& robot) { return robot->IsHurt(); });
    };
    comeBackBeaten();
    ASSERT_TRUE(OpenStory());
    EXPECT_FALSE(RunUntil(areWhole, 3)) << "the player hasn't tried this fight, and may go elsewhere";
    Story().GetDifficultyData()->m_status = eStatus::ACTIVE;
    Story().SetNodeActive(Story().m_currentNodeIndex);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0"));
    ASSERT_TRUE(ShownWithin("PanelMenuHome", 10));
    ASSERT_TRUE(OpenStory());
    EXPECT_TRUE(RunUntil(areWhole, 5));
    EXPECT_TRUE(PanelTooltipEvents::IsActive()) << "a hint says who has repaired the robots";
}

TEST_F(MapsTeam, SaysWhichRobotIsLeftOutBecauseOfItsDamage) {
    ASSERT_TRUE(Start());
    while (Story().m_currentNodeIndex == 0 || !Story().GetCurrentNode()->HasFight())
        Story().HandleStoryModeProgression();
    HearOfLevels();
    PlayerData& player = *PlayerData::Instance;
    Team& team = player.m_teamSystem->m_storyModeTeam;
    player.AddedCharactersToOwnedList(eCharacterNames::Zada, eRarity::STAR_5, 1);
    Ptr<CharacterDetails> best = player.GetTopCharacters(1)[0];
    auto isSaid = [&] {
        return PanelTooltipEvents::IsActive() &&
               ui.Text("PanelTooltip", "labelTooltip") == Localize("k_UI_TOO_HURT", best->GetNameDisplay());
    };
    ASSERT_TRUE(OpenStory());
    EXPECT_FALSE(RunUntil(isSaid, 10));
    EXPECT_TRUE(team.Holds(best->Info()));
    best->SetCurrentHealth(0.1f * best->m_Health);
    ASSERT_TRUE(Press("PanelMenuNavigation", "Nav_0"));
    ASSERT_TRUE(ShownWithin("PanelMenuHome", 10));
    ASSERT_TRUE(OpenStory());
    EXPECT_TRUE(RunUntil(isSaid, 10));
    EXPECT_FALSE(team.Holds(best->Info()));
}

// The player has so few robots that the damaged one stays in the team.
TEST_F(MapsTeam, KnowsWhichRobotWouldFightWithoutItsDamage) {
    ASSERT_TRUE(Start());
    while (Story().m_currentNodeIndex == 0 || !Story().GetCurrentNode()->HasFight())
        Story().HandleStoryModeProgression();
    HearOfLevels();
    PlayedMap::SetFights(*Story().GetCurrentNode());
    const auto robots = PlayerData::Instance->AllCharacters();
    const MatchUp match(*Story().GetCurrentNode(), 0);
    const auto& best = robots[std::size_t(match.DefaultSelection(robots).front())];
    EXPECT_FALSE(ProposedTeam::WhoSitsOut(match, robots));
    best->SetCurrentHealth(0);
    EXPECT_EQ(ProposedTeam::WhoSitsOut(match, robots), best);
    EXPECT_EQ(best->CurrentHealth(), 0);
}

TEST_F(TeamTogether, KeepsARobotThatMakesTheOthersStronger) {
    ASSERT_TRUE(Start());
    while (!Story().GetCurrentNode()->HasFight()) Story().HandleStoryModeProgression();
    PlayedMap::SetFights(*Story().GetCurrentNode());
    PlayerData& player = *PlayerData::Instance;
    auto gatherWith = [&](eCharacterNames name, eRarity rarity) {
        player.AddedCharactersToOwnedList(name, rarity, 1);
        ProposedTeam::Gather(MapPlace(&Story()));
    };
    gatherWith(eCharacterNames::Krillo, eRarity::STAR_4);
    gatherWith(eCharacterNames::Cudgel, eRarity::STAR_4);
    const Team& team = player.m_teamSystem->m_storyModeTeam;
    const auto mate = player.GetOwnedCharacterDetails(eCharacterNames::Krillo, eRarity::STAR_4)->Info();
    ASSERT_TRUE(team.Holds(mate));
    gatherWith(eCharacterNames::Gourd_Helm, eRarity::STAR_4);  // alone this robot is a little stronger
    EXPECT_TRUE(team.Holds(mate));
    gatherWith(eCharacterNames::Zada, eRarity::STAR_5);
    EXPECT_FALSE(team.Holds(mate));
}

TEST_F(MapsTeam, LooksDifferentFromItsOpponentsEvenBeforeItIsBuilt) {
    ASSERT_TRUE(Start());
    while (!Story().GetCurrentNode()->HasFight()) Story().HandleStoryModeProgression();
    PlayerData& player = *PlayerData::Instance;
    auto opponent = [] { return MapFight(&Story()).Opponents().at(0); };  // the opponent that the home page shows
    eRarity rarity = opponent()->m_characterRarity;
    player.AddedCharactersToOwnedList(opponent()->m_eNames, rarity, 1);
    auto alike = player.GetOwnedCharacterDetails(opponent()->m_eNames, rarity);
    // The player also has stronger robots. The robot that looks like the opponent only joins the team when they are
    // damaged.
    for (const auto& strong : CharMasterCollection::Instance().m_CharCollection)
        if (strong->m_characterRarity == eRarity::STAR_4 && strong->m_eNames != alike->m_eNames)
            player.AddedCharactersToOwnedList(strong->m_eNames, eRarity::STAR_4, 1);
    ASSERT_FALSE(player.m_teamSystem->m_storyModeTeam.Holds(alike->Info()))
        << "the team hasn't been built for this fight yet";
    EXPECT_NE(opponent()->Look(), alike->Look());
}

TEST_F(MapsTeam, ItsOpenPopupCanBeClosedAfterTheEpisodeHasEnded) {
    ASSERT_TRUE(Start());
    while (Story().m_currentEpisodeIndex == 0 || Story().m_currentNodeIndex == 0) Story().HandleStoryModeProgression();
    HearOfLevels();
    ASSERT_TRUE(OpenStory());
    ASSERT_TRUE(Press("PanelMenuNodeSelectTeamObject", "OnButton_Select"));
    ASSERT_TRUE(ShownWithin("PanelPopupTeamInfo", 5));
    for (int episode = Story().m_currentEpisodeIndex; Story().m_currentEpisodeIndex == episode;)
        Story().HandleStoryModeProgression();
    ScreenBackEvents::OnStoryBackEvent();
    ASSERT_TRUE(RunUntil([this] { return !ui.Find("PanelMenuNodeSelect"); }, 5));
    EXPECT_TRUE(Press("PanelPopupTeamInfo", "OnButton_Close"));
    engine::RunFrames(60);
}
