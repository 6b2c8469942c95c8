#include <algorithm>
#include <cmath>
#include <tuple>

#include "PlayedSession.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "core/MatchTypes.h"
#include "core/TextRecord.h"
#include "engine/base/Json.h"
#include "fight/match/Fight.h"
#include "fight/match/FightNames.h"
#include "fight/match/FightSetup.h"
#include "online/records/QV_League.h"
#include "player/TeamSystem.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/RwdData.h"
#include "player/items/XpLevels.h"
#include "progression/EntryEligibilty.h"
#include "progression/EpisodeData.h"
#include "progression/FightBase.h"
#include "progression/MapEvents.h"
#include "progression/MapPosition.h"
#include "progression/MatchUp.h"
#include "progression/PlayedMap.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventPrizes.h"
#include "progression/events/ModeData.h"
#include "progression/mapfight/EntryFee.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/liveevents/PanelMenuEventsObject.h"
#include "screens/nodemap/MapFight.h"
#include "screens/squad/SquadLook.h"

namespace {

// A live event with any map. `Save` keeps the player's progress for the next `Open`.
struct EventMap : testing::Test {
    PlayedSession game{true};
    Ptr<EventData> event;
    std::string saved;

    PvEProgressionData& Open(const char* map, bool canReplay = false, bool isHarder = false) {
        event = Make<EventData>();
        event->mode = eGameMode::PVE_EVENT;
        event->CanReplay = canReplay, event->EnableDifficultyScaling = isHarder;
        event->m_episodeData = EpisodeData::FromAsset(map);
        event->m_PvEMode = Make<PvEProgressionData>(*event);
        event->m_PvEMode->InitFromSO();
        event->m_PvEMode->Load(saved);
        return *event->m_PvEMode;
    }
    void Save() { saved = event->m_PvEMode->Pack(); }
    // Wins the nodes of a difficulty up to its end, and returns their number. At branches, takes the first path, or
    // with `lastWay` the last one.
    int Play(PvEProgressionData& map, int difficulty, bool lastWay = false) {
        map.EnterDifficulty(difficulty);
        int steps = 1;
        for (; map.FinishNode() && steps < 50; ++steps)
            for (int node = 0; lastWay && node < map.GetDifficultyData()->NodesCount(); ++node)
                if (map.GetNodePlayable(node)) map.m_currentNodeIndex = node;
        return steps;
    }
    std::int64_t Gold() const { return game.player.m_wallet->Gold(); }
};

}  // namespace

TEST_F(EventMap, AnOpponentKeepsItsDamageUntilTheDifficultyRestarts) {
    PvEProgressionData* map = &Open("Season2_2");
    map->EnterDifficulty(0);
    map->GetDifficultyData()->m_status = eStatus::ACTIVE;
    map->FinishNode();
    int whole = map->GetOpponentHealth(1, 0, 0);
    map->SetOpponentHealthAfterFight(0, 1, 0, 0, float(whole) / 2);
    map->ResetWinStreak();
    Save();
    map = &Open("Season2_2");  // as after a restart of the game
    EXPECT_EQ(map->m_currentNodeIndex, 1);
    EXPECT_EQ(map->GetOpponentHealth(1, 0, 0), (whole + 1) / 2);
    map->EnterDifficulty(0);  // continues the difficulty
    EXPECT_EQ(map->GetOpponentHealth(1, 0, 0), (whole + 1) / 2);
    map->ResetProgression();  // gives up, so that the difficulty begins again
    map->EnterDifficulty(0);
    EXPECT_EQ(map->m_currentNodeIndex, 0);
    EXPECT_EQ(map->GetOpponentHealth(1, 0, 0), whole);
}

TEST_F(EventMap, OnlyWinsInRegularFightsRaiseTheWinStreak) {
    for (auto [type, wins] : {std::pair(eNodeType::FIGHT_REWARD, 1), std::pair(eNodeType::ONE_AT_A_TIME, 0)}) {
        PvEProgressionData& map = Open("Season2_2");
        map.ResetWinStreak();
        map.EnterDifficulty(0);
        map.GetCurrentNode()->m_nodeType = type;
        map.FinishNode();
        EXPECT_EQ(map.GetStreaks().wins, wins) << NameOf(type);
    }
}

