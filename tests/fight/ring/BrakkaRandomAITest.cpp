#include "Test.h"
#include "engine/base/Random.h"
#include "fight/match/FightHands.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingHands.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/ai/BrakkaRandomAI.h"

namespace {

// Of so many fights of the same person.
int WinsAt(int difficulty, int fights) {
    int wins = 0;
    for (int seed = 0; seed < fights; ++seed) {
        Random::Game.Seed(unsigned(seed + 1));
        FightSetup setup;
        setup.matchType = eMatchType::ELIMINATION, setup.aiDifficulty = difficulty, setup.playerLevel = 10;
        HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, setup, FightHands::Nothing());
        fight.onStep = [&] {
            RingMatch* match = RingMatch::Current();
            if (match && !match->IsDecided() && !match->Player().Get<RingHands>())
                match->Player().Object().Add<RingHands>(RingHands::OfSkill(0.5f), unsigned(seed));
        };
        EXPECT_TRUE(fight.Run(400));
        wins += fight.PlayerWon();
    }
    return wins;
}

}  // namespace

TEST(BrakkaRandomAI, EveryTemperHasItsWeights) {
    for (int key = int(eAiBalanceInfo::B1_Normal); key < int(eAiBalanceInfo::MAX); ++key) {
        OpponentBalanceInfo info = OpponentBalanceManager::GetBalanceInfo(eAiBalanceInfo(key));
        EXPECT_EQ(info.m_key, eAiBalanceInfo(key));
        for (eAICounterMatrix matrix : {info.m_matrixCounterEasy, info.m_matrixCounterHard})
            EXPECT_TRUE(MatrixContainer::Load(info.getMatrixName(matrix, "Counter")).rows.contains("TAP"));
        for (eAIDecisionMatrix matrix : {info.m_matrixDecisionEasy, info.m_matrixDecisionHard})
            EXPECT_TRUE(MatrixContainer::Load(info.getMatrixName(matrix, "Decision")).rows.contains("CloseRange"));
    }
}

TEST(BrakkaRandomAI, DifficultyMixesItsTables) {
    engine::Random chance(1);
    MoveWeightMatrix weights;
    auto guards = [&](float difficulty) {
        weights.ConfigureDecisionMatrix("ai_Normal_CounterEasy", "ai_Normal_CounterHard", difficulty);
        int count = 0;
        for (int i = 0; i < 1000; ++i)
            count += weights.GetMoveByHash(eMoveType::TAP, false, chance) == eMoveType::BLOCK;
        return count;
    };
    int easy = guards(0), hard = guards(1), middle = guards(0.5f);
    EXPECT_GT(hard, easy * 3 / 2);
    EXPECT_NEAR(middle, (easy + hard) / 2, 60);
    EXPECT_EQ(weights.GetMoveByHash(eMoveType::TAG_TRANSITION, false, chance), eMoveType::MAX);
}

TEST(BrakkaRandomAI, AMoreDifficultOpponentWinsMoreOften) {
    int easy = WinsAt(0, 12), hard = WinsAt(100, 12);
    EXPECT_GE(easy, 9);
    EXPECT_LE(hard, 5);
}
