#include <fmt/format.h>

#include <cstdlib>

#include "Test.h"
#include "core/AbilityTypes.h"
#include "engine/base/Random.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityCollection.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightHands.h"
#include "fight/match/FightInfo.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/MatchKinds.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "ui/events/FightEffectEvents.h"

namespace {

HeadlessFight::Team Robots(int count, float health = 600) {
    HeadlessFight::Team team;
    while (count-- > 0) team.push_back(HeadlessFight::Robot(health));
    return team;
}

std::string Trace(unsigned seed, int robots, int frames) {
    Random::Game.Seed(seed);
    HeadlessFight fight(Robots(robots), Robots(robots), {}, FightHands::Random(seed));
    std::string trace;
    fight.onStep = [&] {
        ZELTTagManager& teams = Fight::Current().teams;
        for (auto* fighter : {teams.GetCurrentPlayer(), teams.GetCurrentOpponent()})
            trace += fmt::format("{} {} {} {}|", int(fighter->state), fighter->transform().Position().x,
                                 fighter->m_HealthManager->m_CurrentHealth, fighter->battleGauge->m_fBattleGaugePoints);
    };
    while (frames-- > 0 && fight.Step()) {
    }
    return trace;
}

}  // namespace

TEST(Fight, AFightEndsWhenOneRobotHasNoHealthLeft) {
    Random::Game.Seed(7);
    HeadlessFight fight(Robots(1), Robots(1), {}, FightHands::Human(7, 0.5f));
    ASSERT_TRUE(fight.Run(180));
    ZELTTagManager& teams = Fight::Current().teams;
    auto* winner = fight.PlayerWon() ? teams.GetCurrentPlayer() : teams.GetCurrentOpponent();
    auto* loser = fight.PlayerWon() ? teams.GetCurrentOpponent() : teams.GetCurrentPlayer();
    EXPECT_GT(winner->m_HealthManager->m_CurrentHealth, 0);
    EXPECT_LE(loser->m_HealthManager->m_CurrentHealth, 0);
}

TEST(Fight, TheSameSeedAndInputsGiveTheSameFightAfterEveryStep) {
    std::string first = Trace(3, 2, 4000);
    EXPECT_GT(first.size(), 4000u * 20);
    Trace(5, 3, 9000);  // another fight between the two compared ones must not change the second one
    EXPECT_EQ(first, Trace(3, 2, 4000));
    EXPECT_NE(first, Trace(4, 2, 4000));
}

TEST(Fight, AFightIsTheSameWithAndWithoutAWindow) {
    std::string unseen = Trace(3, 2, 3000);
    Window::Options options;
    options.offscreen = true;
    if (!Window::Open(options)) GTEST_SKIP() << "no OpenGL on this machine";
    std::string shown = Trace(3, 2, 3000);
    engine::Reset();
    Window::Close();
    EXPECT_TRUE(unseen == shown);
}

TEST(Fight, TeamsFightToTheirLastRobot) {
    for (int size : {2, 3}) {
        Random::Game.Seed(unsigned(size));
        HeadlessFight fight(Robots(size, 200), Robots(size, 200), {}, FightHands::Human(unsigned(size), 0.5f));
        ASSERT_TRUE(fight.Run(600)) << size;
        ZELTTagManager& teams = Fight::Current().teams;
        EXPECT_TRUE(teams.AreAllDead(fight.PlayerWon() ? eRobotType::OPPONENT_ROBOT : eRobotType::USER_ROBOT)) << size;
    }
}

TEST(Fight, AMatchEndsOnceOneSideHasWonMostRounds) {
    for (auto [match, needed] : {std::pair{eMatchType::BestOf3Rounds, 2}, {eMatchType::BestOf5Rounds, 3}}) {
        Random::Game.Seed(11);
        FightSetup setup;
        setup.matchType = match;
        HeadlessFight fight(Robots(1, 100), Robots(1, 100), setup, FightHands::Human(5, 0.5f));
        ASSERT_TRUE(fight.Run(900)) << needed;
        EXPECT_GE(fight.Rounds(), needed);
        EXPECT_LT(fight.Rounds(), 2 * needed);
    }
}

// The icons of abilities disappear with the round, so the abilities must end, too.
TEST(Fight, AbilitiesEndBeforeARoundIsPlayedAgain) {
    FightSetup setup;
    setup.matchType = eMatchType::BestOf3Rounds;
    HeadlessFight fight(Robots(1, 100000), Robots(1, 100000), setup, FightHands::Nothing());
    Fight::Current().rounds.info.m_RoundTime = 5;
    while (!fight.IsFighting()) ASSERT_TRUE(fight.Step());
    Contender& robot = *Fight::Current().teams.GetCurrentPlayer()->ContenderRef();
    auto ability = AbilityCollection::Instance().GetAbility(eCharacterAbility::DAMAGE, true);
    ability->SetDuration(100);
    ability->StartAbilityForced(1);
    robot.m_MyAbilities[ability->m_eAbility] = ability;
    while (GameStateMachine::State != ZELTGameState::Init) ASSERT_TRUE(fight.Step());
    EXPECT_EQ(Fight::Current().rounds.m_currentRoundNumber, 1);
    EXPECT_TRUE(robot.getActiveAbilities().empty());
}