TEST_F(EventMap, ARestartedDifficultyOffersItsEnhancementsAgain) {
    PvEProgressionData& map = Open("Season2_2");
    map.EnterDifficulty(0);
    map.GetDifficultyData()->m_status = eStatus::ACTIVE;
    EpisodeNode& node = *map.GetCurrentNode();
    EnhancementData& choice = node.m_EnhancementChoices.emplace_back();
    choice.enhancementType = eEnhancementType(1);
    ASSERT_TRUE(map.MayChooseEnhancement(0));
    node.SetUserChosenEnhancement(choice);
    map.KeepChosenEnhancement();
    EXPECT_FALSE(map.MayChooseEnhancement(0));
    for (int difficulty : {1, 0}) map.EnterDifficulty(difficulty);
    EXPECT_TRUE(map.MayChooseEnhancement(0));
}

TEST_F(EventMap, TheEndOfAMapRepairsOnlyTheDamageFromThatMap) {
    RewardAnalyser::ProcessItem({eItemCategory::CHARACTERS, 10, 2}, 1);
    Ptr<CharacterDetails> robot = game.player.AllCharacters().at(0);
    robot->m_ActiveMode = eGameMode::STORY_MODE;  // it has left the event's team for another mode
    robot->SetHealthFactor(0.1f, eGameMode::PVE_EVENT);
    robot->SetHealthFactor(0.5f, eGameMode::STORY_MODE);
    Play(Open("Season2_2"), 0);
    EXPECT_EQ(robot->HealthFactor(eGameMode::PVE_EVENT), 1);
    EXPECT_EQ(robot->HealthFactor(eGameMode::STORY_MODE), 0.5f);
}

TEST_F(EventMap, RandomRewardsStayTheSameAfterARestart) {
    auto prizes = [&] {
        std::string all;
        event = Make<EventData>();
        event->mode = eGameMode::PVE_EVENT, event->missionData = "Season2_2";
        EventManager().LoadPVE_EventEpisodeData(*event);
        for (const auto& node : event->m_episodeData->GetDifficulty(0).Nodes)
            for (const auto& fight : node->m_nodeFightList)
                for (const RewardItem& item : fight->m_reward.m_ItemList)
                    all += fmt::format("{} {} {} {}, ", Number(item.m_ItemCategory), item.m_subType1, item.m_subType2,
                                       item.m_quantity);
        return all;
    };
    const std::string first = prizes();
    EXPECT_FALSE(first.empty());
    for (int start = 0; start < 5; ++start) EXPECT_EQ(prizes(), first);
}

TEST_F(EventMap, EachNodeAndDifficultyIsRewardedOnce) {
    PvEProgressionData* map = &Open("Season2_2");
    std::int64_t before = Gold();
    EXPECT_EQ(Play(*map, 0), map->GetDifficultyData(0)->NodesCount());
    EXPECT_EQ(map->GetDifficultyStatus(0), eStatus::COMPLETED);
    EXPECT_FALSE(map->IsCompleted());
    std::int64_t after = Gold(), cash = game.player.m_wallet->Cash();
    EXPECT_GT(after, before);
    ExpectError("is not open");
    map->FinishNode();  // tries to win the last node once more
    Save();
    map = &Open("Season2_2");
    map->FinishNode();
    EXPECT_EQ(game.player.m_wallet->Cash(), cash);
    EXPECT_EQ(Gold(), after);
    for (int difficulty = 1; map->GetDifficultyData(difficulty); ++difficulty) Play(*map, difficulty);
    EXPECT_TRUE(map->IsCompleted());
}

TEST_F(EventMap, TheBestPrizeIsThatOfTheHardestUnfinishedDifficulty) {
    PvEProgressionData& map = Open("Season2_2");
    auto goldOf = [](const std::vector<RewardItem>& prize) {
        auto gold = std::ranges::find_if(prize, [](auto& item) { return item.IsMoney(eCurrency::Gold); });
        return gold == prize.end() ? 0 : gold->m_quantity;
    };
    for (int way = event->m_episodeData->GetValidDifficultyCount() - 1; way >= 0; --way) {
        int next = goldOf(event->m_episodeData->GetDifficulty(way).m_difficultyReward.m_ItemList);
        EXPECT_GT(next, 0);
        EXPECT_EQ(goldOf(EventPrizeList::Best(*event)), next) << way;
        Play(map, way);
    }
}

