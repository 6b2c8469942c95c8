#include <fmt/format.h>

#include <cstdlib>
#include <memory>

#include "Test.h"
#include "core/MatchTypes.h"
#include "engine/base/Random.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/match/Fight.h"
#include "fight/match/FightHands.h"
#include "fight/match/GameStateMachine.h"
#include "fight/tag/ZELTTagManager.h"
#include "robots/CharacterDetails.h"
#include "tools/Told.h"
#include "tools/WordHands.h"

// How the AI does over many fights. All chances are fixed by seeds, so that a change of the AI, its tables or the moves
// shows here what it does to the game. `hunter` and `fight_lab` tell more.

namespace {

using Hands = std::function<HeadlessFight::Hands(unsigned seed)>;

struct Opponent {
    int difficulty = 90;
    eAiBalanceInfo behaviour = eAiBalanceInfo::B1_Normal;
    float strong = 1;  // factor on its health and its damage
};

int Wins(int fights, const Opponent& opponent, const Hands& hands) {
    int won = 0;
    for (unsigned seed = 1; seed <= unsigned(fights); ++seed) {
        Random::Game.Seed(seed);
        FightSetup setup;
        setup.aiDifficulty = opponent.difficulty, setup.playerLevel = 10, setup.aiSeed = seed * 2;
        auto robot = HeadlessFight::Robot(600 * opponent.strong, 20 * opponent.strong);
        robot->m_aiType = int(opponent.behaviour);
        HeadlessFight fight({HeadlessFight::Robot()}, {robot}, setup, hands(seed));
        won += fight.Run(300) && fight.PlayerWon();
    }
    return won;
}

// A fight whose chances all come from this seed.
HeadlessFight Begin(unsigned seed, int difficulty, HeadlessFight::Hands hands,
                    Ptr<CharacterDetails> opponent = HeadlessFight::Robot()) {
    Random::Game.Seed(seed);
    FightSetup setup;
    setup.aiDifficulty = difficulty, setup.playerLevel = 10, setup.aiSeed = seed;
    return {{HeadlessFight::Robot()}, {std::move(opponent)}, setup, std::move(hands)};
}

// Presses the same sequence of buttons again and again.
HeadlessFight::Hands BestRow(unsigned seed) {
    const FightControls jab{.light = true}, special{.special = true}, low{.stick = ANALOG_STATE::DOWN, .light = true},
        left{.stick = ANALOG_STATE::LEFT, .light = true};
    return FightHands::Row(seed, {jab, special, low, left}, 14);
}
HeadlessFight::Hands Varied(unsigned seed) { return FightHands::Human(seed, 0.5f); }

struct Step {
    FightControls controls;
    int frames;
};
// Repeats these steps without looking at the fight. A guard and a step back are held, other buttons only pressed.
HeadlessFight::Hands Program(unsigned seed, std::vector<Step> steps) {
    return [steps = std::move(steps), step = std::size_t(-1), left = 0,
            chance = engine::Random(seed)](AnimationController& robot) mutable -> FightControls {
        if (robot.footing.IsOutOfRange() || robot.footing.IsFarRange()) return {.stick = ANALOG_STATE::RIGHT};
        bool isNew = left-- <= 0;
        if (isNew) step = (step + 1) % steps.size(), left = int(float(steps[step].frames) * chance.Range(0.8f, 1.2f));
        const FightControls& now = steps[step].controls;
        bool isHeld = !now.light && !now.heavy && !now.special;
        if (isNew || isHeld) return now;
        return {.stick = robot.footing.IsCloseRange() ? ANALOG_STATE::NULL_ : ANALOG_STATE::RIGHT};
    };
}

}  // namespace

TEST(Opponent, FixedPatternsOfButtonsWinNoMoreThanAVariedPlayer) {
    using enum ANALOG_STATE;
    const FightControls jab{.light = true}, low{.stick = LEFT, .light = true}, hook{.stick = RIGHT, .light = true},
        lowercut{.stick = DOWN, .light = true}, upper{.heavy = true}, charge{.stick = LEFT, .heavy = true},
        turbo{.stick = UP, .heavy = true}, haymaker{.stick = DOWN, .heavy = true}, guard{.block = true},
        special{.special = true};
    struct {
        std::vector<FightControls> row;
        int frames;
    } const rows[] = {{{jab, low}, 14},
                      {{jab, jab, low}, 6},
                      {{jab, low, turbo, charge}, 9},
                      {{low, hook, turbo, charge}, 9},
                      {{jab, special, low, turbo}, 9},
                      {{turbo, haymaker, haymaker, guard}, 9},
                      {{upper, guard, guard, guard}, 9},
                      {{lowercut, special, guard, guard}, 32}};
    int varied = Wins(50, {}, Varied);
    for (std::size_t i = 0; i < std::size(rows); ++i)
        EXPECT_LE(Wins(50, {}, [&](unsigned seed) { return FightHands::Row(seed, rows[i].row, rows[i].frames); }),
                  varied)
            << "row " << i;
}

