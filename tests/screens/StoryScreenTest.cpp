#include "InMenu.h"
#include "config/Localization.h"
#include "fight/match/FightForm.h"
#include "fight/match/MatchKinds.h"
#include "fight/menu/MenuManager.h"
#include "hub/GameManager.h"
#include "player/PlayerData.h"
#include "player/items/BeltBonus.h"
#include "player/items/RewardAnalyser.h"
#include "progression/EpisodeData.h"
#include "progression/FightBase.h"
#include "progression/MapPosition.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "robots/Outfits.h"
#include "screens/frame/UIManager.h"
#include "screens/story/NextStoryFight.h"
#include "screens/story/PanelMenuNarration.h"
#include "screens/story/PanelPopupTitleShot.h"
#include "tester/Walkthrough.h"

namespace {

class StoryScreens : public InMenu {
protected:
    static StoryModeProgressionData& Story() { return *StoryModeProgressionData::Current(); }
    static void PlayUntilSeason(int season) {
        while (Story().m_currentSeasonIndex < season) Story().HandleStoryModeProgression();
    }
};

// As a suite of its own, it begins with a new player. The season's rival must not be one of the two opponents, because
// then another robot replaces that opponent, and the hosts say nothing about the choice.
class ChoiceOfFights : public StoryScreens {
protected:
    static bool IsOpponentThere(eCharacterNames robot) {
        const auto& nodes = Story().GetCurrentEpisode()->GetDifficulty(0).Nodes;
        return std::ranges::any_of(nodes, [=](auto& node) {
            return node->m_nodeType == eNodeType::CHOICE_NODE &&
                   std::ranges::count(node->GetAllOpponentsList(), robot, [](auto& one) { return one->m_eName; }) > 0;
        });
    }
    static void GoToChoice() {
        PlayUntilSeason(1);
        for (int rival = 0; rival < 3; ++rival)
            if (!IsOpponentThere(Story().GetRivalChoice(rival).ID)) Story().AssignRivalForNewSeason(rival);
        while (Story().GetCurrentNode()->m_nodeType != eNodeType::CHOICE_NODE) Story().HandleStoryModeProgression();
    }
};

class LaterSeason : public StoryScreens {};

}  // namespace

TEST_F(LaterSeason, TheFirstSeasonWhoseFightsGiveNoXpSaysWhereXpComesFrom) {
    ASSERT_TRUE(Start());
    PlayUntilSeason(3);
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight") && ShownWithin("PanelPopupRivalChoice", 5));
    EXPECT_EQ(ui.Text("PanelPopupRivalChoice", "labelInfo"), Localize("k_STORY_RIVAL_CHOICE_XP"));
}

TEST_F(StoryScreens, ANewSeasonBeginsWithTheChoiceOfARival) {
    ASSERT_TRUE(Start());
    PlayUntilSeason(1);
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ShownWithin("PanelPopupRivalChoice", 5));
    EXPECT_EQ(ui.Text("PanelMenuSquadListObject", "labelRating"), "?") << "the rival's later strength isn't known yet";
    ASSERT_TRUE(Press("PanelPopupRivalChoiceObject", "OnButton_Select"));
    EXPECT_TRUE(Story().CurrentRivalCharacterValid());
    EXPECT_TRUE(Story().m_currentRivalData.Find(Story().m_currentRivalCharacter));
    ASSERT_TRUE(Press("PanelPopupRivalInfo", "OnButton_Close"));

    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(PressFight()) << "the question comes only once";
    ASSERT_TRUE(ShownWithin("PanelMenuNarration", 5));
    EXPECT_NE(GameManager::State(), eGameState::GAME);
    EXPECT_TRUE(RunUntil(
        [&] {
            if (ui.CanPress("PanelMenuNarration", "OnButton_Skip")) ui.Press("PanelMenuNarration", "OnButton_Skip");
            return GameManager::State() == eGameState::GAME;
        },
        30));
}

TEST_F(StoryScreens, ARobotOnTheStageSpeaksWithoutAPortrait) {
    ASSERT_TRUE(Start());
    ASSERT_EQ(NextStoryFight().Prepare(), NextStoryFight::Outcome::Ready);
    auto* stage = SceneObject::New("Stage")->Add<MenuManager>();
    stage->cameraMain = SceneObject::New("Eye");
    auto opponent = MapPosition::Current().m_currentFight->GetAllOpponents().at(0);
    auto hasPicture = [&](eMenuView view) {
        MenuManagerEvents::OnCameraTransitionEvent(view);
        engine::RunFrames(5);
        PanelMenuNarration::ShowNarration({{opponent->GetCharacterIcon(), "k_UI_FIGHT", "X"}}, [] {});
        EXPECT_TRUE(ComesIn("PanelMenuNarration"));
        auto* panel = UIManager::Instance->_pnlMenuNarration.Get();
        return panel->Object().FindChild("textureCharacter")->IsActive();
    };
    EXPECT_TRUE(hasPicture(eMenuView::HOME));
    EXPECT_FALSE(hasPicture(eMenuView::FIGHT));
}