TEST_F(EventMap, OpponentsGrowEachTimeTheirDifficultyIsFinished) {
    PVE_MODE_CONFIG rules = GameVariables::Instance().PvEModeConfig;
    ASSERT_LT(rules.EasyStatMin, rules.EasyStatMax);
    ASSERT_GT(rules.EasyReplayMax, 1);
    PvEProgressionData* map = &Open("Season2_2", true, true);
    map->EnterDifficulty(0);
    int health = map->GetOpponentHealth(0, 0, 0);
    for (int time = 1; time <= rules.EasyReplayMax; ++time) {
        EXPECT_EQ(map->GetDifficultyStatus(0), eStatus::UNLOCKED) << time;
        Play(*map, 0);
        Save();
        map = &Open("Season2_2", true, true);
        EXPECT_EQ(map->GetCompletions(0), time);
    }
    EXPECT_EQ(map->GetDifficultyStatus(0), eStatus::COMPLETED);
    map->EnterDifficulty(0);
    int grown = map->GetOpponentHealth(0, 0, 0);
    EXPECT_GT(grown, health);
    EXPECT_FLOAT_EQ(map->OpponentMultiplier(), map->CalculateOpponentMultiplier(0));
    // In the ring, the opponent is as strong as on the map, and has full health.
    EpisodeNode& node = *map->GetCurrentNode();
    node.GetOpponent(0, 0)->m_scaledStatMultiplier = map->OpponentMultiplier();
    node.GetOpponent(0, 0)->InitDetails();
    EXPECT_EQ(int(std::ceil(node.GetOpponent(0, 0)->m_characterDetails->m_Health)), grown);
    EXPECT_EQ(node.GetOpponent(0, 0)->m_characterDetails->HealthFactor(), 1);
}

TEST_F(EventMap, FinishedDifficultiesReopenIfAnUpdateAllowsReplays) {
    PvEProgressionData* map = &Open("Season2_2");
    for (int difficulty = 0; map->GetDifficultyData(difficulty); ++difficulty) Play(*map, difficulty);
    ASSERT_TRUE(map->IsCompleted());
    Save();
    EXPECT_TRUE(Open("Season2_2").IsCompleted());
    map = &Open("Season2_2", true);
    EXPECT_FALSE(map->IsCompleted());
    EXPECT_EQ(map->GetDifficultyStatus(0), eStatus::UNLOCKED);
}

TEST_F(EventMap, AnEventOfASingleDifficultyEndsWithItUnlessReplaysAreAllowed) {
    for (bool canReplay : {false, true}) {
        PvEProgressionData& map = Open("Season2_2", canReplay);
        event->pveModeObjective = ePvEEventMode::SINGLE_DIFFICULTY;
        const int often = GameVariables::Instance().PvEModeConfig.EasyReplayMax + 2;
        for (int time = 1; time <= (canReplay ? often : 1); ++time) {
            Play(map, 0);
            EXPECT_EQ(map.IsCompleted(), !canReplay) << time;
            EXPECT_EQ(map.GetDifficultyStatus(0) == eStatus::UNLOCKED, canReplay) << time;
        }
    }
}

TEST_F(EventMap, OnlyADifficultyWithAPriceOfItsOwnCostsMoney) {
    Open("Season2_2");
    event->modeData = Make<ModeData>();
    event->modeData->costType = eCurrency::Gold, event->modeData->cost = 25;
    event->m_episodeData->GetDifficulty(1).m_entyCost_Override = 40;
    EXPECT_EQ(event->EntryPrice(0), 0);
    EXPECT_EQ(event->EntryPrice(1), 40);
}