TEST(Opponent, LearnsAPatternThatIncludesASpecialMove) {
    const FightControls charge{.stick = ANALOG_STATE::LEFT, .heavy = true}, special{.special = true},
        guard{.block = true}, jab{.light = true}, low{.stick = ANALOG_STATE::LEFT, .light = true};
    int varied = Wins(100, {}, Varied);
    auto row = [&](unsigned seed) { return FightHands::Row(seed, {charge, special, guard}, 45); };
    EXPECT_LE(Wins(100, {}, row) * 6, varied);
    auto guarded = [&](unsigned seed) { return FightHands::Row(seed, {charge, guard, special, guard}, 45); };
    EXPECT_LE(Wins(100, {}, guarded) * 4, varied);
    auto quick = [&](unsigned seed) { return FightHands::Row(seed, {jab, low, special, guard}, 27); };
    EXPECT_LE(Wins(100, {}, quick) * 6, varied);
}

// Walking back guards each attack, so it must not serve a player who only strikes when the opponent is open.
TEST(Opponent, BreaksTheGuardOfAPlayerWhoWalksBack) {
    auto retreat = [](unsigned) {
        return [](AnimationController& robot) {
            bool mayStrike = robot.Opponent()->blows.IsOpen() && robot.Opponent()->ClipSeconds() > 0.3f;
            if (mayStrike) return FightControls{.stick = ANALOG_STATE::LEFT, .heavy = true};
            return FightControls{.stick = robot.footing.IsOutOfRange() ? ANALOG_STATE::RIGHT : ANALOG_STATE::LEFT};
        };
    };
    for (int difficulty : {50, 90}) EXPECT_LE(Wins(30, {difficulty}, retreat), 6) << difficulty;
}

// Different heavy attacks from behind a guard. Each of them is rare enough to be no pattern by itself.
TEST(Opponent, LearnsThatAPlayerMostlyUsesHeavyAttacks) {
    using enum ANALOG_STATE;
    auto heavy = [](unsigned seed) {
        return Program(seed, {{{.block = true}, 33},
                              {{.stick = DOWN, .heavy = true}, 3},
                              {{.stick = RIGHT, .heavy = true}, 36},
                              {{.block = true}, 51},
                              {{.heavy = true}, 6},
                              {{.stick = LEFT, .heavy = true}, 36},
                              {{.special = true}, 3}});
    };
    EXPECT_LE(Wins(60, {75}, heavy), 8);
}

// Sequences in which each button has its own time. Both once won two fights in three.
TEST(Opponent, BeatsSequencesOfGuardsAndLightAttacks) {
    using enum ANALOG_STATE;
    const FightControls jab{.light = true}, special{.special = true}, guard{.block = true}, back{.stick = LEFT};
    struct {
        const char* what;
        int difficulty, most;  // of 60 fights
        std::vector<Step> steps;
    } const cases[] = {
        {"taps the guard between attacks", 50, 25, {{guard, 12}, {special, 3}, {jab, 3}, {{.heavy = true}, 3}}},
        {"steps back between attacks", 75, 10, {{special, 3}, {back, 66}, {jab, 24}}},
    };
    for (const auto& one : cases) {
        int won = Wins(60, {one.difficulty}, [&](unsigned seed) { return Program(seed, one.steps); });
        EXPECT_LE(won, one.most) << one.what;
    }
}

// Also prints how many fights each kind of player wins.
TEST(Opponent, LosesMoreOftenToThinkingPlayersThanToBlindlyPressedButtons) {
    auto good = [](unsigned seed) { return FightHands::Human(seed, 0.9f); };
    int fights = std::getenv("TEST_LONG") ? 400 : 60;
    for (int difficulty : {25, 50, 75, 90}) {
        SCOPED_TRACE(difficulty);
        int random = Wins(fights, {difficulty}, FightHands::Random), row = Wins(fights, {difficulty}, BestRow),
            varied = Wins(fights, {difficulty}, Varied), best = Wins(fights, {difficulty}, good);
        fmt::print("difficulty {}: of {} fights random buttons win {}, a row {}, a varied player {}, a good one {}\n",
                   difficulty, fights, random, row, varied, best);
        EXPECT_GT(best, std::min(varied, fights * 19 / 20));  // at low difficulty both win nearly always
        EXPECT_GT(varied, row);
        EXPECT_GT(varied, random);
    }
}

