#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <optional>
#include <set>
#include <tuple>

#include "PlayedSession.h"
#include "Test.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/AbilityTypes.h"
#include "core/Arenas.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "core/MatchTypes.h"
#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/Contender.h"
#include "fight/match/FightForm.h"
#include "fight/match/HeadlessFight.h"
#include "fight/match/MatchKinds.h"
#include "player/AccountLevel.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/TeamSystem.h"
#include "player/TutorialProgressionData.h"
#include "player/items/BeltBonus.h"
#include "player/items/ItemInventory.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/XpLevels.h"
#include "progression/EpisodeData.h"
#include "progression/FightBase.h"
#include "progression/PlayedMap.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "save/PlayerSaveData.h"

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
    // Closes the game and starts it again with the saved story.
    void Restart() {
        std::string story = manager->PackDefaultStory(), ext = manager->PackStoryExtended_Story_ExtendedStory();
        engine::Json saved = progress->Pack();
        progress.reset(), manager.reset();
        manager.emplace(), progress.emplace();
        manager->m_defaultStory->Load(story, -1);
        manager->LoadStoryExtended_Story_ExtendedStory(ext);
        progress->Load(saved);
    }
    StoryModeProgressionData& Default() { return *progress->m_storyMode; }
    // Wins all fights up to the end of the episode.
    void PlayEpisode(StoryModeProgressionData& story, int difficulty) {
        story.m_currentDifficultyIndex = difficulty;
        for (int i = 0; story.HandleStoryModeProgression(); ++i) ASSERT_LT(i, 20);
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
    EXPECT_FALSE(Default().HandleStoryModeProgression());  // false, because the first episode ends after a single fight
    EXPECT_EQ(Default().GetNodeStatus(-1, 0, 0, 0, 0), eStatus::COMPLETED);
    EXPECT_EQ(Default().m_currentEpisodeIndex, 1);
    EXPECT_TRUE(Default().GetNodePlayable(0));
    EXPECT_FALSE(Default().GetNodePlayable(1));
    EXPECT_TRUE(Default().HandleStoryModeProgression());
    EXPECT_EQ(Default().m_currentNodeIndex, 1);
    EXPECT_EQ(Default().GetNodeStatus(-1, 0, 1, 0, 0), eStatus::COMPLETED);
    EXPECT_TRUE(Default().GetNodePlayable(1));
    Default().ResetWinStreak();
    EXPECT_EQ(Default().m_currentNodeIndex, 1);
}

TEST_F(Story, OpponentsGetTheAbilityOfTheirNode) {
    auto taught = Make<DynamicAbilityGroup>();
    taught->m_ability = eCharacterAbility::HEALTH_REGEN;
    taught->m_abilityTrigger = eAbilityTriggerType::LOW_HEALTH;
    EpisodeNode& node = *Default().GetCurrentNode();
    auto isTaught = [&] {
        return bool(Contender(node.GetOpponent(0, 0)->m_characterDetails).GetAbilityByKey(taught->m_ability));
    };
    PlayedMap::SetFights(node);
    ASSERT_FALSE(isTaught());
    node.m_dynamicAbility.m_abilityGroupList = {taught};
    for (int visit : {1, 2}) {
        PlayedMap::SetFights(node);
        EXPECT_TRUE(isTaught()) << "at visit " << visit;
    }
}

TEST_F(Story, TheNodesTriggerReplacesThatOfAnAbilityTheRobotAlreadyHas) {
    // The robot has both abilities already: it gets the first one here, and every robot gains energy by taunting.
    for (eCharacterAbility id : {eCharacterAbility::HEALTH_REGEN, eCharacterAbility::ENERGY_GAIN_TAUNT}) {
        Ptr<CharacterDetails> robot = Default().GetCurrentNode()->GetOpponent(0, 0)->m_characterDetails->Copy();
        robot->m_SharedAbility1 = {.abilityName = eCharacterAbility::HEALTH_REGEN,
                                   .abilityTrigger = eAbilityTriggerType::BLOCK_SUCCESS};
        auto taught = Make<DynamicAbilityGroup>();
        taught->m_ability = id;
        taught->m_abilityTrigger = eAbilityTriggerType::CHARGE_SUCESS;
        robot->AddDynamicAbility(taught, true);
        Contender fighter(robot);
        const Ptr<AbilityBase>* ability = fighter.m_MyAbilities.Find(id);
        ASSERT_TRUE(ability) << NameOf(id);
        EXPECT_EQ((*ability)->m_eTriggerType, taught->m_abilityTrigger);
        EXPECT_EQ((*ability)->Probability(), 100);
    }
}