TEST_F(EventMap, ARewardBoxOnTheLastNodeIsOpened) {
    PvEProgressionData& map = Open("Season2_2");
    EpisodeNode& last = *event->m_episodeData->GetDifficulty(0).Nodes.back();
    last.m_nodeType = eNodeType::REWARD_BOX;
    last.m_nodeReward.m_ItemList = {{eItemCategory::REWARD_BOX, 1, -1, 1}};
    int opened = 0;
    struct : engine::Tracked {
    } here;
    MapEvents::OnBoxOpened.Add(&here, [&](auto&&...) { ++opened; });
    Play(map, 0);
    EXPECT_EQ(opened, 1);
}

TEST_F(EventMap, ATitleFightAgainstASharedOpponentGivesTheBelt) {
    PvEProgressionData& map = Open("Season2_2");
    map.EnterDifficulty(0);
    EpisodeNode& node = *map.GetCurrentNode();
    node.m_nodeType = eNodeType::ALLIANCE_COOP_NODE;
    node.m_nodeFightList.at(0)->m_fightType = eFightType::FIGHT_1v1_TITLE;
    map.FinishNode();
    EXPECT_TRUE(game.player.m_bEventBeltWon);
}

TEST_F(EventMap, AllRewardBoxesOfARunAreShownTogether) {
    PvEProgressionData& map = Open("Season2_2");
    auto& places = event->m_episodeData->GetDifficulty(0).Nodes;
    for (std::size_t place : {std::size_t(1), places.size() - 1}) {
        places[place]->m_nodeType = eNodeType::REWARD_BOX;
        places[place]->m_nodeReward.m_ItemList = {{eItemCategory::REWARD_BOX, 1, -1, 1}};
    }
    RewardAnalyser::cachedRewards.clear();
    Play(map, 0);
    ASSERT_FALSE(RewardAnalyser::cachedRewards.empty());
    EXPECT_EQ(RewardAnalyser::cachedRewards[0].Boxes.size(), 2u);
}

TEST_F(EventMap, ABranchingMapIsCompletedWhenEveryNodeHasBeenSeen) {
    PvEProgressionData& map = Open("RustBelt1_1");
    map.EnterDifficulty(0);
    map.FinishNode();
    EXPECT_GT(map.m_episodes[0].GetProgressTotal(), 0) << "the first fight of a run counts";
    int ways = 0;
    for (; map.GetDifficultyStatus(0) != eStatus::COMPLETED && ways < 9; ++ways) {
        EXPECT_FALSE(map.GetCompletionRewardsClaimed(0));
        Play(map, 0, ways % 2 == 1);
    }
    EXPECT_EQ(ways, 2);
    EXPECT_TRUE(map.GetCompletionRewardsClaimed(0));
    EXPECT_EQ(map.GetCompletions(0), 2);
}

TEST_F(EventMap, AfterTakingBackAPaidEntryThePlayerCanChooseAnotherPath) {
    PvEProgressionData& map = Open("RustBelt1_1");
    map.EnterDifficulty(0);
    map.FinishNode();
    MapPosition::Current().m_gameMode = eGameMode::PVE_EVENT;
    MapPosition::Current().m_PvEEvent = event;
    ASSERT_TRUE(MapFight(&map).IsParting());
    ASSERT_TRUE(MapFight(&map).PayEntry());
    EXPECT_FALSE(MapFight(&map).IsParting());
    EntryFee::GiveBack();
    EXPECT_TRUE(MapFight(&map).IsParting());
    MapPosition::Current().m_PvEEvent = {};
}

TEST_F(EventMap, AGiantHasThreeTimesItsUsualHealth) {
    PvEProgressionData& map = Open("Event_Giant");
    map.GetDifficultyData(0)->m_opponentMultiplier = 1;  // as if the player's robots were as strong as the giant
    map.EnterDifficulty(0);
    OpponentData& giant = *event->m_episodeData->GetNode(0, 0)->GetOpponent(0, 0);
    giant.m_scaledStatMultiplier = giant.m_statMultiplier;
    giant.InitDetails();
    EXPECT_NEAR(giant.m_characterDetails->m_Health / giant.MakeDetails()->m_Health, 3, 0.1);
    EXPECT_EQ(map.GetOpponentHealth(0, 0, 0), giant.m_health);

    map.ResetProgression();
    // As if the giant had grown because the player's robots got stronger.
    map.GetDifficultyData(0)->m_opponentMultiplier = 1.5f;
    map.EnterDifficulty(0);
    giant.m_scaledStatMultiplier = giant.m_statMultiplier * map.OpponentMultiplier();
    giant.InitDetails();
    EXPECT_EQ(map.GetOpponentHealth(0, 0, 0), giant.m_health) << "it has full health at the first try";
}