TEST(Opponent, EachStepOfDifficultyMakesItStronger) {
    auto anybody = [](unsigned seed) { return FightHands::Human(seed, 0.1f + 0.2f * float(seed % 5)); };
    bool isLong = std::getenv("TEST_LONG");
    int step = isLong ? 10 : 30, fights = isLong ? 600 : 160, before = fights + 1;
    for (int difficulty = 0; difficulty <= 100; difficulty += step) {
        int won = Wins(fights, {difficulty}, anybody);
        EXPECT_LT(won, before) << difficulty;
        before = won;
    }
    // An opponent at difficulty 0 lets beginners win.
    EXPECT_GT(Wins(120, {0}, [](unsigned seed) { return FightHands::Human(seed, 0.1f); }), 60);
    // A good player can win even at high difficulty.
    EXPECT_GE(Wins(40, {90}, [](unsigned seed) { return FightHands::Human(seed, 0.9f); }), 20);
}

// The AI guards once it has seen a blow for a while, or because it expected a blow after the last hit. It doesn't
// answer a blow with a special move any earlier.
TEST(Opponent, DoesNotReactToABlowThatHasJustBegun) {
    struct Eyes : engine::Tracked {
        int frame = 0, blow = 0, hit = 0, early = 0, late = 0, specials = 0, guarded = 0, longest = 0;
        int told = 0, untold = 0;
        Eyes() {
            AnimationController::OnStateChangeEvent.Add(this, &Eyes::See);
            PanelGameNotificationEvents::OnWordEvent.Add(this, [this](int, const std::string& word, bool) {
                if (word.starts_with("SPECIAL")) told = frame;
            });
        }
        void See(AnimationController* fighter, CharacterState, CharacterState now) {
            if (States::IsReaction(now) || now == CharacterState::GetUp) hit = frame;
            if (fighter->IsUserRobot() && States::IsOffensive(now)) blow = frame;
            bool isAnswer = !fighter->IsUserRobot() && States::IsBlock(now) && frame > blow && frame - hit > 60;
            if (!fighter->IsUserRobot() && States::IsSpecial(now))
                isAnswer = true, ++specials, untold += frame - told < 30 || frame - told > 120;
            if (isAnswer && fighter->Opponent()->IsInOffense()) ++(frame - blow < 15 ? early : late);
        }
    } eyes;
    for (unsigned seed = 1; seed <= 150; ++seed) {
        auto hands = [&](AnimationController& robot) {
            FightControls now{.stick = robot.footing.IsCloseRange() ? ANALOG_STATE::NULL_ : ANALOG_STATE::RIGHT};
            now.light = eyes.frame % 80 == 0, now.heavy = seed % 2 && eyes.frame % 80 == 40;
            return now;
        };
        HeadlessFight fight = Begin(seed, 100, hands);
        fight.onStep = [&] {
            ++eyes.frame;
            AnimationController* opponent = Fight::Current().teams.GetCurrentOpponent();
            bool isGuarding = opponent && opponent->IsInBlock();
            eyes.longest = std::max(eyes.longest, eyes.guarded = isGuarding ? eyes.guarded + 1 : 0);
        };
        fight.Run(60);
    }
    EXPECT_EQ(eyes.early, 0);
    EXPECT_GT(eyes.late, 20);
    EXPECT_GT(eyes.specials, 10);
    EXPECT_EQ(eyes.untold, 0) << "a special move needs a warning";
    EXPECT_LT(eyes.longest, 180);  // frames; no guard lasts for three seconds, not even during a special move
}

