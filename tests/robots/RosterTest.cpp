#include "Test.h"
#include "core/CharacterTypes.h"
#include "engine/base/Random.h"
#include "fight/match/HeadlessFight.h"
#include "robots/CharMasterCollection.h"

// Each robot with three stars fights each other one once, and the AI plays both. tools/roster_lab has many more fights,
// for tuning.
TEST(Roster, NoRobotWinsOrLosesNearlyAllFights) {
    std::vector<Ptr<CharacterDetails>> robots;
    for (const auto& robot : CharMasterCollection::Instance().m_CharCollection)
        if (robot->m_characterRarity == eRarity::STAR_3 && robot->m_eNames != eCharacterNames::Platzhalter)
            robots.push_back(robot);
    std::vector<int> wins(robots.size());
    auto fit = [&](std::size_t index) {
        Ptr<CharacterDetails> robot = robots[index]->Copy();
        robot->InitCharacterDetailsForMaxRankAndLevel();
        return robot;
    };
    for (std::size_t a = 0; a < robots.size(); ++a)
        for (std::size_t b = a + 1; b < robots.size(); ++b) {
            Random::Game.Seed(unsigned(a * 100 + b));
            FightSetup setup;
            setup.aiSeed = unsigned(a * 100 + b);
            bool swapped = (a + b) % 2;  // half of the fights with swapped sides
            HeadlessFight fight({fit(swapped ? b : a)}, {fit(swapped ? a : b)}, setup, {});
            if (fight.Run(200)) ++wins[fight.PlayerWon() != swapped ? a : b];
        }
    for (std::size_t i = 0; i < robots.size(); ++i) {
        double share = double(wins[i]) / double(robots.size() - 1);
        EXPECT_GT(share, 0.15) << NameOf(robots[i]->m_eNames);
        EXPECT_LT(share, 0.85) << NameOf(robots[i]->m_eNames);
    }
}