TEST_F(Story, TheStoryCanBePlayedWithoutEndOnEveryDifficulty) {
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

TEST_F(Story, SeasonsAreGeneratedAfterThoseThatTheDevelopersHaveOpened) {
    GameVariables changed = GameVariables::Shipped();
    changed.Run();
    for (int open : {2, 3}) {
        changed.StoryModeConfig.FixedSeasonCount = open;
        Begin();
        while (!Default().IsDynamicEpisodeGenerationStarted()) PlayEpisode(Default(), 0);
        EXPECT_EQ(Default().m_currentSeasonIndex, open);
        Restart();
        EXPECT_EQ(Default().m_currentSeasonIndex, open);
        EXPECT_TRUE(Default().IsDynamicEpisodeGenerationStarted());
    }
}

TEST_F(Story, EveryFightHasOpponentsThatStillExist) {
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

TEST_F(Story, AFightWithoutWrittenOpponentsGetsAsManyAsItsFormatNeeds) {
    using enum eFightType;
    for (auto [type, own, count] : {std::tuple(FIGHT_1v1, 1, 1),
                                    {FIGHT_TAG, 2, 2},
                                    {FIGHT_3v3_TAG, 3, 3},
                                    {FIGHT_2v2_MIX_TAG, 2, 2},
                                    {FIGHT_HANDICAP, 1, 2},
                                    {FIGHT_1v3_HANDICAP, 1, 3},
                                    {FIGHT_2v3_HANDICAP, 2, 3}}) {
        EpisodeNode node;
        node.m_nodeType = eNodeType::FIGHT_REWARD;
        node.m_nodeFightList = {Make<NodeFight>()};
        NodeFight& fight = *node.m_nodeFightList[0];
        fight.m_fightType = type;
        node.Init(eDifficulty::EASY);
        EXPECT_FALSE(fight.m_reward.m_ItemList.empty());
        std::set<eCharacterNames> robots;
        for (const auto& opponent : fight.m_opponentList) {
            robots.insert(opponent->m_eName);
            EXPECT_EQ(opponent->m_eRarityType, eRarity::STAR_1);
            EXPECT_GT(opponent->m_characterDetails->m_Health, 0);
        }
        EXPECT_EQ(robots.size(), std::size_t(count)) << NameOf(type);
        EXPECT_EQ(FightForm::GetFightPlayers(type, count), own) << NameOf(type);
    }
    GameVariables sent = GameVariables::Shipped();
    sent.Run();
    sent.StoryModeConfig.EpisodeConfig.DifficultyConfig.clear();  // the developers' file may lack these values
    NodeFight fight;
    fight.AddRandomOpponent(FIGHT_1v1, eDifficulty::EASY);
    EXPECT_EQ(fight.m_opponentList.size(), 1);
}

TEST_F(Story, ARestartContinuesWhereThePlayerStood) {
    PlayEpisode(Default(), 0);
    for (int episode = 0; episode < 16; ++episode) {
        Default().HandleStoryModeProgression();
        Default().AssignRandomRivalForNewSeason();
        for (auto& fight : Default().GetCurrentNode()->m_nodeFightList) fight->isForAll = true;
        std::string record = Default().Pack(-1), opponents = Opponents();
        Restart();
        for (auto& fight : Default().GetCurrentNode()->m_nodeFightList)
            EXPECT_EQ(fight->isForAll, Default().GetCurrentNode()->HasFight()) << episode;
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

TEST_F(Story, ReplaysOnSeveralDifficultiesAreRemembered) {
    manager->m_storyIndex = 0;
    auto& story = *progress->GetStoryModeData(0);
    for (int difficulty : {0, 1}) {
        story.m_currentSeasonIndex = story.m_currentEpisodeIndex = 0;
        PlayEpisode(story, difficulty);
        // Back to the first episode, which the player replays.
        story.m_currentSeasonIndex = story.m_currentEpisodeIndex = 0;
        story.m_currentDifficultyIndex = difficulty;
        story.ResetProgression();
    }
    int seen = story.GetDifficultyData(0, 0, 1)->NodesCaptured();
    Restart();
    StoryModeProgressionData& again = *progress->GetStoryModeData(0);
    EXPECT_TRUE(again.GetDifficultyRewardsClaimed(0, 0, 0));
    EXPECT_TRUE(again.GetDifficultyRewardsClaimed(0, 0, 1));
    EXPECT_EQ(again.GetDifficultyData(0, 0, 1)->NodesCaptured(), seen);
}

TEST_F(Story, AnUpdateOfTheStoryKeepsTheProgress) {
    for (int seasons : {2, 4}) {
        Begin();
        // Begins with an earlier version of the story, which has one season less or one more than the present version.
        if (seasons == 2) manager->m_defaultStory->m_seasons.pop_back();
        else manager->m_defaultStory->m_seasons.push_back(Make<SeasonData>(*manager->m_defaultStory->GetSeason(0)));
        progress->InitializeStoryMode();
        while (Default().m_currentSeasonIndex < seasons - 1 || Default().m_currentEpisodeIndex < 1)
            PlayEpisode(Default(), 0);
        Default().HandleStoryModeProgression();
        std::string opponents = Opponents();
        Restart();
        EXPECT_EQ(manager->m_defaultStory->Count(), std::max(seasons, 3));
        EXPECT_EQ(Default().m_currentSeasonIndex, seasons - 1);
        EXPECT_EQ(Default().m_currentEpisodeIndex, 1);
        EXPECT_TRUE(Default().GetNodePlayable(1));
        EXPECT_EQ(Opponents(), opponents);
        for (int episode = 0; episode < 8; ++episode) PlayEpisode(Default(), 0);
        EXPECT_GT(Default().m_currentSeasonIndex, seasons);
    }
}

TEST_F(Story, AnUnfinishedEpisodeContinuesAtItsNode) {
    manager->m_storyIndex = 0;
    StoryModeProgressionData& tour = *progress->m_storyModeExt[0];
    PlayEpisode(tour, 0);
    ASSERT_TRUE(tour.HandleStoryModeProgression());
    int node = tour.m_currentNodeIndex;
    ASSERT_GT(node, 0);
    tour.GetDifficultyData()->m_status = eStatus::ACTIVE;
    tour.SetOpponentHealthAfterFight(0, node, 0, 0, 5);  // the health that a lost fight has left the opponent
    const int left = tour.GetOpponentHealth(node, 0, 0);
    tour.EnterEpisode(0, 0);  // the player replays the first episode
    EXPECT_EQ(tour.m_currentNodeIndex, 0);
    PlayEpisode(tour, 0);
    EXPECT_EQ(tour.m_currentEpisodeIndex, 1);
    EXPECT_EQ(tour.m_currentNodeIndex, node);
    EXPECT_EQ(tour.GetOpponentHealth(node, 0, 0), left);
}

TEST_F(Story, AnUnfinishedEpisodeKeepsItsNodeAndItsPaidEntryAfterARestart) {
    for (bool hasWon : {true, false}) {  // whether the player has won the first fight of the unfinished episode
        Begin();
        manager->m_storyIndex = 0;
        StoryModeProgressionData& tour = *progress->m_storyModeExt[0];
        PlayEpisode(tour, 1);
        ASSERT_TRUE(!hasWon || tour.HandleStoryModeProgression());
        const int node = tour.m_currentNodeIndex;
        tour.GetDifficultyData()->m_status = eStatus::ACTIVE;
        tour.SetNodeActive(node);
        tour.SetOpponentHealthAfterFight(1, node, 0, 0, 15);
        tour.EnterEpisode(0, 0);
        tour.EnterDifficulty(0);
        Restart();
        manager->m_storyIndex = 0;
        StoryModeProgressionData& again = *progress->m_storyModeExt[0];
        again.EnterEpisode(0, 1);
        EXPECT_EQ(again.m_currentDifficultyIndex, 1);
        EXPECT_EQ(again.m_currentNodeIndex, node);
        EXPECT_TRUE(again.GetNodeActive(node));
        EXPECT_EQ(again.GetOpponentHealth(node, 0, 0), 15) << hasWon;
    }
}

// The player has left an episode, and is at a later node of another one. That node must not change how the first
// episode is restored.
TEST_F(Story, AnEpisodeWithoutBranchesIsRestoredAsItWasLeft) {
    auto map = EpisodeData::FromAsset("Season2_2");
    auto afterNewStart = [&](const EpisodeProgressionData& left, int nodeElsewhere) {
        EpisodeProgressionData found;
        found.InitFromSO(*map, eGameMode::STORY_MODE, 0);
        found.Load(left.Pack(0, eGameMode::STORY_MODE, nodeElsewhere), eGameMode::STORY_MODE, 0, *map);
        std::vector<eStatus> nodes;
        for (const auto& node : found.GetDifficulty(0)->m_nodes) nodes.push_back(node.m_status);
        return std::vector(nodes.begin(), nodes.begin() + 4);
    };
    using enum eStatus;
    EpisodeProgressionData episode;
    episode.InitFromSO(*map, eGameMode::STORY_MODE, 0);
    episode.m_status = UNLOCKED;
    EXPECT_EQ(afterNewStart(episode, 3), (std::vector{ACTIVE, LOCKED, LOCKED, LOCKED}));
    DifficultyProgressionData& way = *episode.GetDifficulty(0);
    way.m_nodes[0].m_status = COMPLETED, way.m_nodes[1].m_status = UNLOCKED;
    way.UpdateCurrentPath(0);
    EXPECT_EQ(afterNewStart(episode, 3), (std::vector{COMPLETED, UNLOCKED, LOCKED, LOCKED}));
}

TEST_F(Story, OpponentsKeepFullHealthInAnEpisodeThatWasOnlyOpened) {
    manager->m_storyIndex = 0;
    PlayEpisode(*progress->m_storyModeExt[0], 0);
    constexpr float Growth = 1.5f;
    auto isWhole = [&] {
        auto opponent = *manager->GetStory(0)->GetSeason(0)->GetEpisode(1)->GetNode(0, 1)->GetOpponent(0, 0);
        opponent.m_scaledStatMultiplier = opponent.m_statMultiplier * Growth;
        opponent.m_characterDetails.Reset();
        opponent.InitDetails();
        const auto& saved = progress->m_storyModeExt[0]->GetDifficultyData(0, 1, 0)->GetNode(1)->m_fightDataList.at(0);
        return saved.m_opponentDataList.at(0).m_health == opponent.m_health;
    };
    DifficultyProgressionData& seen = *progress->m_storyModeExt[0]->GetDifficultyData(0, 1, 0);
    seen.m_opponentMultiplier = Growth;
    seen.ResetOpponentData(*manager->GetStory(0)->GetSeason(0)->GetEpisode(1), 0, Growth);
    ASSERT_TRUE(isWhole());
    progress->m_storyModeExt[0]->EnterEpisode(0, 0);
    PlayEpisode(*progress->m_storyModeExt[0], 0);
    EXPECT_TRUE(isWhole()) << "after the previous episode was played again";
    Restart();
    EXPECT_TRUE(isWhole()) << "after a restart";
}

TEST_F(Story, SavedRewardsAreIgnoredIfTheMapHasAnotherNumberOfNodes) {
    auto map = EpisodeData::FromAsset("RustBelt1_1");
    EpisodeDifficulty& way = map->GetDifficulty(0);
    const std::string prize = way.m_difficultyReward.m_ItemList.at(0).Pack(), saved = map->Pack_ExtendedStory();
    const auto places = way.Nodes;
    for (int change : {0, 1, -1}) {
        way.Nodes = places;
        if (change > 0) way.Nodes.push_back(Make<EpisodeNode>(*places.back()));
        if (change < 0) way.Nodes.pop_back();
        map->Load_ExtendedStory(saved);
        ASSERT_FALSE(way.m_difficultyReward.m_ItemList.empty()) << change;
        EXPECT_EQ(way.m_difficultyReward.m_ItemList[0].Pack(), prize) << change;
    }
}

TEST_F(Story, AnUnfinishedSeasonContinuesAfterAReplayOfTheOneBefore) {
    manager->m_storyIndex = 0;
    StoryModeProgressionData& tour = *progress->m_storyModeExt[0];
    const int episodes = int(manager->GetStory(0)->GetSeason(0)->m_episodeData.size());
    for (int i = 0; i < episodes; ++i) PlayEpisode(tour, 0);
    ASSERT_EQ(tour.m_currentSeasonIndex, 1);
    ASSERT_TRUE(tour.HandleStoryModeProgression());
    const int node = tour.m_currentNodeIndex;
    tour.EnterEpisode(0, episodes - 1);  // the player replays the last episode of the first season
    PlayEpisode(tour, 0);
    EXPECT_EQ(tour.m_currentSeasonIndex, 1);
    EXPECT_EQ(tour.m_currentNodeIndex, node);
    EXPECT_TRUE(tour.GetNodePlayable(node));
}

TEST_F(Story, AReplayedEpisodeContinuesAfterARestart) {
    auto tour = [this]() -> StoryModeProgressionData& {
        manager->m_storyIndex = 0;
        return *progress->m_storyModeExt[0];
    };
    PlayEpisode(tour(), 0);
    tour().EnterEpisode(0, 0);
    tour().GetDifficultyData()->m_status = eStatus::ACTIVE;  // the entry is paid
    Restart();
    EXPECT_EQ(tour().GetDifficultyData()->m_status, eStatus::ACTIVE);
    ASSERT_TRUE(tour().HandleStoryModeProgression());
    const int node = tour().m_currentNodeIndex;
    Restart();
    EXPECT_EQ(tour().m_currentNodeIndex, node);
    EXPECT_TRUE(tour().GetNodePlayable(node));
    EXPECT_TRUE(tour().IsNodeBeaten(0));
    EXPECT_FALSE(tour().IsFinished(0, 0));
}

TEST_F(Story, OnlyTheTitleFightOfAFinishedDifficultyBecomesAnOrdinaryOne) {
    manager->m_storyIndex = 0;
    StoryModeProgressionData& tour = *progress->m_storyModeExt[0];
    auto hasTitle = [&](int difficulty) {
        const EpisodeData& first = *manager->GetStory(0)->GetSeason(0)->GetEpisode(0);
        return FightForm::GetFightTitle(
            first.GetDifficulty(difficulty).GetTitleNode(first.GetBranching())->m_nodeFightList.at(0)->m_fightType);
    };
    ASSERT_TRUE(hasTitle(0) && hasTitle(1));
    PlayEpisode(tour, 0);
    tour.EnterDifficulty(1);  // in the second episode
    tour.EnterEpisode(0, 0);
    EXPECT_TRUE(hasTitle(1)) << "the player has never won it";
    ASSERT_TRUE(tour.HandleStoryModeProgression());
    tour.ResetProgression();  // giving up leads back to the easiest difficulty
    EXPECT_EQ(tour.m_currentDifficultyIndex, 0);
    EXPECT_TRUE(tour.GetNodePlayable(0));
    EXPECT_FALSE(hasTitle(0));
    EXPECT_TRUE(hasTitle(1));
}

TEST_F(Story, TheMapsOfToursHaveNoPrizesForWeakRobotsOnceThePlayerIsStrong) {
    manager->m_storyIndex = 0;
    PlayerData player;
    auto fewestStars = [&] {
        int stars = Number(eRarity::MAX);
        const EpisodeDifficulty& map = manager->GetStory(0)->GetSeason(0)->GetEpisode(0)->GetDifficulty(0);
        for (const Reward* reward : {&map.m_difficultyReward, &map.m_completionReward})
            for (const RewardItem& item : reward->m_ItemList) {
                if (item.IsRobot()) stars = std::min(stars, item.m_subType2);
                if (item.m_ItemCategory == eItemCategory::OVERDRIVE_MATERIAL) stars = std::min(stars, item.m_subType1);
            }
        return stars;
    };
    player.m_XpLevels->m_CurrentXpLevel = 14;
    progress->m_storyModeExt[0]->FollowLevel();
    EXPECT_LT(fewestStars(), Number(eRarity::STAR_3));
    player.m_XpLevels->m_CurrentXpLevel = 15;
    progress->m_storyModeExt[0]->FollowLevel();
    EXPECT_EQ(fewestStars(), Number(eRarity::STAR_3));
}

// A save may contain whole maps, under other names and without the links between their nodes.
TEST_F(Story, ATourWhoseSaveContainsWholeMapsKeepsItsBranches) {
    auto tour = manager->GetStory(0);
    const std::string name = tour->GetSeason(0)->GetEpisode(0)->m_episodeName;
    SeasonDataList read;
    read.Load(
        engine::Replace(tour->Pack(progress->GetStoryModeData(0)->m_seasonProgressionData), name, name + "(Clone)"), 0);
    ASSERT_TRUE(read.GetSeason(0) && read.GetSeason(0)->GetEpisode(0));
    EXPECT_TRUE(read.GetSeason(0)->GetEpisode(0)->GetBranching());
    EXPECT_EQ(read.GetSeason(0)->GetEpisode(0)->m_episodeName, name);
}

// An episode or a whole tour may be missing from the catalogue for a while.
TEST_F(Story, ProgressInATourSurvivesMissingMaps) {
    manager->m_storyIndex = 0;
    StoryModeProgressionData& tour = *progress->m_storyModeExt[0];
    for (int episode = 0; episode < 3; ++episode) PlayEpisode(tour, 0);
    int won = manager->GetExtendedStoryFightsWon();
    ASSERT_GT(won, 5);
    for (bool isWhole : {false, true}) {
        engine::Json saved = progress->Pack();
        SeasonDataList& story = *manager->GetStory(0);
        if (isWhole) story.m_seasons.clear();
        else story.GetSeason(0)->GetEpisode(1)->m_difficulty.clear();
        progress.reset(), progress.emplace();
        progress->Load(saved);
        EXPECT_LT(manager->GetExtendedStoryFightsWon(), won);
        Restart();
        EXPECT_EQ(manager->GetExtendedStoryFightsWon(), won) << (isWhole ? "all" : "an episode");
    }
}

TEST_F(Story, ANewEpisodeOfATourIsUnlockedIfTheOneBeforeIsFinished) {
    manager->m_storyIndex = 0;
    // As in an earlier version, which lacked the last episode of the season.
    manager->GetStory(0)->GetSeason(0)->m_episodeData.pop_back();
    StoryModeProgressionData& tour = *progress->m_storyModeExt[0];
    tour.InitFromSO(0);
    const int gained = int(tour.GetSeasonData(0)->m_episodes.size());
    for (int episode = 0; episode < gained; ++episode) PlayEpisode(tour, 0);
    Restart();
    manager->CheckForNewExtStories();
    EXPECT_EQ(progress->GetStoryModeData(0)->GetEpisodeStatus(0, gained), eStatus::UNLOCKED);
}

TEST_F(Story, IfATourIsClosedThePlayerReturnsToTheDefaultStory) {
    progress->GetStoryModeData(1)->SetStatus(eStatus::UNLOCKED);
    manager->Play(1);
    PlayEpisode(*progress->GetStoryModeData(1), 0);
    const int won = manager->GetExtendedStoryFightsWon();
    ASSERT_GT(won, 0);
    GameVariables changed = GameVariables::Shipped();
    changed.Run();
    const int all = std::exchange(changed.StoryModeConfig.ExtStoryCount, 1);
    for (int start : {1, 2}) {
        Restart();
        manager->CheckForNewExtStories();
        EXPECT_EQ(progress->GetExtStoryCount(), 1) << start;
        EXPECT_EQ(StoryModeProgressionData::Current(), &Default()) << start;
    }
    changed.StoryModeConfig.ExtStoryCount = all;
    Restart();
    manager->CheckForNewExtStories();
    EXPECT_EQ(progress->GetExtStoryCount(), all);
    EXPECT_EQ(manager->GetExtendedStoryFightsWon(), won);
}

TEST_F(Story, TheChosenRivalIsMetOnlyInTheLastFight) {
    for (int season = 0; season < 6; ++season) {
        if (season > 0) {
            ASSERT_EQ(Default().m_currentRivalData.Choices.size(), 3);
            const std::string saved = Default().m_currentRivalData.Pack(-1);
            EXPECT_EQ(StoryModeRivalCacheData::Load(saved).Pack(-1), saved) << "the candidates' rewards are saved, too";
            for (const auto& episode : manager->m_defaultStory->GetSeason(season)->m_episodeData)
                for (const auto& node : episode->GetDifficulty(0).Nodes)
                    if (auto behindDoor = node->GetOpponent(1, 0);
                        behindDoor && !Default().IsDynamicEpisodeGenerationStarted())
                        Default().m_currentRivalData.Choices[1].ID = behindDoor->m_eName;
            const auto first = manager->m_defaultStory->GetSeason(season)->GetEpisode(0);
            if (season % 2 == 1 && !Default().IsDynamicEpisodeGenerationStarted())
                Default().m_currentRivalData.Choices[1].ID = first->GetNode(0, 0)->GetOpponent(0, 0)->m_eName;
            SquadInfo chosen = Default().GetRivalChoice(1);
            EXPECT_TRUE(Default().GetIsRivalID(chosen.ID));
            auto strengths = [&] {
                std::vector<float> all;
                for (const auto& episode : manager->m_defaultStory->GetSeason(season)->m_episodeData)
                    for (const auto& node : episode->GetDifficulty(0).Nodes)
                        for (auto& opponent : node->GetAllOpponentsList())
                            opponent->InitDetails(), all.push_back(opponent->m_characterDetails->m_CharRating);
                return all;
            };
            const std::vector<float> before = strengths();
            Default().AssignRivalForNewSeason(1);
            const std::vector<float> after = strengths();
            ASSERT_EQ(after.size(), before.size());
            for (std::size_t i = 0; i + 1 < after.size(); ++i)
                EXPECT_NEAR(after[i], before[i], 0.15f * before[i]) << "the rival's replacement is as strong";
            Default().AssignRivalForNewSeason(2);  // too late to change the rival
            EXPECT_EQ(Default().m_currentRivalCharacter, chosen.ID);
            int met = 0;
            for (const auto& episode : manager->m_defaultStory->GetSeason(season)->m_episodeData)
                for (const auto& node : episode->GetDifficulty(0).Nodes)
                    for (auto& opponent : node->GetAllOpponentsList()) met += opponent->m_eName == chosen.ID;
            if (!Default().IsDynamicEpisodeGenerationStarted()) {
                EXPECT_EQ(met, 1) << "the rival is met once, at the end";
            }
            if (season == 2) {  // in this season, the rival stood where the player chooses between two opponents
                const auto& doors = manager->m_defaultStory->GetSeason(season)->GetEpisode(1)->GetNode(0, 2);
                EXPECT_TRUE(doors->m_nodeFightList[0]->m_narrationNodeList.empty())
                    << "the hosts' lines were about both opponents";
            }
        }
        while (Default().m_currentEpisodeIndex + 1 < Default().m_currentSeasonLength) PlayEpisode(Default(), 0);
        auto map = Default().GetCurrentEpisode();
        auto last = map->GetDifficulty(0).Nodes.back()->m_nodeFightList[0];
        EXPECT_EQ(last->m_fightType, eFightType::FIGHT_1v1_TITLE);
        if (season > 0) {
            EXPECT_EQ(last->m_opponentList[0]->m_eName, Default().m_currentRivalCharacter);
        }
        PlayEpisode(Default(), 0);
    }
}

TEST_F(Story, ARivalThatIsOfferedTwiceGivesTheRewardOnBothCards) {
    while (Default().m_currentSeasonIndex < 1) PlayEpisode(Default(), 0);
    StoryModeRivalCacheData& rivals = Default().m_currentRivalData;
    rivals.Choices[1] = rivals.Choices[0];
    rivals.Rewards[0] = Reward({{eCharacterNames::Hopsy, eRarity::STAR_1, 7}});
    rivals.Rewards[1] = Reward({{eCharacterNames::Hopsy, eRarity::STAR_1, 9}});
    const Reward shown = *Default().GetRivalRewardForID(rivals.Choices[1].ID);
    Default().AssignRivalForNewSeason(1);
    const auto& given =
        manager->m_defaultStory->GetSeason(1)->m_episodeData.back()->GetDifficulty(0).m_difficultyReward.m_ItemList;
    EXPECT_EQ(std::ranges::count(given, shown.m_ItemList[0].m_quantity, &RewardItem::m_quantity), 1);
}

TEST_F(Story, InvalidMapsAreRefusedAndChangeNothing) {
    EpisodeData& map = *manager->m_defaultStory->GetSeason(0)->GetEpisode(1);
    std::string before = map.Pack();
    for (const char* text : {"~v2nonsense", "~v2999999999;2;", "~v2-5;2;x2;", "~v2"}) {
        EXPECT_FALSE(map.Load(text)) << text;
        EXPECT_EQ(map.Pack(), before) << text;
    }
    // The links of a map as text: "084;183;2" leads from node 0 to the nodes 1 and 2, and "85;" stands between two
    // links. After "86;" follow the positions of the nodes.
    const std::string places = "86;a83;083;084;b83;183;084;c83;283;084;d83;383;084;e83;483;0";
    auto read = [&](const std::string& ways) {
        map.m_nodeLinkData = "map81;" + ways + places;
        return map.LoadNodeLinkData();
    };
    ExpectError("can't branch");
    for (const char* ways : {"084;185;184;0", "084;7", "084;0", "084;-3", "184;285;284;385;384;1"}) {
        EXPECT_FALSE(read(ways)) << ways;
        EXPECT_FALSE(map.LoadNodeLinkData());  // the refused text was deleted, so that the error is logged only once
        for (const auto& node : map.GetDifficulty(0).Nodes) EXPECT_TRUE(node->m_childrenID.empty()) << ways;
    }
    ExpectError("can't lend");
    for (const char* lent : {"EASYinf1;0", "EASYinf1;0inf3;x", "0", "NEVERinf1;0inf3;1"}) {
        map.m_nodeInfluenceData = lent;
        EXPECT_FALSE(map.LoadNodeInfluenceData()) << lent;
    }
    map.m_nodeInfluenceData.clear();
    EXPECT_TRUE(read("084;183;285;184;385;284;385;384;4"));
    EXPECT_EQ(map.GetNode(0, 0)->m_childrenID, (std::vector{1, 2}));
    EXPECT_EQ(map.GetDifficulty(0).GetFightsFrom(0).most, 4) << "of five fights, because one of two branches closes";
    EXPECT_EQ(map.GetNode(1, 0)->m_childrenID, std::vector{1}) << "maps of other difficulties have no branches";
    EXPECT_TRUE(map.GetDifficulty(1).IsLastNode(int(map.GetDifficulty(1).Nodes.size()) - 1, true));
    map.GetNode(0, 0)->m_childrenID.push_back(3);
    EXPECT_EQ(map.GetDifficulty(0).GetFightsFrom(0).fewest, 3) << "the shortest path skips a fight";
    auto nodes = std::exchange(map.GetDifficulty(1).Nodes, {});  // not every map has all difficulties
    EXPECT_TRUE(read("084;183;285;184;385;384;4" + places + "82;"));
    EXPECT_EQ(map.GetNode(0, 0)->m_childrenID, (std::vector{1, 2}));
    EXPECT_TRUE(map.GetDifficulty(0).IsLastNode(2, true));
    EXPECT_TRUE(read("084;185;184;285;284;385;384;4" + places + "82;"));  // an event may replace the links
    EXPECT_EQ(map.GetNode(0, 0)->m_childrenID, std::vector{1});
    EXPECT_FALSE(map.GetDifficulty(0).IsLastNode(2, true));
}

TEST_F(Story, EmptyFieldsOfAMapKeepTheirDefaults) {
    EpisodeData map;
    map.m_traversalCost = 6;
    EpisodeDifficulty& way = map.GetDifficulty(0);
    ASSERT_TRUE(way.Load("03;03;3;3;03;3;3;3;3;3;3;"));
    EXPECT_EQ(map.GetEnergyInit(0), 6) << "an empty field doesn't make it free";
    EXPECT_EQ(way.m_entyCost_Override, -1);
    EXPECT_EQ(way.m_warningType, eMatchGenderWarningType::NONE);
    EXPECT_EQ(way.GetTargetDifficulty(eDifficulty::HARD), eDifficulty::HARD);
    EpisodeNode node;
    node.Load("04;04;4;4;4;");
    EXPECT_EQ(node.m_overridenTraversalCost, -1);
    way.m_traversalCost_Override = 0;
    EXPECT_EQ(map.GetEnergyInit(0), 0) << "0 makes it free";
    NodeFight fight;
    fight.Load("08; NoDQ 8;");
    EXPECT_EQ(fight.m_matchType, eMatchType::NoDQ) << "the text may contain the name";
    NodeProgressionData place;
    place.Load("000;200;00;1x;1.5x;1x;00;00;");
    const EnhancementData chosen = place.m_userChosenEnhancement;
    EXPECT_EQ(chosen, (EnhancementData{eEnhancementType::ENHANCE_ABIL_PARAM, 1.5f, eEnhancementPlayer::PLAYER}));
    for (const char* damaged : {"2x;1.2x;", "2x;?x;1x;", ""}) {
        place.Load(fmt::format("000;200;00;{}00;00;", damaged));
        EXPECT_EQ(place.m_userChosenEnhancement, chosen) << damaged;
    }
}

// Loads texts with random damage. After each of them, the story must still be playable.
TEST_F(Story, ADamagedStoryCanStillBePlayed) {
    AllowErrors("");
    for (int episode = 0; episode < 11; ++episode) PlayEpisode(Default(), 0);
    Default().HandleStoryModeProgression();
    const std::string story = manager->PackDefaultStory(), record = Default().Pack(-1);
    const std::string signs = ";0123456789-.^$#!abc";
    Random chance(17);
    auto spoil = [&](std::string text) {
        for (int i = chance.Range(1, 30); i > 0; --i)
            text[std::size_t(chance.Range(0, int(text.size())))] = chance.Pick(signs);
        if (chance.Chance(0.3f)) text.resize(std::size_t(chance.Range(0, int(text.size()))));
        if (chance.Chance(0.2f))
            text.insert(std::size_t(chance.Range(0, int(text.size()) + 1)), "99999999999999999999");
        return text;
    };
    for (int round = std::getenv("TEST_LONG") ? 20000 : 100; round > 0; --round) {
        progress.reset(), manager.reset();
        manager.emplace(), progress.emplace();
        manager->m_defaultStory->Load(chance.Chance(0.8f) ? spoil(story) : story, -1);
        progress->InitializeStoryMode();
        Default().Load(chance.Chance(0.8f) ? spoil(record) : record, -1);
        for (int step = 0; step < 12; ++step) Default().HandleStoryModeProgression();
        ASSERT_TRUE(Default().GetCurrentNode()) << round;
    }
}

TEST(StoryRewards, TheRewardOfAWonFightIsSaved) {
    std::int64_t cash = 0;
    int xp = 0;
    {
        PlayedSession first(true);
        cash = first.player.m_wallet->Cash();
        first.Story().HandleStoryModeProgression();
        EXPECT_GT(first.player.m_wallet->Cash(), cash);
        cash = first.player.m_wallet->Cash();
        xp = first.player.m_XpLevels->m_CurrentXp;
        EXPECT_GT(xp, 0);
    }
    PlayedSession next(false);
    EXPECT_EQ(next.player.m_wallet->Cash(), cash);
    EXPECT_EQ(next.player.m_XpLevels->m_CurrentXp, xp);
    EXPECT_EQ(next.Story().m_currentEpisodeIndex, 1);
    EXPECT_TRUE(next.Story().GetNodePlayable(0));
}

TEST(StoryRewards, AnExtendedStoryGivesItsOneTimeRewardsOnce) {
    PlayedSession game(true);
    game.stories.m_storyIndex = 0;
    StoryModeProgressionData& story = game.Story();
    // Gold in the rewards that were won since the last call; only one-time rewards contain gold.
    auto goldTold = [] {
        int gold = 0;
        for (const auto& told : std::exchange(RewardAnalyser::cachedRewards, {}))
            for (const RewardItem& item : told.Rewards)
                if (item.Matches({eCurrency::Gold, 1})) gold += item.m_quantity;
        return gold;
    };
    auto takeLastWay = [&] {
        for (int node = 0; node < story.GetDifficultyData()->NodesCount(); ++node)
            if (story.GetNodePlayable(node)) story.m_currentNodeIndex = node;
    };
    auto playAll = [&](int difficulty, bool otherWay = false) {
        for (int season = 0; season < 3; ++season)
            for (int episode = 0; episode < 3; ++episode) {
                auto choose = [&] {
                    story.m_currentSeasonIndex = season;
                    story.m_currentEpisodeIndex = episode;
                    story.m_currentDifficultyIndex = difficulty;
                };
                choose();
                while (story.HandleStoryModeProgression())
                    if (otherWay) takeLastWay();
                choose();
                story.ResetProgression();
            }
    };
    auto episodesOpened = [] {
        return std::ranges::count_if(RewardAnalyser::cachedRewards, [](const auto& told) {
            return told.Info.starts_with(Localize("k_UI_EPISODE_REWARD_INFO"));
        });
    };
    RewardAnalyser::cachedRewards.clear();  // removes the rewards that an earlier test has left
    playAll(0);
    EXPECT_EQ(episodesOpened(), 6);
    EXPECT_GT(goldTold(), 100);
    EXPECT_TRUE(story.m_CompletionRwdGiven);
    EXPECT_FALSE(story.m_Completion100RwdGiven);
    playAll(1);
    EXPECT_EQ(episodesOpened(), 0) << "the next episodes were open already";
    playAll(2);
    EXPECT_FALSE(story.m_Completion100RwdGiven) << "other paths haven't been seen yet";
    for (int difficulty : {0, 1, 2}) playAll(difficulty, true);
    EXPECT_TRUE(story.m_Completion100RwdGiven);
    goldTold();
    playAll(0);
    EXPECT_EQ(goldTold(), 0);
    EXPECT_EQ(story.m_currentWinStreak, story.m_highestWinStreak);
}

TEST(StoryRewards, AMapWithoutBranchesGivesTheFullCompletionRewardInTheSecondRun) {
    PlayedSession game(true);
    game.stories.m_storyIndex = 0;
    StoryModeProgressionData& story = game.Story();
    auto episode = story.GetCurrentEpisode();
    episode->m_IsBranchNode = false;
    for (EpisodeDifficulty& map : episode->m_difficulty)
        for (auto& node : map.Nodes) node->m_childrenID.clear(), node->m_parentID.clear();
    for (bool isGiven : {false, true, true}) {
        story.EnterEpisode(0, 0);
        while (story.HandleStoryModeProgression()) {
        }
        EXPECT_EQ(story.GetDifficultyCompleteRewardsClaimed(0, 0, 0), isGiven);
    }
}

// The last episode of a tour leads back to the first one of its season, where the opponents must have full health
// again.
TEST(StoryRewards, OpponentsHaveFullHealthAgainAfterTheLastEpisodeOfATour) {
    PlayedSession game(true);
    game.stories.m_storyIndex = 0;
    StoryModeProgressionData& story = game.Story();
    story.m_currentSeasonIndex = 2;
    for (int episode = 0; episode < 3; ++episode) {
        story.m_currentEpisodeIndex = episode;
        bool goesOn = true;
        while (goesOn) {
            story.SetOpponentHealthAfterFight(0, story.m_currentNodeIndex, 0, 0, 0);
            goesOn = story.HandleStoryModeProgression();
        }
    }
    EXPECT_EQ(story.m_currentEpisodeIndex, 0);
    EXPECT_TRUE(story.GetNodePlayable(0));
    EXPECT_FALSE(story.GetNodePlayable(1));
    EXPECT_GT(story.GetOpponentHealth(0, 0, 0), 100);
}

TEST(StoryRewards, UnfoughtOpponentsHaveFullHealthAfterTheyGrow) {
    PlayedSession game(true);
    game.player.AddedCharactersToOwnedList(eCharacterNames::UNIT_K7R, eRarity::STAR_4, 1);
    StoryModeProgressionData& story = game.Story();
    story.m_currentEpisodeIndex = 1;
    auto inTheRing = [&] {
        auto opponent = story.GetCurrentNode()->GetOpponent(0, 0);
        opponent->m_scaledStatMultiplier = opponent->m_statMultiplier * story.OpponentMultiplier();
        opponent->InitDetails();
        return int(std::ceil(opponent->m_characterDetails->m_Health));
    };
    EXPECT_GT(story.OpponentMultiplier(), 1) << "opponents follow the player's best robot";
    EXPECT_EQ(story.GetOpponentHealth(0, 0, 0), inTheRing());
    story.SetOpponentHealthAfterFight(0, 0, 0, 0, 100);
    story.ResetProgression();
    story.m_currentEpisodeIndex = 1;
    EXPECT_EQ(story.GetOpponentHealth(0, 0, 0), inTheRing()) << "after leaving the episode";
}

TEST(StoryRewards, NoOpponentIsWeakerOnAHarderDifficulty) {
    PlayedSession game(true);
    game.player.AddedCharactersToOwnedList(eCharacterNames::UNIT_K7R, eRarity::STAR_4, 1);
    StoryModeProgressionData& story = game.Story();
    auto season = StoryModeManager::Instance().GetStory(-1)->GetSeason(story.m_currentSeasonIndex);
    for (int index = 0; auto episode = season->GetEpisode(index); ++index) {
        auto ratingAt = [&](int difficulty, std::size_t node) {
            float strongest = 0;
            for (const auto& opponent : episode->GetDifficulty(difficulty).Nodes[node]->GetAllOpponentsList()) {
                opponent->m_scaledStatMultiplier =
                    opponent->m_statMultiplier *
                    story.OpponentMultiplierAt(story.m_currentSeasonIndex, index, difficulty);
                opponent->InitDetails();
                strongest = std::max(strongest, opponent->m_characterDetails->m_CharRating);
            }
            return strongest;
        };
        for (std::size_t node = 0; node < episode->GetDifficulty(0).Nodes.size(); ++node)
            for (int difficulty = 1; episode->IsDifficultyValid(difficulty); ++difficulty)
                EXPECT_GE(ratingAt(difficulty, node) + 1, ratingAt(difficulty - 1, node))
                    << "episode " << index << ", fight " << node << " on " << difficulty;
    }
}

// In an episode that is open, the opponents don't grow when the player gets a new robot, at any difficulty. So the new
// robot makes these fights easier.
TEST(StoryRewards, AnEpisodeKeepsTheStrengthThatItsOpponentsHadWhenItOpened) {
    PlayedSession game(true);
    StoryModeProgressionData& story = game.Story();
    while (story.m_currentEpisodeIndex == 0) story.HandleStoryModeProgression();
    auto at = [&](int difficulty) { return story.OpponentMultiplierAt(0, 1, difficulty); };
    const std::array settled{at(0), at(1), at(2)};
    game.player.AddedCharactersToOwnedList(eCharacterNames::UNIT_K7R, eRarity::STAR_4, 1);
    EXPECT_EQ((std::array{at(0), at(1), at(2)}), settled);
}

TEST(StoryRewards, OpponentsAdaptToANewRobotStepByStep) {
    PlayedSession game(true);
    StoryModeProgressionData& story = game.Story();
    auto ideal = [&] { return float(story.GetCurrentEpisode()->GetIdealRating(0, story.OpponentMultiplier(0))); };
    while (story.m_currentEpisodeIndex == 0) story.HandleStoryModeProgression();
    float before = ideal();
    game.player.AddedCharactersToOwnedList(eCharacterNames::UNIT_K7R, eRarity::STAR_4, 1);
    for (int episode = 2; episode < 4; ++episode) {
        while (story.m_currentEpisodeIndex < episode) story.HandleStoryModeProgression();
        float now = ideal();
        EXPECT_GT(now, 1.1f * before) << "episode " << episode;
        EXPECT_LT(now, 2.5f * before) << "episode " << episode;
        before = now;
    }
}

// In this test, the player upgrades no robot.
TEST(StoryRewards, NoWrittenEpisodeAsksForTwiceTheRatingOfTheOneBefore) {
    PlayedSession game(true);
    StoryModeProgressionData& story = game.Story();
    auto ideal = [&] { return float(story.GetCurrentEpisode()->GetIdealRating(0, story.OpponentMultiplier(0))); };
    while (story.m_currentEpisodeIndex == 0) story.HandleStoryModeProgression();
    for (float before = ideal(), now = 0; !story.IsDynamicEpisodeGenerationStarted(); before = now) {
        while (story.HandleStoryModeProgression()) {
        }
        now = ideal();
        EXPECT_LT(now, 2 * before) << "season " << story.m_currentSeasonIndex << ", " << story.m_currentEpisodeIndex;
    }
}

// A player who has only played the story is still at a low level when he reaches the first generated season.
TEST(StoryRewards, TheFirstGeneratedSeasonGivesNoLessCashThanTheLastWrittenOne) {
    PlayedSession game(true);
    StoryModeProgressionData& story = game.Story();
    auto cash = [](const Reward& reward) {
        int sum = 0;
        for (const RewardItem& item : reward.m_ItemList)
            if (item.IsMoney(eCurrency::Cash)) sum += item.m_quantity;
        return sum;
    };
    // Least cash at each difficulty: for a fight, for a node with only a reward, from a belt, and for finishing the
    // difficulty.
    std::map<int, std::array<int, 4>> paid;
    constexpr float Varies = 1.05f / 0.95f;  // each sum is drawn from 95 to 105 % of its usual size
    while (story.m_currentSeasonIndex < 5) {
        const EpisodeData& episode = *story.GetCurrentEpisode();
        for (int way = 0; way < 3 && episode.IsDifficultyValid(way); ++way) {
            std::array now{9999, 9999, 9999, cash(episode.GetDifficulty(way).m_difficultyReward)};
            for (const auto& node : episode.GetDifficulty(way).Nodes) {
                if (node->m_nodeType == eNodeType::REWARD_ONLY) now[1] = std::min(now[1], cash(node->m_nodeReward));
                for (const auto& fight : node->m_nodeFightList) {
                    now[0] = std::min(now[0], cash(fight->m_reward));
                    now[2] = std::min(now[2], cash(fight->m_beltBonusReward));
                }
            }
            for (std::size_t i = 0; story.IsDynamicEpisodeGenerationStarted() && i < now.size(); ++i)
                EXPECT_GE(float(now[i]) * Varies, float(paid[way][i]))
                    << "on " << way << ", " << i << ", level " << AccountLevel::OfPlayer();
            if (!story.IsDynamicEpisodeGenerationStarted()) paid[way] = now;
        }
        while (story.HandleStoryModeProgression()) {
        }
    }
}

TEST(StoryRewards, AHarderDifficultyGivesAtLeastTheRewardsOfAnEasierOne) {
    PlayedSession game(true);
    auto story = StoryModeManager::Instance().GetStory(-1);
    for (int season = 0; season < story->Count(); ++season)
        for (int index = 0; auto episode = story->GetSeason(season)->GetEpisode(index); ++index)
            for (int difficulty = 1; episode->IsDifficultyValid(difficulty); ++difficulty)
                for (const RewardItem& item : episode->GetDifficulty(difficulty - 1).m_difficultyReward.m_ItemList) {
                    auto isMore = [&](auto& other) {
                        return std::tie(other.m_ItemCategory, other.m_subType1, other.m_subType2) ==
                                   std::tie(item.m_ItemCategory, item.m_subType1, item.m_subType2) &&
                               other.m_quantity >= item.m_quantity;
                    };
                    EXPECT_TRUE(
                        std::ranges::any_of(episode->GetDifficulty(difficulty).m_difficultyReward.m_ItemList, isMore))
                        << episode->m_episodeName << " on " << difficulty << " lacks " << item.m_quantity << " of "
                        << NameOf(item.m_ItemCategory) << " " << item.m_subType1;
                }
}

TEST(StoryRewards, ABeltMultipliesTheRewardsOfFights) {
    GameClock::SetTest(1000000);
    PlayedSession game(true);
    for (int episode = 0; episode < 2; ++episode)  // the second episode ends with a title fight
        while (game.Story().HandleStoryModeProgression()) {
        }
    EXPECT_TRUE(game.player.m_bWorldChampionshipBeltWon);
    float multiplier = game.Story().GetActiveBeltMultiplier();
    EXPECT_GT(multiplier, 1);
    auto cash = [&] { return game.player.m_wallet->Cash(); };
    std::int64_t promised = 0, before = cash();
    for (const RewardItem& item : game.Story().PrizeWithBelt(*game.Story().GetCurrentNode()->m_nodeFightList[0]))
        if (item.m_ItemCategory == eItemCategory::CURRENCY && item.m_subType1 == Number(eCurrency::Cash))
            promised += item.m_quantity;
    game.Story().HandleStoryModeProgression();
    EXPECT_EQ(cash() - before, promised) << "including the belt's own reward";
    GameClock::SetTest(1000000 + 10 * 24 * 3600);
    EXPECT_EQ(game.Story().GetActiveBeltMultiplier(), 1);
    GameClock::SetTest(0);
}

namespace {

// What the player sees of a tour's episode.
struct Seen {
    std::string fights, rewards;
    float rating = 0;
    std::size_t lines = 0;  // lines of dialogue before the last fight

    explicit Seen(const EpisodeData& episode) : fights(NameOf(episode.m_arenaType)) {
        const auto& nodes = episode.GetDifficulty(0).Nodes;
        for (const auto& node : nodes)
            for (const auto& fight : node->m_nodeFightList) {
                if (node != nodes.back()) lines += fight->m_narrationNodeList.size();
                fights += fmt::format("\n{}", NameOf(fight->m_matchType));
                for (const RewardItem& item : fight->m_reward.m_ItemList) rewards += item.Pack() + " ";
                for (const auto& robot : fight->m_opponentList) {
                    fights += fmt::format(" {} {}.{}", NameOf(robot->m_eName), robot->m_rank, robot->m_level);
                    rating += robot->MakeDetails()->m_CharRating;
                }
            }
    }
};

}  // namespace

TEST(StoryRewards, AReplayedEpisodeHasOtherFightsWhichSurviveARestart) {
    std::vector<std::string> runs;
    for (int run = 0; run < 4; ++run) {
        PlayedSession game(run == 0);
        game.stories.m_storyIndex = 0;
        StoryModeProgressionData& story = game.Story();
        auto look = [&story] {
            story.m_currentSeasonIndex = story.m_currentEpisodeIndex = 0;
            return Seen(*story.GetCurrentEpisode());
        };
        Seen before = look();
        if (run == 0) runs.push_back(before.fights);
        EXPECT_EQ(before.fights, runs.back()) << "a restart changes nothing";
        EXPECT_EQ(before.lines > 0, run == 0) << "the dialogue is about the first run's opponents";
        while (story.HandleStoryModeProgression()) {
        }
        EXPECT_EQ(look().fights, before.fights) << "the map still shows the beaten opponents";
        story.ResetProgression();
        Seen after = look();
        EXPECT_EQ(std::ranges::count(runs, after.fights), 0) << after.fights;
        EXPECT_EQ(after.rewards, before.rewards);
        EXPECT_EQ(after.lines, 0);
        EXPECT_NEAR(after.rating / before.rating, 1, 0.1f);
        runs.push_back(after.fights);
    }
}

TEST(StoryRewards, RewardsOfATourAdaptToThePlayersLevel) {
    std::string before;
    auto prizes = [](const PlayedSession& game) {
        std::string all;
        for (auto& node : game.stories.GetStory(0)->GetSeason(0)->GetEpisode(0)->GetDifficulty(0).Nodes)
            for (const Reward* reward :
                 {&node->m_nodeReward,
                  node->m_nodeFightList.empty() ? &node->m_nodeReward : &node->m_nodeFightList.front()->m_reward})
                for (const RewardItem& item : reward->m_ItemList) all += item.Pack() + " ";
        return all;
    };
    for (auto [level, isRisen] : {std::pair(5, true), {5, false}, {36, true}, {36, false}}) {
        {
            PlayedSession game(before.empty());
            game.player.m_XpLevels->m_CurrentXpLevel = level;
        }
        PlayedSession game(false);
        ASSERT_EQ(game.player.m_XpLevels->m_CurrentXpLevel, level);
        EXPECT_EQ(prizes(game) != before, isRisen) << level;
        before = prizes(game);
    }
}

// Runs real fights, and checks what they change in the story.
TEST(StoryRewards, TheStoryAdvancesOnlyWhenTheFightIsWon) {
    Random::Game.Seed(3);
    PlayedSession game(true);
    game.player.AddedCharactersToOwnedList(eCharacterNames::UNIT_K7R, eRarity::STAR_1, 1);
    auto mine = game.player.GetOwnedCharacterDetails(eCharacterNames::UNIT_K7R, eRarity::STAR_1);
    game.player.m_teamSystem->m_storyModeTeam.SetCharacterForSlot(mine, 0);
    auto fightAgainst = [&](float strength) {
        EpisodeNode& node = *game.Story().GetCurrentNode();
        node.GetOpponent(0, 0)->m_statMultiplier = strength;
        PlayedMap::SetFights(node);
        FightSetup setup;
        setup.mode = eGameMode::STORY_MODE;
        HeadlessFight ring({mine}, node.m_nodeFightList[0]->m_fight->GetAllOpponents(), setup, {});
        return ring.Run(240) && ring.PlayerWon();
    };
    EXPECT_FALSE(fightAgainst(20));
    EXPECT_EQ(mine->CurrentHealth(), mine->m_Health);  // before the lesson on repairs, robots keep their health
    for (eTutorial step : {eTutorial::GAMEPLAY_3, eTutorial::UPGRADE_1})
        game.progress.m_tutorial->SetTutorialComplete(step);
    EXPECT_FALSE(fightAgainst(20));
    EXPECT_EQ(mine->CurrentHealth(), 0);
    game.player.m_teamSystem->m_storyModeTeam.ResetCharacters(eGameMode::STORY_MODE);
    EXPECT_EQ(game.Story().m_currentEpisodeIndex, 0);
    EXPECT_EQ(game.Story().m_currentLosingStreak, 2);
    mine->SetCurrentHealth(mine->m_Health * 0.6f);
    auto hurt = [&](eCharacterNames name, eGameMode engagedIn) {
        game.player.AddedCharactersToOwnedList(name, eRarity::STAR_1, 1);
        auto robot = game.player.GetOwnedCharacterDetails(name, eRarity::STAR_1);
        robot->SetHealthFactor(0.1f, eGameMode::STORY_MODE);
        game.player.m_teamSystem->GetTeam(engagedIn)->SetCharactersForSlots(engagedIn, {robot->Info()}, "");
        return robot;
    };
    auto atEvent = hurt(eCharacterNames::Hopsy, eGameMode::PVE_EVENT);
    auto atRival = hurt(eCharacterNames::Tavro, eGameMode::PVP_RIVAL);
    RewardAnalyser::ClearQueues();
    EXPECT_TRUE(fightAgainst(0.3f));
    EXPECT_EQ(game.Story().m_currentEpisodeIndex, 1);
    EXPECT_EQ(game.Story().m_currentWinStreak, 1);
    EXPECT_EQ(mine->CurrentHealth(), mine->m_Health) << "the end of the episode repairs robots";
    EXPECT_EQ(atEvent->HealthFactor(eGameMode::STORY_MODE), 1) << "even a robot that is in an event now";
    EXPECT_NEAR(atRival->HealthFactor(eGameMode::PVP_RIVAL), 0.1f, 0.001f) << "the run against the rival continues";
    ASSERT_FALSE(RewardAnalyser::cachedRewards.empty());
    EXPECT_TRUE(RewardAnalyser::cachedRewards[0].Info.ends_with(Localize("k_UI_ROBOTS_WHOLE")));
}

TEST(StorySeasons, AnUnreadableNumberInAMapKeepsItsDefault) {
    TextRecord::Fields text("7;;none;2;", ";");
    int read[] = {-1, -1, 13, -1, 5};
    for (int& field : read) text(field);
    EXPECT_EQ(std::vector(std::begin(read), std::end(read)), (std::vector{7, -1, 13, 2, 5}));
}

// The player's level unlocks the templates with which generated seasons begin.
TEST(StorySeasons, AGeneratedSeasonBeginsWithTheNewestOpeningTemplateOfThePlayersLevel) {
    Random::Game.Seed(1);
    PlayedSession game(true);
    StoryModeProgressionData& story = game.Story();
    auto nextSeason = [&](int level) {
        for (int season = story.m_currentSeasonIndex; season == story.m_currentSeasonIndex;) {
            game.player.m_XpLevels->m_CurrentXpLevel = level;
            story.HandleStoryModeProgression();
        }
        return story.GetCurrentEpisode()->m_episodeName;
    };
    while (story.m_currentSeasonIndex < 2) nextSeason(6);
    EXPECT_EQ(nextSeason(6), "Template_06");
    EXPECT_EQ(nextSeason(16), "Template_12");
    EXPECT_NE(nextSeason(16), "Template_12");  // not twice in a row
    std::set<std::string> met;
    // At least 25 seasons, and more until seven different templates have been drawn.
    for (int season = 0; season < 25 || (met.size() < 7 && season < 500); ++season) {
        met.insert(nextSeason(40));
        EXPECT_GT(story.GetCurrentEpisode()->m_arenaType, eArenaType::NONE);
        for (const auto& node : story.GetCurrentEpisode()->GetDifficulty(3).Nodes)
            for (const auto& fight : node->m_nodeFightList) {
                int opponents = FightForm::GetFightTag3v3(fight->m_fightType) ? 3
                                : FightForm::GetFightTag(fight->m_fightType)  ? 2
                                                                              : 1;
                EXPECT_EQ(int(fight->m_opponentList.size()), opponents) << story.GetCurrentEpisode()->m_episodeName;
                auto lent = fight->MakeLentRobot();
                EXPECT_TRUE(!lent || lent->m_eNames == fight->m_surpriseID);
            }
    }
    EXPECT_GT(met.size(), 6u);
}

TEST(StorySeasons, TheRivalsRewardIsAnnouncedOnlyIfTheRivalWasMet) {
    PlayedSession game(true);
    StoryModeProgressionData& story = game.Story();
    while (!story.IsDynamicEpisodeGenerationStarted()) story.HandleStoryModeProgression();
    story.AssignRivalForNewSeason(1);
    for (bool isMet : {false, true}) {
        // In a season with a single episode, which the developers' rules allow, the player doesn't meet the rival.
        if (!isMet) story.m_currentSeasonLength = 1;
        RewardAnalyser::cachedRewards.clear();
        for (int season = story.m_currentSeasonIndex; season == story.m_currentSeasonIndex;)
            story.HandleStoryModeProgression();
        const std::string beaten = Localize("k_STORY_RIVAL_BEATEN");
        EXPECT_EQ(std::ranges::count(RewardAnalyser::cachedRewards, beaten, &CachedReward::Info), isMet);
    }
}

// The save doesn't keep the maps of past seasons, but it keeps which templates they used.
TEST(StorySeasons, ATemplateIsNotRepeatedInTheNextSeasons) {
    std::optional<PlayedSession> game(std::in_place, true);
    std::map<std::string, int> seen;  // template, and the last season that used it
    for (int episode = 0; episode < 50; ++episode) {
        game->player.m_XpLevels->m_CurrentXpLevel = 66;
        StoryModeProgressionData& story = game->Story();
        while (story.HandleStoryModeProgression()) {
        }
        if (story.IsDynamicEpisodeGenerationStarted()) {
            const std::string& name = story.GetCurrentEpisode()->m_episodeName;
            EXPECT_TRUE(!seen.contains(name) || story.m_currentSeasonIndex > seen[name] + 2) << name;
            seen[name] = story.m_currentSeasonIndex;
        }
        game.reset(), game.emplace(false);
    }
    EXPECT_GT(seen.size(), 18u) << "all templates are used";
}

TEST(StorySeasons, OpponentsOutgrowAPlayerWhoNeverUpgradesRobots) {
    Random::Game.Seed(1);
    PlayedSession game(true);
    auto strongest = [&](int level) {
        game.player.m_XpLevels->m_CurrentXpLevel = level;
        float rating = 0;
        for (auto& robot :
             game.Story().GenerateEpisodeUsingTemplate(false, false)->GetDifficulty(0).GetAllOpponentsForRating())
            rating = std::max(rating, robot->m_CharRating);
        return rating;
    };
    game.player.AddedCharactersToOwnedList(eCharacterNames::UNIT_K7R, eRarity::STAR_1, 1);
    game.player.CalculateTopCharactersAverage();
    EXPECT_LT(strongest(4), 2 * game.player.m_averageRatingTopChars + 100);
    EXPECT_GT(strongest(20), 1000);
}

// A player who has one strong robot early must still meet strong opponents in the written seasons.
TEST(StorySeasons, WrittenOpponentsGetStrongerWithThePlayersFirstStrongRobot) {
    PlayedSession game(true);
    StoryModeProgressionData& story = game.Story();
    game.player.AddedCharactersToOwnedList(eCharacterNames::UNIT_K7R, eRarity::STAR_1, 1);
    float& rating = game.player.GetOwnedCharacterDetails(eCharacterNames::UNIT_K7R, eRarity::STAR_1)->m_CharRating;
    auto strongest = [&] {
        const EpisodeDifficulty& map = story.GetCurrentEpisode()->GetDifficulty(0);
        for (const auto& node : map.Nodes) PlayedMap::SetFights(*node);
        float most = 0;
        for (auto& robot : map.GetAllOpponents()) most = std::max(most, robot->m_CharRating);
        return most;
    };
    rating = 2000;
    float first = strongest();
    EXPECT_NEAR(first, 0.7f * rating, 2);
    // An episode that was opened keeps its opponents, whatever the player wins meanwhile. The opponents of the next
    // episode get stronger.
    rating = 3000;
    EXPECT_EQ(strongest(), first);
    for (int episode = story.m_currentEpisodeIndex; episode == story.m_currentEpisodeIndex;)
        story.HandleStoryModeProgression();
    float sum = 0;
    for (const auto& robot : game.player.GetTopCharacters(3)) sum += robot->m_CharRating;
    EXPECT_NEAR(strongest(), sum / 3, 2) << "the easiest of several difficulties follows the average of the best three";
}

TEST(StorySeasons, SeasonsOfToursWaitForThePlayersLevel) {
    PlayedSession game(true);
    game.stories.m_storyIndex = 1;
    StoryModeProgressionData& tour = game.Story();
    int level = game.stories.LevelOf(1, 1);
    ASSERT_GT(level, game.stories.LevelOf(1, 0));
    for (int i = 0; i < 200 && tour.GetSeasonStatus(0) != eStatus::COMPLETED; ++i) {
        game.player.m_XpLevels->m_CurrentXpLevel = 1;
        tour.HandleStoryModeProgression();
    }
    EXPECT_EQ(tour.GetSeasonStatus(1), eStatus::LOCKED);
    EXPECT_EQ(tour.m_currentSeasonIndex, 0);
    EXPECT_EQ(std::exchange(RewardAnalyser::cachedRewards, {}).back().Info, Localize("k_STORY_NEXT_SEASON_AT", level));
    game.stories.LeaveFinishedTour();
    EXPECT_FALSE(game.stories.IsExtendedStory()) << "the default story never ends";
    game.player.m_XpLevels->m_CurrentXpLevel = level;
    game.stories.UnlockNewStoryCheck();
    EXPECT_EQ(tour.GetSeasonStatus(1), eStatus::UNLOCKED);
    EXPECT_EQ(tour.m_currentSeasonIndex, 1) << "the player continues there";
}

TEST(StorySeasons, TheNextTourOpensWhateverDifficultyWasPlayed) {
    PlayedSession game(true);
    game.stories.m_storyIndex = 0;
    StoryModeProgressionData& tour = game.Story();
    game.player.m_XpLevels->m_CurrentXpLevel = 1;
    tour.HandleStoryModeProgression();
    EXPECT_GT(tour.Completion(), 0) << "from the first fight on";
    while (!tour.m_CompletionRwdGiven) {
        tour.m_currentDifficultyIndex = 1;
        tour.HandleStoryModeProgression();
    }
    EXPECT_EQ(StoryModeProgressionData::Of(1)->m_status, eStatus::LOCKED);
    game.player.m_XpLevels->m_CurrentXpLevel = game.stories.LevelOf(1, 0);
    game.stories.UnlockNewStoryCheck();
    EXPECT_EQ(StoryModeProgressionData::Of(1)->m_status, eStatus::UNLOCKED);
}

TEST(StorySeasons, AHarderDifficultyRecommendsAStrongerTeam) {
    Random::Game.Seed(1);
    PlayedSession game(true);
    for (int level : {20, 40, 60, 80, 100}) {  // at level 100, no robots stronger than the player's exist
        game.player.m_XpLevels->m_CurrentXpLevel = level;
        if (level == 100)
            // As if the player's best robots were the strongest in the game.
            game.player.m_averageRatingTopChars = CharMasterCollection::Instance().StrongestRating();
        auto episode = game.Story().GenerateEpisodeUsingTemplate(false, false);
        for (int difficulty = 1; episode->IsDifficultyValid(difficulty); ++difficulty) {
            EXPECT_GT(episode->GetIdealRating(difficulty, 1), episode->GetIdealRating(difficulty - 1, 1)) << level;
        }
    }
}

TEST(StorySeasons, AHarderDifficultyGivesNoLesserRobot) {
    Random::Game.Seed(1);
    PlayedSession game(true);
    auto stars = [](const EpisodeDifficulty& map) {
        int most = 0;
        for (const RewardItem& item : map.m_difficultyReward.m_ItemList)
            if (item.IsRobot()) most = std::max(most, item.m_subType2);
        return most;
    };
    std::set<int> found;
    for (int i = 0; i < 80; ++i) {
        game.player.m_XpLevels->m_CurrentXpLevel = i;
        auto episode = game.Story().GenerateEpisodeUsingTemplate(false, false);
        found.insert(stars(episode->GetDifficulty(0)));
        for (int difficulty = 1; episode->IsDifficultyValid(difficulty); ++difficulty)
            EXPECT_GE(stars(episode->GetDifficulty(difficulty)), stars(episode->GetDifficulty(difficulty - 1))) << i;
    }
    EXPECT_GT(found.size(), 3u);
}

TEST(StorySeasons, TheRecommendedRatingIsWithinReachOfTheStrongestRobots) {
    Random::Game.Seed(1);
    PlayedSession game(true);
    for (int level : {30, 50, 80}) {
        game.player.m_XpLevels->m_CurrentXpLevel = level;
        auto places = float(game.player.m_teamSystem->GetTeam(eGameMode::STORY_MODE)->GetUnlockedSlotCount());
        auto episode = game.Story().GenerateEpisodeUsingTemplate(false, false);
        for (int difficulty = 0; episode->IsDifficultyValid(difficulty); ++difficulty)
            EXPECT_LE(float(episode->GetIdealRating(difficulty, 1)),
                      1.6f * places * episode->GetDifficulty(difficulty).GetWrittenRating())
                << level << " " << difficulty;
    }
}

TEST(StorySeasons, TheLastOpponentIsNotMuchWeakerThanThoseBefore) {
    Random::Game.Seed(1);
    PlayedSession game(true);
    game.player.m_XpLevels->m_CurrentXpLevel = 66;
    auto strongest = [](const EpisodeNode& node) {
        float rating = 0;
        for (const auto& opponent : node.GetAllOpponentsList())
            rating = std::max(rating, opponent->m_characterDetails->m_CharRating);
        return rating;
    };
    for (int i = 0; i < 200; ++i) {
        auto episode = game.Story().GenerateEpisodeUsingTemplate(false, false);
        for (int difficulty = 0; episode->IsDifficultyValid(difficulty); ++difficulty) {
            const EpisodeDifficulty& map = episode->GetDifficulty(difficulty);
            float before = 0;
            for (const auto& node : map.Nodes) before = std::max(before, strongest(*node));
            EXPECT_GE(strongest(*map.GetLastFight()), 0.9f * before) << episode->m_episodeName << " " << difficulty;
        }
    }
}

TEST(StorySeasons, ANodeWithoutAFightCostsNoEnergy) {
    Random::Game.Seed(1);
    PlayedSession game(true);
    int places = 0;
    for (int i = 0; i < 100; ++i) {
        auto episode = game.Story().GenerateEpisodeUsingTemplate(false, false);
        const auto& nodes = episode->GetDifficulty(0).Nodes;
        for (int node = 0; node < std::ssize(nodes); ++node) {
            if (nodes[std::size_t(node)]->m_nodeType != eNodeType::REWARD_ONLY) continue;
            EXPECT_EQ(episode->GetEnergy(0, node), 0) << episode->m_episodeName;
            ++places;
        }
    }
    EXPECT_GT(places, 10);
}

// Also checks that more than three quarters of the fights have some dialogue.
TEST(StorySeasons, HostsDoNotRepeatTheirLinesInAnEpisode) {
    Random::Game.Seed(1);
    PlayedSession game(true);
    game.player.m_XpLevels->m_CurrentXpLevel = 60;
    int silent = 0, fights = 0;
    for (int i = 0; i < 60; ++i) {
        auto episode = game.Story().GenerateEpisodeUsingTemplate(i % 4 == 3, i % 4 == 0);
        std::set<std::string> said;
        for (const auto& node : episode->GetDifficulty(0).Nodes)
            for (const auto& fight : node->m_nodeFightList) {
                ++fights;
                silent += fight->m_narrationNodeList.empty();
                for (const NarrationNode& line : fight->m_narrationNodeList) {
                    std::string text =
                        fmt::format("{} {} {} {}", NameOf(line.m_speakerType), Number(line.m_messageType),
                                    NameOf(fight->m_fightType), NameOf(fight->m_matchType));
                    EXPECT_TRUE(node->m_id == 0 || said.insert(text).second) << text;
                }
            }
    }
    EXPECT_LT(silent, fights / 4);
}

// The player can't upgrade a lent robot, so its opponent keeps the written strength.
TEST(StorySeasons, ALentRobotMeetsAnOpponentOfItsOwnStrength) {
    PlayedSession game(true);
    game.player.AddedCharactersToOwnedList(eCharacterNames::UNIT_K7R, eRarity::STAR_4, 1);
    game.player.GetOwnedCharacterDetails(eCharacterNames::UNIT_K7R, eRarity::STAR_4)->m_CharRating = 2000;
    StoryModeProgressionData& story = game.Story();
    int guests = 0;
    for (; !story.IsDynamicEpisodeGenerationStarted(); story.HandleStoryModeProgression()) {
        EpisodeNode& node = *story.GetCurrentNode();
        Ptr<CharacterDetails> guest = node.HasFight() ? node.m_nodeFightList[0]->MakeLentRobot() : nullptr;
        if (!guest) continue;
        ++guests;
        PlayedMap::SetFights(node);
        EXPECT_NEAR(node.GetOpponent(0, 0)->m_characterDetails->m_CharRating, guest->m_CharRating,
                    0.2f * guest->m_CharRating);
    }
    EXPECT_GT(guests, 0);
}