TEST_F(EventMap, OnlyTheEasiestDifficultySuitsANewcomersRobots) {
    PvEProgressionData& map = Open("Event_Show_Legends");
    EXPECT_LT(map.OpponentMultiplier(0), 0.5f);
    EXPECT_EQ(map.OpponentMultiplier(1), 1);
}

TEST_F(EventMap, TheRecommendedTeamForAGiantHasThreeRobotsOfItsRating) {
    Open("Event_Giant");
    const EpisodeData& episode = *event->m_episodeData;
    for (int difficulty = 0; episode.IsDifficultyValid(difficulty); ++difficulty)
        for (float grown : {1.0f, 1.3f, 2.37f, 5.21f}) {
            OpponentData& giant = *episode.GetNode(difficulty, 0)->GetOpponent(0, 0);
            giant.m_scaledStatMultiplier = giant.m_statMultiplier * grown;
            giant.InitDetails();
            EXPECT_EQ(episode.GetIdealRating(difficulty, grown),
                      3 * SquadLook::GetRating(giant.m_characterDetails->m_CharRating))
                << difficulty << " " << grown;
        }
}

TEST_F(EventMap, AHigherPlayerLevelChangesTheRewardsWithoutARestart) {
    auto prizes = [this] {
        std::string all;
        for (auto& node : event->m_episodeData->GetDifficulty(0).Nodes)
            for (const Reward* reward : {&node->m_nodeReward, &node->m_nodeFightList.front()->m_reward})
                for (const RewardItem& item : reward->m_ItemList)
                    all += fmt::format("{} {} {}, ", NameOf(item.m_ItemCategory), item.m_subType1, item.m_quantity);
        return all;
    };
    int& level = game.player.m_XpLevels->m_CurrentXpLevel;
    level = 12;
    PvEProgressionData& map = Open("Event_Giant_ShortOne");
    const std::string before = prizes();
    map.FollowLevel();
    EXPECT_EQ(prizes(), before);
    level = 36;
    map.FollowLevel();
    const std::string risen = prizes();
    EXPECT_NE(risen, before);
    Open("Event_Giant_ShortOne");
    EXPECT_EQ(prizes(), risen);
}

// An event's plan can contain maps as text. The text of maps for an alliance's battle groups has further fields after
// the nodes.
TEST_F(EventMap, APlanCanContainTheMapsOfBattleGroups) {
    const Ptr<EpisodeData> siege = EpisodeData::FromAsset("AllianceEvent_Siege");
    EntryEligibilty heavy;
    heavy.rarityList = {eRarity::STAR_3};
    std::string text = "22;", prizes;
    for (int i : {0, 1}) {
        text += fmt::format("{}2;{}2;{}2;Yard2;1.52;", siege->GetDifficulty(i).Pack(), 5 + i, heavy.PackEntryData());
        prizes += "12;" + RewardItem(eCurrency::Gold, 7 + i).Pack() + "2;02;";
    }
    text += "62;32;42;82;242;202;7002;102;" + prizes;
    EpisodeData map;
    ASSERT_TRUE(map.LoadBattleGroups(text));
    EXPECT_EQ(map.GetValidDifficultyCount(), 2);
    const EpisodeDifficulty& last = map.GetDifficulty(1);
    EXPECT_EQ(last.Nodes.size(), siege->GetDifficulty(1).Nodes.size());
    EXPECT_EQ(last.m_RecommendedUserCount, 6);
    EXPECT_EQ(last.m_EntryEligibilty.rarityList, heavy.rarityList);
    EXPECT_EQ(last.m_diffMultiplier, 1.5f);
    EXPECT_EQ(last.m_conquerorReward.m_ItemList.at(0).m_quantity, 8);
    EXPECT_EQ(std::tuple(map.m_battleGroupCount, map.m_usersPerBattleGroup, map.m_restrictionPercentage,
                         map.m_battleGroupCompletionPoint),
              std::tuple(4, 8, 20, 700));
    for (const char* bad : {"", "0;2;", "992;", "12;"}) EXPECT_FALSE(map.LoadBattleGroups(bad)) << bad;
    EXPECT_EQ(map.GetValidDifficultyCount(), 2);
}