// The player can also choose with keys alone.
TEST_F(StoryScreens, ThePlayerChoosesOneOfTwoFights) {
    ASSERT_TRUE(Start());
    while (Story().GetCurrentNode()->m_nodeType != eNodeType::CHOICE_NODE) Story().HandleStoryModeProgression();
    auto pressReturnUntil = [](auto done) {
        for (int i = 0; i < 30 && !done(); ++i) Walkthrough::Hold(engine::Key::Return), engine::RunFrames(45);
        return done();
    };
    for (auto& fight : Story().GetCurrentNode()->m_nodeFightList)
        // The fight then has a badge that explains the match; pressing it must not choose the fight.
        fight->m_matchType = eMatchType::BestOf3Rounds;
    ASSERT_TRUE(pressReturnUntil([&] { return ui.Find("PanelPopupNodeChoice") != nullptr; }));
    auto opponents = Story().GetCurrentNode()->m_nodeFightList[1]->GetCharacterDetails();
    float shown = opponents.at(0)->m_CharRating;
    Walkthrough::Hold(engine::Key::Right);
    ASSERT_TRUE(pressReturnUntil([] { return GameManager::State() == eGameState::GAME; }));
    EXPECT_EQ(MapPosition::Current().m_currentFightIndex, 1);
    EXPECT_EQ(MapPosition::Current().m_currentFight->GetAllOpponents().at(0)->m_CharRating, shown);
    EXPECT_EQ(MapPosition::Current().m_currentFight, Story().GetCurrentNode()->m_nodeFightList[1]->m_fight);
}

TEST_F(ChoiceOfFights, EachFightSaysWhichRobotsMayEnter) {
    ASSERT_TRUE(Start());
    // Two male and two female robots, so that one of each can still fight after a defeat.
    for (int count[] = {0, 0}; auto& robot : CharMasterCollection::Instance().m_CharCollection)
        if (robot->m_characterRarity == eRarity::STAR_4 && ++count[robot->m_IsMale] <= 2)
            PlayerData::Instance->AddedCharactersToOwnedList(robot->m_eNames, eRarity::STAR_4, 1);
    GoToChoice();
    MapPosition::Current().m_gameMode = eGameMode::PVP_EVENT;
    MapPosition::Current().m_currentEpisode = Make<EpisodeData>();  // the player has fought elsewhere
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight") && ComesIn("PanelMenuNarration"));
    EXPECT_EQ(ui.Text("PanelMenuNarration", "labelDialogue"), Localize("k_STORY_S2_028"))
        << "the hosts' words about these two opponents";
    for (int i = 0; i < 30 && !ui.Find("PanelPopupNodeChoice"); ++i)
        Walkthrough::Hold(engine::Key::Return), engine::RunFrames(45);
    ASSERT_TRUE(ui.Find("PanelPopupNodeChoice"));
    std::vector<std::string> rules, expected;
    for (auto* label : ui.Find("PanelPopupNodeChoice")->Object().GetAllInChildren<engine::UILabel>())
        if (label->Object().name == "labelRules") rules.push_back(label->Text());
    for (auto& fight : Story().GetCurrentNode()->m_nodeFightList)
        expected.push_back(fight->GetCharacterDetails()[0]->m_IsMale ? "Male robots only" : "Female robots only");
    EXPECT_EQ(rules, expected);
}

TEST_F(ChoiceOfFights, TheHostsSpeakOnlyOnce) {
    ASSERT_TRUE(Start());
    GoToChoice();
    auto goOnUntil = [](auto done) {
        for (int i = 0; i < 30 && !done(); ++i) Walkthrough::Hold(engine::Key::Return), engine::RunFrames(45);
    };
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    ASSERT_TRUE(ComesIn("PanelMenuNarration"));
    goOnUntil([&] { return ui.Find("PanelPopupNodeChoice"); });
    Walkthrough::Hold(engine::Key::Escape);
    engine::RunFrames(60);
    // Closes popups, for example about a new level.
    goOnUntil([&] { return ui.CanPress("PanelMenuHome", "OnButton_Fight"); });
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Fight"));
    EXPECT_TRUE(ShownWithin("PanelPopupNodeChoice", 1));
}