// The player holds the guard from half a second after the warning on, whatever the robot is doing then. The guard is up
// in time.
TEST(Opponent, AGuardRaisedAtTheWarningStopsItsSpecialMove) {
    struct Eyes : engine::Tracked {
        int told = 1000, whileOpen = 0, guarded = 0, hit = 0;
        Eyes() {
            PanelGameNotificationEvents::OnWordEvent.Add(this, [this](int side, const std::string& word, bool) {
                if (side != 2 || !word.starts_with("SPECIAL")) return;
                told = 0, whileOpen += Fight::Current().teams.GetCurrentPlayer()->blows.IsOpen();
            });
            AnimationController::OnStateChangeEvent.Add(this, [this](AnimationController* fighter, auto, auto now) {
                if (fighter->IsUserRobot()) return;
                hit += States::IsSpecial(now), guarded += States::IsSpecialFail(now);
            });
        }
    } eyes;
    for (unsigned seed = 1; seed <= 150; ++seed) {
        Random::Game.Seed(seed);
        FightSetup setup;
        setup.aiDifficulty = 90, setup.playerLevel = 10, setup.aiSeed = seed;
        auto hands = [&, blows = FightHands::Random(seed)](AnimationController& robot) mutable {
            constexpr int reads = 28, counts = 80;  // frames after the warning between which the player guards
            FightControls now = blows(robot);
            return eyes.told >= reads && eyes.told < counts ? FightControls{.block = eyes.told > reads} : now;
        };
        HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, setup, hands);
        fight.onStep = [&] { ++eyes.told; };
        fight.Run(60);
    }
    EXPECT_GT(eyes.whileOpen, 5);
    EXPECT_GT(eyes.guarded, 20);
    EXPECT_EQ(eyes.hit, 0);
}

// The player follows the advice 12 to 20 frames after it has appeared, whatever the robot did before. The program
// `press_lab --told` tells more.
TEST(Opponent, TheAdviceOnTheScreenWorks) {
    ObedientHands::Tally all{}, learnt{};  // `learnt`: the player also breaks guards without advice
    for (unsigned seed = 1; seed <= 180; ++seed)
        for (bool breaksGuards : {false, true}) {
            ObedientHands hands(seed, breaksGuards ? learnt : all, {.breaksGuards = breaksGuards});
            auto obeys = [&](AnimationController& robot) { return hands(robot); };
            HeadlessFight fight = Begin(seed, seed % 2 ? 50 : 90, obeys);
            fight.Run(100);
        }
    const ToldWord& guards = learnt[ObedientHands::Guards];
    EXPECT_GT(guards.read, 100);
    EXPECT_GE(guards.worked * 100, guards.read * 55) << "of the guards that the player has seen and answered at once";
    for (std::size_t i = 0; i < ObedientHands::Guards; ++i) {
        SCOPED_TRACE(ObedientHands::Words[i]);
        EXPECT_GE(all[i].read, 8);
        EXPECT_GE(all[i].followed * 100, all[i].read * 80);  // in the other cases, the player had just begun a blow
        EXPECT_GE(all[i].worked * 100, all[i].read * 95);
    }
}

// The AI learns how a player always answers a blow that no guard stops. It then waits until the player has leapt, or
// guards against the player's blow.
TEST(Opponent, LosesLessOftenToPlayersWhoOnlyWaitThanToThoseWhoWatchForGuardBreakers) {
    using enum FightHands::Waiting::Answer;
    const FightHands::Waiting ways[] = {{.heeds = 0.9f},
                                        {.react = 24, .heeds = 0.9f},
                                        {.answers = {LeapLate}, .heeds = 0.9f},
                                        {.answers = {Strike}, .heeds = 0.9f},
                                        {.heeds = 0.9f, .isAtRopes = true},
                                        {.heeds = 0.9f, .wantsSpecials = true}};
    auto wins = [](int difficulty, const FightHands::Waiting& how) {
        return Wins(40, {difficulty}, [&](unsigned seed) { return FightHands::Waiter(seed, how); });
    };
    for (std::size_t i = 0; i < std::size(ways); ++i) EXPECT_LE(wins(75, ways[i]), 22) << "way " << i;
    EXPECT_LE(wins(25, ways[0]), 36);
    EXPECT_LE(wins(75, {.answers = {Read}, .heeds = 0.9f}), 22) << "a player who overlooks one in ten";
    EXPECT_GE(wins(75, {.answers = {Read}}), 36) << "a player who looks each time";
}

// The player guards, leaps back every 45 frames whatever happens, and attacks only while the opponent is open.
TEST(Opponent, BeatsAPlayerWhoKeepsLeapingBack) {
    auto leaper = [] {
        return [frame = 0](AnimationController& robot) mutable -> FightControls {
            if (robot.Opponent()->blows.IsOpen()) return {.heavy = true};
            if (++frame % 45 == 0) return {.stick = ANALOG_STATE::LEFT, .dash = true};
            return {.block = true};
        };
    };
    int won = 0;
    for (unsigned seed = 1; seed <= 30; ++seed) {
        HeadlessFight fight = Begin(seed, 90, leaper());
        EXPECT_TRUE(fight.Run(200)) << "fight " << seed << " doesn't end";
        won += fight.PlayerWon();
    }
    EXPECT_LE(won, 3);
}