TEST_F(EventMap, AChainOfFightsRewardsEachFightOnceAndADefeatRestartsIt) {
    Open("Event_Run");
    for (int fight : {1, 2}) {
        auto prize = Make<RwdData>();
        // The first reward has no condition, so its place in the table makes it that of the first fight.
        if (fight > 1) prize->conditions = {RwdCondition("fight;==;2")};
        prize->rewards = {RewardItem(eCurrency::Gold, 10 * fight)};
        event->Role(EventBoard::Fight).rewards.push_back(prize);
    }
    ChainProgressionData run(*event);
    run.InitFromSO();
    auto win = [&] {
        std::int64_t before = Gold();
        run.FinishNode();
        return Gold() - before;
    };
    game.player.m_XpLevels->m_CurrentXpLevel = 40;  // far from the next level, which would give gold, too
    run.EnterDifficulty(0);
    EXPECT_EQ(win(), 10);
    EXPECT_FALSE(run.HasLostRun());
    run.ResetWinStreak();
    EXPECT_TRUE(run.HasLostRun());
    EXPECT_FALSE(run.IsUnderWay());
    EXPECT_EQ(run.m_currentNodeIndex, 0);
    run.EnterDifficulty(0);
    EXPECT_EQ(win(), 0);
    RewardAnalyser::ClearQueues();
    EXPECT_EQ(win(), 20);
    ASSERT_EQ(RewardAnalyser::cachedRewards.size(), 1);
    EXPECT_EQ(RewardAnalyser::cachedRewards[0].Info, Localize("k_CHAIN_LAST_WON_INFO"))
        << "no later fight has a reward";
    while (run.FinishNode()) {
    }
    EXPECT_EQ(RewardAnalyser::cachedRewards.back().Title, Localize("k_EVENT_COMPLETE_EPISODE", run.Title()))
        << "with a single difficulty, the title names the event";
}

TEST_F(EventMap, AnOpponentWearsTheSameOutfitOnItsCardAndInTheRing) {
    auto opponent = [](eGameMode mode) {
        auto robot = CharMasterCollection::Instance().GetCharacter(eCharacterNames::Cudgel, eRarity::STAR_1, true);
        PlayedMap::TellApart({robot}, mode);
        return robot;
    };
    const std::string shared = opponent(eGameMode::ALLIANCE_EVENT)->Look();
    game.player.AddedCharactersToOwnedList(eCharacterNames::Cudgel, eRarity::STAR_1, 1);
    for (eGameMode mode : {eGameMode::ALLIANCE_EVENT, eGameMode::ALLIANCE_WAR})
        EXPECT_EQ(opponent(mode)->Look(), shared) << "all members see the same outfit";
    auto together = Make<EventData>();
    together->mode = eGameMode::PVE_EVENT, together->pveModeObjective = ePvEEventMode::COOP;
    MapPosition::Current().m_PvEEvent = together;
    EXPECT_EQ(opponent(eGameMode::PVE_EVENT)->Look(), shared) << "so do all players of a cooperative event";
    MapPosition::Current().m_PvEEvent = {};

    auto alike = game.player.GetOwnedCharacterDetails(eCharacterNames::Cudgel, eRarity::STAR_1);
    for (eGameMode mode : {eGameMode::PVE_EVENT, eGameMode::ALLIANCE_EVENT, eGameMode::ALLIANCE_WAR}) {
        alike->m_eAppliedOutFit = {};
        auto met = opponent(mode);
        // Now the player's robot wears the outfit that the opponent had.
        alike->m_eAppliedOutFit = met->m_eAppliedOutFit;
        PlayedMap::TellApart({met}, mode);
        const std::string shown = met->Look();
        EXPECT_EQ(opponent(mode)->Look(), shown) << "whatever it wore before";
        EventData event;
        event.mode = mode, event.face = "Cudgel";
        EXPECT_EQ(PanelMenuEventsObject::RobotOf(event)->Look(), shown);
        Fight::Prepare({}, {alike}, {met});
        EXPECT_EQ(met->Look(), shown);
        EXPECT_NE(alike->Look(), shown);
    }

    game.player.m_teamSystem->GetTeam(eGameMode::PVP_RIVAL)->SetCharacterForSlot(alike, 0);
    auto rivals = alike->Copy();
    PlayedMap::TellApart({rivals}, eGameMode::PVP_RIVAL);
    const std::string shown = rivals->Look();
    Fight::Prepare({}, {alike}, {rivals});
    EXPECT_EQ(rivals->Look(), shown) << "even if the player's robot has got the same outfit since";
}

