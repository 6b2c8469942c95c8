#include "Test.h"
#include "core/CharacterTypes.h"
#include "progression/versus/VsCharWeightMatrix.h"
#include "robots/CharacterDetails.h"

TEST(VersusWeights, ASquadsWeightIsTheAverageForItsRaritiesAndRanks) {
    VsCharWeightMatrix weights;
    weights.Initialize();
    auto plain = Make<CharacterDetails>(), strong = Make<CharacterDetails>();
    plain->m_characterRarity = eRarity::STAR_1;
    strong->m_characterRarity = eRarity::STAR_3, strong->m_currentRank = 2;
    EXPECT_FLOAT_EQ(weights.GetMyVSTeamWeight({plain, strong}), (1 + 4.22f) / 2);
}

TEST(VersusWeights, TheHighestThresholdThatTheWinStreakReachesDecides) {
    std::vector<float> ratings = {1.5f, 2.5f, 3.5f};
    for (auto [streak, target] : {std::pair{0, 0.0f}, {1, 1.5f}, {2, 1.5f}, {5, 2.5f}, {7, 3.5f}})
        EXPECT_EQ(target, VsCharWeightMatrix::TargetFor(streak, {1, 3, 6}, ratings)) << streak;
}