// Both players know only the advice on the screen, and follow it nine times in ten. The program `fight_lab --player
// wordfighter` tells more.
TEST(Opponent, AttackingWinsMoreThanOnlyFollowingTheAdvice) {
    using enum WordHands::Way;
    auto wins = [](const Opponent& opponent, WordHands::Way way) {
        return Wins(50, opponent, [=](unsigned seed) {
            auto hands = std::make_shared<WordHands>(seed, 0.9f, way);
            return [=](AnimationController& robot) { return (*hands)(robot); };
        });
    };
    const Opponent opponents[] = {{.difficulty = 50}, {.difficulty = 75}, {.difficulty = 15, .strong = 1.6f}};
    for (const Opponent& opponent : opponents)
        for (WordHands::Way way : {Waits, Pokes})
            EXPECT_GT(wins(opponent, Fights), wins(opponent, way) + 4) << opponent.difficulty << " " << int(way);
}

// After a light blow that its guard has stopped, the AI sometimes waits before it strikes back. A player who guards
// from then on stops these late answers.
TEST(Opponent, AGuardStopsALateAnswerToALightBlow) {
    constexpr int Late = 28, Most = 60;  // an answer counts as late between these frames after the guarded blow
    struct Eyes : engine::Tracked {
        int frame = 0, opened = -1000, begun = 0, guarded = 0, hit = 0, atOnce = 0;
        Eyes() { AnimationController::OnStateChangeEvent.Add(this, &Eyes::See); }
        void See(AnimationController* fighter, CharacterState, CharacterState now) {
            bool isPlayer = fighter->IsUserRobot();
            if (!isPlayer && States::IsBlockReaction(now)) opened = frame, begun = 0;
            if (frame - opened > Most) return;
            if (!isPlayer && States::IsOffensive(now) && begun == 0) begun = frame - opened;
            if (!isPlayer || !States::IsReaction(now) || begun == 0) return;
            if (begun < Late) ++atOnce;
            else ++(States::IsBlockReaction(now) ? guarded : hit);
            opened = -1000;
        }
    } eyes;
    for (unsigned seed = 1; seed <= 60; ++seed) {
        auto hands = [&, blows = Varied(seed)](AnimationController& robot) mutable {
            FightControls now = blows(robot);
            now.heavy = false;
            return eyes.frame - eyes.opened < Most ? FightControls{.block = true} : now;
        };
        HeadlessFight fight = Begin(seed, 75, hands);
        fight.onStep = [&] { ++eyes.frame; };
        fight.Run(60);
    }
    EXPECT_GT(eyes.atOnce, 50);
    EXPECT_GT(eyes.guarded, 12);
    EXPECT_EQ(eyes.hit, 0);
}

// At low difficulty, a player who reads YOU ARE OPEN!, and then guards, stops nearly every blow.
TEST(Opponent, LeavesAnOpenPlayerTimeToGuardAtLowDifficulty) {
    constexpr int Reads = 21, Most = 60;  // frames after YOU ARE OPEN! appears between which the player guards
    struct Eyes : engine::Tracked {
        int told = 1000, guarded = 0, hit = 0;
        Eyes() {
            AnimationController::OnStateChangeEvent.Add(this, &Eyes::See);
            PanelGameNotificationEvents::OnOpenEvent.Add(this, [this](int side, float) {
                if (side == 1 && told > Most) told = 0;
            });
        }
        void See(AnimationController* fighter, CharacterState, CharacterState now) {
            if (!fighter->IsUserRobot() || !States::IsReaction(now) || told > Most) return;
            ++(States::IsBlockReaction(now) ? guarded : hit);
            told = 1000;
        }
    } eyes;
    for (unsigned seed = 1; seed <= 160; ++seed) {
        auto hands = [&, blows = Varied(seed)](AnimationController& robot) mutable {
            FightControls now = blows(robot);
            return eyes.told >= Reads && eyes.told <= Most ? FightControls{.block = true} : now;
        };
        HeadlessFight fight = Begin(seed, 25, hands);
        fight.onStep = [&] { ++eyes.told; };
        fight.Run(60);
    }
    EXPECT_GT(eyes.guarded, 40);
    EXPECT_LE(eyes.hit * 10, eyes.guarded);
}