TEST_F(EventMap, TheGenderRuleOfAMapIsKnownBeforeTheEntryIsPaid) {
    for (auto name :
         {eCharacterNames::Karvanth, eCharacterNames::Tavro, eCharacterNames::Ruzude, eCharacterNames::Zada})
        game.player.AddedCharactersToOwnedList(name, eRarity::STAR_4, 1);
    Open("Season2_2");
    EpisodeDifficulty& way = event->m_episodeData->GetDifficulty(0);
    auto rule = [&](float grown) { return MatchUp::GenderRuleOf(way, nullptr, eGameMode::PVE_EVENT, grown); };
    EXPECT_EQ(rule(0.01f), "") << "the first season has no such rule";
    game.Story().m_currentSeasonIndex = 1;
    std::erase_if(way.Nodes, [](auto& node) { return !node->HasFight(); });
    way.Nodes.resize(2);
    way.Nodes[1]->m_nodeFightList[0]->m_fightType = eFightType::FIGHT_SURPRISE;  // with a robot that the game lends
    EXPECT_EQ(rule(0.01f), Localize("k_NODE_REQ_SOME_GENDER"));
    way.Nodes.resize(1);
    bool isMale = way.Nodes[0]->GetOpponent(0, 0)->MakeDetails()->m_IsMale;
    EXPECT_EQ(rule(0.01f), isMale ? "Male robots only" : "Female robots only");
    auto all = game.player.AllCharacters();
    auto able = MatchUp::WhoMayFight(all, way, nullptr, eGameMode::PVE_EVENT, 0.01f);
    EXPECT_EQ(std::ssize(able), std::ranges::count(all, isMale, &CharacterDetails::m_IsMale));
    EXPECT_LT(able.size(), all.size());
    EXPECT_EQ(MatchUp::WhoMayFight(all, way, nullptr, eGameMode::PVE_EVENT, 1000), all);
    auto& doors = way.Nodes[0]->m_nodeFightList;
    doors.push_back(Make<NodeFight>(*doors[0]));
    doors[1]->isForAll = true;
    EXPECT_EQ(rule(0.01f), Localize("k_NODE_REQ_SOME_GENDER")) << "any robot may take the other fight";
    doors.pop_back();
    EXPECT_EQ(rule(1000), "") << "none of the player's robots is strong enough";
    auto race = Make<EventData>();
    race->missionGroups = "LEGENDS;FREE_AGENTS";
    MapPosition::Current().m_PvEEvent = race;
    EXPECT_EQ(rule(0.01f), "") << "the rule must not favour one side";
    MapPosition::Current().m_PvEEvent = {};
    EntryEligibilty both;
    both.characterList = {eCharacterNames::Karvanth, eCharacterNames::Ruzude};
    EXPECT_EQ(MatchUp::GenderRuleOf(way, &both, eGameMode::PVE_EVENT, 0.01f), "")
        << "a single fitting robot isn't enough";

    game.Story().m_currentSeasonIndex = 0;
    PlayedMap::Enter(eGameMode::PVE_EVENT, event->m_episodeData, *way.Nodes[0]);
    EXPECT_EQ(MatchUp(*way.Nodes[0], 0).GenderRule(), "");
    game.Story().m_currentSeasonIndex = 1;
    EXPECT_EQ(rule(0.01f), "") << "the rule doesn't appear during a run";
}