TEST_F(StoryScreens, TheDifficultyCanBeChangedUntilTheEpisodeBegins) {
    ASSERT_TRUE(Start());
    while (Story().HandleStoryModeProgression()) {
    }
    HearOfLevels(), RewardAnalyser::ClearQueues();
    for (const char* screen : {"Nav_1", "Nav_0"}) {
        ASSERT_TRUE(Press("PanelMenuNavigation", screen));
        engine::RunFrames(60);
    }
    int before = Story().m_currentDifficultyIndex;
    ASSERT_TRUE(Press("PanelMenuHome", "OnButton_Difficulty"));
    EXPECT_NE(Story().m_currentDifficultyIndex, before);
    ASSERT_EQ(NextStoryFight().Prepare(), NextStoryFight::Outcome::Ready);
    EXPECT_FALSE(NextStoryFight().CanChangeDifficulty());
}

TEST_F(StoryScreens, AFightForABeltIsAnnounced) {
    ASSERT_TRUE(Start());
    PanelPopupTitleShot::Open(NextStoryFight());
    engine::RunFrames(30);
    EXPECT_FALSE(ui.Find("PanelPopupTitleShot")) << "the first fight isn't for a belt";
    PlayUntilSeason(1);
    Story().AssignRivalForNewSeason(0);
    auto isTitle = [] {
        const EpisodeNode& node = *Story().GetCurrentNode();
        return node.HasFight() && FightForm::GetFightTitle(node.m_nodeFightList[0]->m_fightType);
    };
    for (int nodes = 0; nodes < 60 && !isTitle(); ++nodes) Story().HandleStoryModeProgression();
    ASSERT_EQ(Story().m_currentSeasonIndex, 1);
    PanelPopupTitleShot::Open(NextStoryFight());
    ASSERT_TRUE(ShownWithin("PanelPopupTitleShot", 3));
    std::string champion = NextStoryFight().Opponents().front()->GetNameDisplay();
    EXPECT_NE(ui.Text("PanelPopupTitleShot", "labelInfo").find(champion), std::string::npos);
    EXPECT_TRUE(Press("PanelPopupTitleShot", "OnButton_Close"));
    PlayerData::Instance->m_activeBeltBonusList->Win(eGameMode::STORY_MODE, 2, 3600);
    PanelPopupTitleShot::Open(NextStoryFight());
    ASSERT_TRUE(ComesIn("PanelPopupTitleShot"));
    EXPECT_EQ(ui.Text("PanelPopupTitleShot", "labelTitle"), Localize("k_STORY_TITLE_DEFENCE"))
        << "the player holds this belt";
    PlayerData::Instance->m_activeBeltBonusList->GetActiveBelt(eGameMode::STORY_MODE)->m_beltTimer.SetTimeInSeconds(1);
    auto title = [&] { return ui.Text("PanelPopupTitleShot", "labelTitle"); };
    EXPECT_TRUE(RunUntil([&] { return title() == Localize("k_STORY_TITLE_SHOT"); }, 5)) << "the belt has expired";
}

TEST_F(StoryScreens, EverySpeakerBeforeAFightHasALine) {
    ASSERT_TRUE(Start());
    int said = 0;
    for (int fights = 0; Story().m_currentSeasonIndex < 7 && fights < 300; ++fights) {
        if (Story().m_currentSeasonIndex > 0) Story().AssignRivalForNewSeason(0);  // the first season has no rival
        const EpisodeNode& node = *Story().GetCurrentNode();
        for (const auto& fight : node.m_nodeFightList) {
            if (fight->m_opponentList.empty()) continue;
            OpponentData& opponent = *fight->m_opponentList[0];
            opponent.InitDetails();
            CharacterDetails& robot = *opponent.m_characterDetails;
            robot.m_eAppliedOutFit = Outfits::OtherThan(robot.m_prefabName, robot.m_eAppliedOutFit);
            auto lines = PanelMenuNarration::GetNarrationData(*fight);
            EXPECT_GE(lines.size(), fight->m_narrationNodeList.size())
                << Story().GetCurrentEpisode()->m_episodeName << " " << node.m_id;
            for (const NarrationDataDisplay& line : lines) {
                EXPECT_TRUE(Localization::Has(line.Text) && !line.Speaker.empty()) << line.Text;
                if (line.Speaker == robot.GetNameDisplay()) {
                    EXPECT_EQ(line.Icon, robot.GetCharacterIcon());
                }
            }
            said += int(lines.size());
        }
        Story().HandleStoryModeProgression();
    }
    EXPECT_GT(said, 100);
    Story().ResetWinStreak();  // as after a lost fight
    EXPECT_TRUE(PanelMenuNarration::GetNarrationData(*Story().GetCurrentNode()->m_nodeFightList[0]).empty());
}