// The screen advises the player to strike first after leaping back from several blows that no guard stops.
TEST(Opponent, StrikingFirstAsAdvisedStopsItsUnblockableBlow) {
    ObedientHands::Tally all{};
    for (unsigned seed = 1; seed <= 100; ++seed) {
        ObedientHands hands(seed, all, {.waits = true});
        HeadlessFight fight = Begin(seed, seed % 2 ? 50 : 90, [&](AnimationController& robot) { return hands(robot); });
        fight.Run(60);
    }
    const ToldWord& word = all[ObedientHands::StrikeFirst];
    EXPECT_GT(word.read, 50);
    EXPECT_GE(word.worked * 100, word.read * 95);
    EXPECT_EQ(word.untrue, 0);
}

// Waiting until the AI lowers its guard must be worth it, so it guards for a second at most if no blow comes. If it
// lowers the guard too briefly for anybody to see, that counts as one guard. While the screen explains how to break the
// guard, the AI may guard for longer. A player who has shown a pattern may have to wait longer, too, but that happens
// in few fights.
TEST(Opponent, DoesNotStayInItsGuardForLong) {
    constexpr int seen = 15;
    struct Ear : engine::Tracked {
        double advisedTill = 0;
        Ear() {
            PanelGameNotificationEvents::OnAdviceEvent.Add(
                this, [this](int, auto&, float seconds) { advisedTill = Time::Now() + seconds + 0.5; });
        }
    } ear;
    int guards = 0, longFights = 0;
    for (unsigned seed = 1; seed <= 60; ++seed) {
        const HeadlessFight::Hands hands[] = {FightHands::Patient(seed), FightHands::Counter(), Varied(seed)};
        HeadlessFight fight = Begin(seed, seed % 2 ? 25 : 90, hands[seed % 3]);
        int guarded = 0, lowered = 0, longest = 0;
        fight.onStep = [&] {
            const AnimationController* opponent = Fight::Current().teams.GetCurrentOpponent();
            if (!opponent || GameStateMachine::State != ZELTGameState::Fight_With_AI) return;
            bool isStruck = opponent->IsInReaction() || opponent->Opponent()->IsInOffense();
            lowered = opponent->IsInBlock() ? 0 : lowered + 1;
            if (isStruck || Time::Now() < ear.advisedTill || lowered >= seen ||
                !(opponent->IsInBlock() || opponent->IsInIdle()))
                guarded = 0;
            else if (guarded > 0 || lowered == 0) guards += ++guarded == 30;
            longest = std::max(longest, guarded - lowered);
        };
        fight.Run(60);
        longFights += longest > 60;
        EXPECT_LE(longest, 180);
    }
    EXPECT_GT(guards, 50);  // number of guards that have lasted for half a second
    EXPECT_LE(longFights, 6);
}

// Otherwise both robots would only wait for each other behind their guards.
TEST(Opponent, DoesNotWaitLongInFrontOfAGuard) {
    int quiet = 0, longest = 0;
    for (unsigned seed = 1; seed <= 30; ++seed) {
        HeadlessFight fight = Begin(seed, seed % 2 ? 25 : 90, FightHands::Counter());
        fight.onStep = [&] {
            const AnimationController* opponent = Fight::Current().teams.GetCurrentOpponent();
            if (!opponent || GameStateMachine::State != ZELTGameState::Fight_With_AI) return;
            bool areGuarding = opponent->IsInBlock() && opponent->Opponent()->IsInBlock();
            longest = std::max(longest, quiet = areGuarding ? quiet + 1 : 0);
        };
        fight.Run(100);
    }
    EXPECT_GT(longest, 20);
    EXPECT_LE(longest, 60);
}

// If there were no reaction, a fist would touch the robot without any effect.
TEST(Opponent, ShowsAReactionToEachHit) {
    struct Eyes : engine::Tracked {
        AnimationController* struck = nullptr;
        int guarded = 0, hit = 0;
        Eyes() {
            AnimationController::OnStateChangeEvent.Add(this, [this](AnimationController* fighter, auto, auto now) {
                if (fighter->IsUserRobot() || !(States::IsBlockReaction(now) || States::IsAttackReaction(now))) return;
                struck = fighter, ++(States::IsBlockReaction(now) ? guarded : hit);
            });
        }
    } eyes;
    int lost = 0;
    for (unsigned seed = 1; seed <= 60; ++seed) {
        const FightControls charge{.stick = ANALOG_STATE::RIGHT, .heavy = true}, jab{.light = true};
        HeadlessFight fight =
            Begin(seed, 50, seed % 2 ? FightHands::Row(seed, {charge, charge, jab}, 50) : Varied(seed));
        fight.onStep = [&] {
            if (const auto* struck = std::exchange(eyes.struck, nullptr))
                lost += !struck->IsInReaction() && !States::IsBeaten(struck->state);
        };
        fight.Run(60);
    }
    EXPECT_GT(eyes.guarded, 100);
    EXPECT_GT(eyes.hit, 100);
    EXPECT_EQ(lost, 0);
}