TEST_F(EventMap, ThePlayerReadsWhichRuleBarsARobot) {
    game.Story().m_currentSeasonIndex = 1;
    for (auto name :
         {eCharacterNames::Karvanth, eCharacterNames::Tavro, eCharacterNames::Ruzude, eCharacterNames::Zada}) {
        game.player.AddedCharactersToOwnedList(name, eRarity::STAR_4, 1);
        game.player.GetOwnedCharacterDetails(name, eRarity::STAR_4)->InitCharacterDetailsForMaxRankAndLevel();
    }
    Open("Season2_2");
    EpisodeNode& node = *event->m_episodeData->GetDifficulty(0).Nodes[0];
    MapPosition::Current().m_PvEEvent = event;
    PlayedMap::Enter(eGameMode::PVE_EVENT, event->m_episodeData, node);
    node.m_entryEligibility.rarityList = {eRarity::STAR_4};
    const std::string gender = MatchUp(node, 0).GenderRule();
    ASSERT_NE(gender, "");
    auto other = game.player.GetOwnedCharacterDetails(eCharacterNames::Karvanth, eRarity::STAR_4);
    if (MatchUp(node, 0).GetEligible(other))
        other = game.player.GetOwnedCharacterDetails(eCharacterNames::Ruzude, eRarity::STAR_4);
    EXPECT_EQ(MatchUp(node, 0).WhyNot(other), gender) << "the rarity fits";

    node.m_nodeFightList[0]->isForAll = true;
    node.m_entryEligibility.characterList = {eCharacterNames::Hopsy};
    const std::string named = FightNames::GetNodeRequirementCharacter({eCharacterNames::Hopsy}, false, false);
    EXPECT_EQ(MatchUp(node, 0).WhyNot(other), named);
    event->modeData = Make<ModeData>();
    std::swap(static_cast<EntryEligibilty&>(*event->modeData), node.m_entryEligibility);
    EXPECT_EQ(MatchUp(node, 0).WhyNot(other), named) << "the same rule for the whole event";
}

TEST_F(EventMap, AFightWithoutGenderRuleStaysSoAfterARestart) {
    game.Story().m_currentSeasonIndex = 1;
    EventManager events;
    auto ruleAfterStart = [&] {
        PvEProgressionData& map = Open("Season2_2");
        event->league = Make<QV_League>();
        event->league->id = "1";
        MapPosition::Current().m_PvEEvent = event;
        if (!map.IsUnderWay()) {
            map.EnterDifficulty(0);
            map.GetDifficultyData()->m_status = eStatus::ACTIVE;
        }
        EpisodeNode& node = *map.GetCurrentNode();
        PlayedMap::Enter(eGameMode::PVE_EVENT, event->m_episodeData, node);
        return MatchUp(node, 0).GenderRule();
    };
    EXPECT_EQ(ruleAfterStart(), "") << "none of the player's robots is strong enough";
    // What was saved although the player has only looked at the map.
    const std::string& record = events.CachedData["1"];
    saved = (*Json::Parse(record.substr(record.find('{'))))["progression"].Text();

    auto ruleWithTwoMore = [&](eCharacterNames male, eCharacterNames female) {
        for (auto name : {male, female}) {
            game.player.AddedCharactersToOwnedList(name, eRarity::STAR_4, 1);
            game.player.GetOwnedCharacterDetails(name, eRarity::STAR_4)->InitCharacterDetailsForMaxRankAndLevel();
        }
        EXPECT_EQ(ruleAfterStart(), "");
        // Removes the flag for a fight that is open to all robots, as in a save without it.
        for (const char* flag : {"9;19;0;", "9;09;0;"})
            for (std::size_t at; (at = saved.find(flag)) != saved.npos;) saved.replace(at, 7, "9;0;");
        return ruleAfterStart();
    };
    const std::string before = saved;
    EXPECT_EQ(ruleWithTwoMore(eCharacterNames::Karvanth, eCharacterNames::Ruzude), "")
        << "after a defeat, the player would have no other robot that is strong enough";
    saved = before;
    EXPECT_NE(ruleWithTwoMore(eCharacterNames::Tavro, eCharacterNames::Zada), "");
}
