#include "config/GameVariables.h"

#include "Test.h"
#include "core/CharacterTypes.h"
#include "core/MatchTypes.h"
#include "engine/base/Files.h"
#include "engine/resources/Resources.h"
#include "progression/events/EventData.h"

namespace {

struct GameVariablesTest : testing::Test {
    std::string folder = TestFolder() + "/content/QuorvelGamesData/game_variable_api_files/cdn_files/GameBalancing/";
    void SetUp() override { GameVariables::Shipped(); }
    void TearDown() override { unsetenv("GAME_CONTENT"); }
    GameVariables Loaded(std::string_view text) {
        static int count = 0;
        std::string content = TestFolder() + "/content" + std::to_string(++count);
        *Files::WriteWhole(
            content + "/QuorvelGamesData/game_variable_api_files/cdn_files/GameBalancing/_GameVariables.json", text);
        setenv("GAME_CONTENT", content.c_str(), 1);
        GameVariables values = GameVariables::Shipped();
        Resources::Unload();
        values.Load();
        return values;
    }
};

TEST_F(GameVariablesTest, TheShippedBalancingFileCoversAllDifficultiesAndRarities) {
    const GameVariables& values = GameVariables::Shipped();
    const auto& difficulties = values.StoryModeConfig.EpisodeConfig.DifficultyConfig;
    ASSERT_EQ(difficulties.size(), EnumValues<eDifficulty>().size());
    for (auto& row : difficulties) EXPECT_EQ(row.StarRatingStartSeason.size(), std::size_t(eRarity::MAX));
    EXPECT_FALSE(values.m_PlayerEnergy.empty());
    EXPECT_GT(values.EnergyFillingTimeInSec, 0);
    EXPECT_EQ(values.m_PvP_Tag_Config.TagMultiplerTable[2].AIBehaviour, eAiBalanceInfo::B2_Aggro);
}

TEST_F(GameVariablesTest, ADownloadedBalancingFileReplacesEverythingButTheSwitchForWars) {
    bool wars = GameVariables::Shipped().m_AllianceWarConstants.EnableWarTab;
    GameVariables values = Loaded(R"({"PlayerWallet": {"CashInitial": 7}, "PVPPlayerCoolDownTimeInSecs": 1,
                                      "m_AllianceWarConstants": {"EnableWarTab": false}})");
    EXPECT_EQ(values.PlayerWallet.CashInitial, 7);
    EXPECT_EQ(values.PlayerWallet.GoldInitial, WALLET_DATA().GoldInitial)
        << "a value that is missing in the file must have its default";
    EXPECT_EQ(values.m_PvPRivalModeBGName, "PveBannerBrawlerBg");
    EXPECT_EQ(values.m_AllianceWarConstants.EnableWarTab, wars);
}

TEST_F(GameVariablesTest, ABrokenBalancingFileChangesNothing) {
    ExpectError("_GameVariables.txt");
    for (const char* text :
         {"{\"PlayerWallet\": {\"CashInitial\": 7}", "[]", "{\"PlayerWallet\": {\"CashInitial\": \"x\"}}"}) {
        EXPECT_EQ(Loaded(text).PlayerWallet.CashInitial, GameVariables::Shipped().PlayerWallet.CashInitial) << text;
    }
}

TEST_F(GameVariablesTest, UpgradePricesAndReplayLimitsComeFromTheBalancingValues) {
    GameVariables values;
    EXPECT_EQ(values.GetCharacterUpgradeCost(eTierType::TIER_3, 100, false), 150);
    EXPECT_EQ(values.GetCharacterUpgradeCost(eTierType::TIER_3, 100, true), 110);
    EXPECT_EQ(values.GetCharacterUpgradeCost(eTierType::NONE, 100, true), 150);
    values.PvEModeConfig.InsaneReplayMax = 4;
    values.Run();
    EventData event;
    event.mode = eGameMode::PVE_EVENT;
    EXPECT_EQ(event.GetEventReplayMax(eDifficulty::INSANE_5), 0);
    event.CanReplay = true;
    EXPECT_EQ(event.GetEventReplayMax(eDifficulty::INSANE_5), 4);
}

}  // namespace