// A guard that seems to answer the press would feel like cheating, and so would one that is lowered for a moment only.
// The AI may foresee only players who repeat the same sequence of attacks.
TEST(Opponent, DoesNotRaiseItsGuardJustWhenThePlayerStrikes) {
    struct Eyes : engine::Tracked {
        int frame = 0, blow = -1000, lowered = -1000, lucky = 0, brief = 0, raised = 0;
        bool wasFree = false;
        Eyes() { AnimationController::OnStateChangeEvent.Add(this, &Eyes::See); }
        void See(AnimationController* fighter, CharacterState old, CharacterState now) {
            const AnimationController& other = *fighter->Opponent();
            if (fighter->IsUserRobot()) {
                if (States::IsOffensive(now)) blow = frame, wasFree = other.bIsReadyToAct && !other.IsInBlock();
                return;
            }
            if (States::IsBlock(now) && !States::IsBlock(old) && !States::IsBlockReaction(old)) {
                ++raised, lucky += wasFree && other.IsInOffense() && frame - blow < 12;
                brief += frame - lowered < 25 && !other.IsInOffense();
            }
            lowered = States::IsBlock(old) && (fighter->IsInIdle() || fighter->IsInMovement()) ? frame : -1000;
        }
    } eyes;
    for (unsigned seed = 1; seed <= 100; ++seed) {
        HeadlessFight fight = Begin(seed, seed % 2 ? 50 : 90, Varied(seed));
        fight.onStep = [&] { ++eyes.frame; };
        fight.Run(60);
    }
    EXPECT_GT(eyes.raised, 500);
    EXPECT_LE(eyes.lucky, eyes.raised / 200);
    EXPECT_LE(eyes.brief, eyes.raised / 200);
}

// A player who is free to act sees each blow for long enough to guard. The AI can't take a blow back, just as the
// player can't.
TEST(Opponent, ItsBlowsCanBeSeenComingAndAreNotTakenBack) {
    struct Eyes : engine::Tracked {
        int shown = 0, landed = 0, quickest = 1000, takenBack = 0;
        // `hasLanded`: after its blow has landed, the AI may break it off to guard.
        bool wasFree = false, hasLanded = false;
        Eyes() { AnimationController::OnStateChangeEvent.Add(this, &Eyes::See); }
        void See(AnimationController* fighter, CharacterState old, CharacterState now) {
            if (fighter->IsUserRobot()) {
                bool isHit = States::IsAttackReaction(now) || States::IsBlockReaction(now);
                if (isHit && wasFree) ++landed, quickest = std::min(quickest, shown);
                return;
            }
            bool mayBeFeint = old == CharacterState::PowerfulTurbo;
            float end = States::IsOffensive(old) && !mayBeFeint ? fighter->Info(old)->animOverFrameTime : 0;
            takenBack +=
                States::IsBlock(now) && !hasLanded && fighter->animTime < end - 2 * AnimationController::ReadyEarly;
            if (States::IsOffensive(now)) shown = 0, wasFree = fighter->Opponent()->MayBegin();
        }
    } eyes;
    for (unsigned seed = 1; seed <= 40; ++seed) {
        HeadlessFight fight = Begin(seed, 90, seed % 2 ? Varied(seed) : FightHands::Nothing());
        fight.onStep = [&] {
            const AnimationController& opponent = *Fight::Current().teams.GetCurrentOpponent();
            eyes.hasLanded = opponent.blows.hasLanded;
            eyes.wasFree = eyes.wasFree && opponent.Opponent()->MayBegin();
            ++eyes.shown;
        };
        fight.Run(60);
    }
    EXPECT_GT(eyes.landed, 100);
    EXPECT_GE(eyes.quickest, 17);
    EXPECT_EQ(eyes.takenBack, 0);
}