// The last blow can be a normal one, a special move, or the taps after a special move.
TEST(Fight, TheLastBlowOfAFightIsAnnouncedExactlyOnce) {
    struct : engine::Tracked {
        int blows = 0, specials = 0;
    } seen;
    FightEffectEvents::OnLastBlow.Add(&seen, [&](AnimationController* beaten, float) {
        ++seen.blows, seen.specials += States::IsSpecialReaction(beaten->state);
    });
    for (unsigned seed = 1; seed <= 36; ++seed) {
        Random::Game.Seed(seed);
        HeadlessFight fight(Robots(1, 200), Robots(1, 200), {}, FightHands::Human(seed, 0.5f));
        ASSERT_TRUE(fight.Run(300));
        EXPECT_EQ(seen.blows, int(seed));
    }
    EXPECT_GT(seen.specials, 2);
}

TEST(Fight, RepeatingOneBlowSeldomWins) {
    FightSetup setup;
    setup.aiDifficulty = 25;
    setup.playerLevel = 4;
    for (int stick = 0; stick < 5; ++stick)
        for (auto blow : {&FightHands::Light, &FightHands::Heavy}) {
            int won = 0;
            for (unsigned seed = 1; seed <= 20; ++seed) {
                Random::Game.Seed(setup.aiSeed = seed);
                HeadlessFight fight(Robots(1), Robots(1), setup, blow(ANALOG_STATE(stick)));
                ASSERT_TRUE(fight.Run(300));
                won += fight.PlayerWon();
            }
            EXPECT_LE(won, 7) << (blow == &FightHands::Light ? "light " : "heavy ") << NameOf(ANALOG_STATE(stick));
        }
}

// The AI may foresee the next blow, but can't turn a hit into a guard.
TEST(Fight, ARobotThatIsHitStaysInItsReaction) {
    struct : engine::Tracked {
        AnimationController* hit = nullptr;
        int hits = 0, undone = 0;
    } seen;
    AnimationController::OnStateChangeEvent.Add(&seen,
                                                [&](AnimationController* robot, CharacterState, CharacterState now) {
                                                    if (States::IsAttackReaction(now)) seen.hit = robot, ++seen.hits;
                                                });
    FightSetup setup;
    setup.aiDifficulty = 80, setup.playerLevel = 10;
    for (unsigned seed = 1; seed <= 8; ++seed) {
        Random::Game.Seed(setup.aiSeed = seed);
        HeadlessFight fight(Robots(1, 3000), Robots(1, 3000), setup, FightHands::Light(ANALOG_STATE(seed % 5)));
        fight.onStep = [&] {
            AnimationController* robot = std::exchange(seen.hit, nullptr);
            seen.undone += robot && !robot->IsInReaction() && !robot->IsCharacterDead();
        };
        fight.Run(60);
    }
    EXPECT_GT(seen.hits, 100);
    EXPECT_EQ(seen.undone, 0);
}

// A player who only guards, and strikes back after each stopped blow, gets few chances. Some blows can't be stopped by
// a guard.
TEST(Fight, WaitingBehindAGuardSeldomWins) {
    for (int difficulty : {20, 50, 80}) {
        int won = 0;
        for (unsigned seed = 1; seed <= 40; ++seed) {
            FightSetup setup;
            setup.aiDifficulty = difficulty, setup.playerLevel = 10;
            Random::Game.Seed(setup.aiSeed = seed);
            HeadlessFight fight(Robots(1), Robots(1), setup, FightHands::Counter());
            ASSERT_TRUE(fight.Run(300));
            won += fight.PlayerWon();
        }
        EXPECT_LT(won, 12) << "at difficulty " << difficulty;
    }
}

TEST(Fight, FightsWithRandomInputsAllEnd) {
    unsigned fights = std::getenv("TEST_LONG") ? 1000 : 20;
    for (unsigned seed = 1; seed <= fights; ++seed) {
        Random::Game.Seed(seed);
        int robots = 1 + int(seed % 3);
        HeadlessFight fight(Robots(robots, 200), Robots(robots, 200), {}, FightHands::Random(seed));
        EXPECT_TRUE(fight.Run(1200)) << seed;
    }
}
