#include "Test.h"
#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "progression/EpisodeData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "save/PlayerProgressionData.h"

namespace {

class Story : public testing::Test {
protected:
    Story() {
        Random::Game.Seed(5);
        Begin();
    }
    void Begin() {
        progress.reset(), manager.reset();
        manager.emplace(), progress.emplace();
        manager->Instantiate_DefaultStory();
        manager->Instantiate_ExtendedStory();
        progress->InitializeStoryMode();
        progress->InitializeStoryMode_Ext();
    }
    // The game is closed and started again; what it reads is the story that goes on.
    void Restart() {
        std::string story = manager->m_defaultStory->Pack(-1), ext = manager->PackStoryExtended_Story_ExtendedStory();
        engine::Json saved = progress->Pack();
        progress.reset(), manager.reset();
        manager.emplace(), progress.emplace();
        manager->m_defaultStory->Load(story, -1);
        manager->LoadStoryExtended_Story_ExtendedStory(ext);
        progress->Load(saved);
    }
    StoryModeProgressionData& Default() { return *progress->m_storyMode; }
    // Wins whatever stands in the way of the episode's end.
    void PlayEpisode(StoryModeProgressionData& story, int difficulty) {
        story.m_currentDifficultyIndex = difficulty;
        for (int i = 0; story.HandleStoryModeProgression(false); ++i) ASSERT_LT(i, 20);
    }
    std::string Opponents() {
        std::string names;
        for (const auto& node : Default().GetCurrentEpisode()->GetDifficulty(0).Nodes)
            for (const auto& opponent : node->GetAllOpponentsList()) names += opponent->Pack() + " ";
        return names;
    }

    std::optional<StoryModeManager> manager;
    std::optional<PlayerProgressionData> progress;
};

}  // namespace

TEST_F(Story, AWonNodeOpensTheNextOne) {
    EXPECT_TRUE(Default().GetNodePlayable(0));
    EXPECT_FALSE(Default().GetNodePlayable(1));
    EXPECT_TRUE(Default().HandleStoryModeProgression(false));
    EXPECT_EQ(Default().m_currentNodeIndex, 1);
    EXPECT_EQ(Default().GetNodeStatus(-1, 0, 0, 0, 0), eStatus::COMPLETED);
    EXPECT_TRUE(Default().GetNodePlayable(1));
    Default().ResetWinStreak();
    EXPECT_EQ(Default().m_currentNodeIndex, 1);
}

TEST_F(Story, EveryDifficultyLeadsThroughAllSeasonsAndOn) {
    for (int difficulty = 0; difficulty < 4; ++difficulty) {
        Begin();
        for (int episode = 0; episode < 40; ++episode) {
            auto map = Default().GetCurrentEpisode();
            ASSERT_TRUE(map) << "episode " << episode;
            PlayEpisode(Default(), std::min(difficulty, map->GetValidDifficultyCount() - 1));
            ASSERT_TRUE(Default().GetNodePlayable(0)) << "episode " << episode;
        }
        EXPECT_GT(Default().m_currentSeasonIndex, 8);
    }
}

TEST_F(Story, EveryFightHasOpponentsAndNoRobotThatIsGone) {
    for (int episode = 0; episode < 20; ++episode) {
        auto map = Default().GetCurrentEpisode();
        for (int d = 0; d < map->GetValidDifficultyCount(); ++d)
            for (const auto& node : map->GetDifficulty(d).Nodes)
                for (const auto& fight : node->m_nodeFightList) {
                    ASSERT_FALSE(fight->m_opponentList.empty()) << map->m_episodeName;
                    for (const auto& opponent : fight->m_opponentList) {
                        EXPECT_TRUE(IsDefined(opponent->m_eName));
                        EXPECT_NE(opponent->m_eName, eCharacterNames::Platzhalter);
                    }
                }
        PlayEpisode(Default(), 0);
    }
}

TEST_F(Story, ANewStartGoesOnWhereThePlayerStood) {
    for (int episode = 0; episode < 16; ++episode) {
        Default().HandleStoryModeProgression(false);
        Default().AssignRandomRivalForNewSeason();
        std::string record = Default().Pack(-1), opponents = Opponents();
        Restart();
        EXPECT_EQ(Default().Pack(-1), record);
        EXPECT_EQ(Opponents(), opponents);
        EXPECT_EQ(Default().m_currentNodeIndex, 1);
        EXPECT_TRUE(Default().GetNodePlayable(1)) << episode;
        EXPECT_FALSE(Default().GetNodePlayable(2)) << episode;
        EXPECT_EQ(Default().GetNodeStatus(-1, Default().m_currentSeasonIndex, Default().m_currentEpisodeIndex, 0, 0),
                  eStatus::COMPLETED);
        PlayEpisode(Default(), 0);
    }
}