// While its robot lies on the floor, or just when the fight begins, a player couldn't guard.
TEST(Opponent, DoesNotStrikeAtTheVeryBeginningNorAtAFallenRobot) {
    struct Eyes : engine::Tracked {
        int frame = 0, blows = 0, falls = 0, onFallen = 0, first = 1000;
        Eyes() { AnimationController::OnStateChangeEvent.Add(this, &Eyes::See); }
        void See(AnimationController* fighter, CharacterState, CharacterState now) {
            if (fighter->IsUserRobot()) falls += now == CharacterState::GetUp;
            else if (States::IsOffensive(now)) {
                const AnimationController& player = *fighter->Opponent();
                bool isRising = player.state == CharacterState::GetUp && player.ClipSeconds() > 0.5f;
                onFallen += player.IsDown() && !player.bIsReadyToAct && !isRising;
                if (blows++ == 0) first = std::min(first, frame);
            }
        }
    } eyes;
    for (unsigned seed = 1; seed <= 30; ++seed) {
        HeadlessFight fight = Begin(seed, 75, Varied(seed));
        eyes.frame = eyes.blows = 0;
        fight.onStep = [&] { eyes.frame += fight.IsFighting(); };
        fight.Run(60);
    }
    EXPECT_GE(eyes.first, 52) << "the word that begins the fight still covers the robots";
    EXPECT_GT(eyes.falls, 20);
    EXPECT_EQ(eyes.onFallen, 0);
}

TEST(Opponent, ItsBehavioursAreEquallyHardButFightDifferently) {
    struct Counts {
        int guards = 0, attacks = 0, heavy = 0, dodges = 0;
    };
    struct Eyes : engine::Tracked {
        Counts counts;
        Eyes() { AnimationController::OnStateChangeEvent.Add(this, &Eyes::See); }
        void See(AnimationController* fighter, CharacterState old, CharacterState now) {
            if (fighter->IsUserRobot()) return;
            counts.guards += States::IsBlock(now) && !States::IsBlock(old) && !States::IsBlockReaction(old);
            counts.attacks += States::IsOffensive(now), counts.heavy += States::IsHeavyAttack(now);
            counts.dodges += fighter->IsInDodge();
        }
    };
    auto watch = [](eAiBalanceInfo behaviour) {
        Eyes eyes;
        EXPECT_NEAR(Wins(50, {50, behaviour}, Varied), 41, 9) << NameOf(behaviour);
        return eyes.counts;
    };
    using enum eAiBalanceInfo;
    Counts aggressive = watch(B2_Aggro), defensive = watch(B3_Defensive), wild = watch(B4_Wild),
           ducking = watch(BC_Underground);
    EXPECT_GT(defensive.guards * aggressive.attacks, aggressive.guards * defensive.attacks * 3 / 2);
    EXPECT_GT(wild.heavy * 2, wild.attacks);
    EXPECT_GT(ducking.dodges, 3 * defensive.dodges);
}

// A light robot strikes more often than a heavy one. A robot that fights thoughtfully pauses for longer, and then
// strikes several times.
TEST(Opponent, RobotsHaveARhythmOfTheirOwn) {
    struct Rhythm {
        float blows = 0, quick = 0, late = 0;
    };
    struct Ear : engine::Tracked {
        int frame = 0, last = -1000;
        Rhythm heard;
        Ear() { AnimationController::OnStateChangeEvent.Add(this, &Ear::Hear); }
        void Hear(AnimationController* fighter, CharacterState, CharacterState now) {
            if (fighter->IsUserRobot() || !States::IsOffensive(now)) return;
            int gap = frame - std::exchange(last, frame);
            ++heard.blows, heard.quick += gap<33, heard.late += gap> 108;
        }
    };
    auto listen = [](const char* name) {
        Ear ear;
        for (unsigned seed = 1; seed <= 160; ++seed) {
            HeadlessFight fight = Begin(seed, 50, Varied(seed), HeadlessFight::RobotLike(name));
            fight.onStep = [&] { ++ear.frame; };
            fight.Run(200);
        }
        float pauses = ear.heard.blows - ear.heard.quick;
        float inAMinute = ear.heard.blows / float(ear.frame) * 3600;
        return Rhythm{inAMinute, ear.heard.quick / ear.heard.blows, ear.heard.late / pauses};
    };
    Rhythm heavy = listen("tavro"), light = listen("zada"), thinker = listen("k7r");
    EXPECT_GT(light.blows, 1.1f * heavy.blows);
    EXPECT_GT(light.quick, 1.5f * heavy.quick);
    EXPECT_GT(thinker.quick, 1.2f * light.quick);
    EXPECT_GT(thinker.late, 1.05f * light.late);
}
