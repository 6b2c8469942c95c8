#include "Test.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/AbilityTypes.h"
#include "engine/base/Random.h"
#include "engine/input/Input.h"
#include "engine/scene/Time.h"
#include "fight/ai/NewAIController.h"
#include "fight/ai/NewAISettings.h"
#include "fight/events/PanelGameCameraFadeEvents.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/events/PanelGameZeltQTEEvents.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityCollection.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationControllerObserver.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/fighter/UserInputController.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/HeadlessFight.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightEffectEvents.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/events/TutorialEvents.h"

using enum CharacterState;

namespace {

// Two robots that only do what the test says.
struct Fighter : testing::Test {
    void Begin(float distance = 1.5f, int robots = 1) {
        fight.reset();
        controls = {};
        Random::Game.Seed(1);
        auto team = [=, this] {
            HeadlessFight::Team all;
            for (int i = 0; i < robots; ++i) all.push_back(HeadlessFight::RobotLike(like, 1000, 100));
            return all;
        };
        fight = std::make_unique<HeadlessFight>(team(), team(), FightSetup{},
                                                [this](AnimationController&) { return controls; });
        ASSERT_TRUE(Until([&] { return fight->IsFighting(); }, 60));
        one = Fight::Current().teams.GetCurrentPlayer(), two = Fight::Current().teams.GetCurrentOpponent();
        two->m_objAIComponent->SetEnabled(false);
        two->observer = one->observer = nullptr;
        Place(distance);
        Step(2);
    }
    template <class F>
    bool Until(F condition, float seconds) {
        for (int left = int(seconds * 60); left > 0 && !condition(); --left) fight->Step();
        return condition();
    }
    void Place(float distance) {
        one->transform().SetPosition({-distance / 2, 0, 0});
        two->transform().SetPosition({distance / 2, 0, 0});
    }
    void Step(int frames) {
        while (frames-- > 0) fight->Step();
    }
    void Press(const FightControls& keys) {  // holds the keys for one frame
        controls = keys;
        Step(1);
        controls = {};
    }
    void StepSeconds(float seconds) { Step(int(seconds * 60 + 0.5f)); }
    // Whether the robot is hit although it guards as soon as it can.
    bool IsHitBeforeGuarding(AnimationController& robot) {
        auto isStruck = [&] {
            if (robot.IsReadyToAct()) robot.SetState(UpperBlock, 0);
            return robot.IsInAttackReaction() || robot.IsInBlockReaction();
        };
        return Until(isStruck, 1) && robot.IsInAttackReaction();
    }
    float Lost(const AnimationController* fighter) const {
        return fighter->m_HealthManager->m_FullHealth - fighter->m_HealthManager->m_CurrentHealth;
    }
    float Gauge(const AnimationController* fighter) const { return fighter->battleGauge->m_fBattleGaugePoints; }

    std::string like;  // name of a robot whose body and moves both robots get; empty: a plain robot
    std::unique_ptr<HeadlessFight> fight;
    FightControls controls;
    AnimationController *one = nullptr, *two = nullptr;
};

}  // namespace

TEST_F(Fighter, ABlowHitsMissesOrIsBlockedOrDodged) {
    struct Case {
        const char* what;
        CharacterState attack, defence;
        float distance;
        CharacterState answer;
    };
    const Case cases[] = {
        {"hit", LeftPunch, Stance, 1.5f, LeftPunchReaction},
        {"blocked", LeftPunch, UpperBlock, 1.5f, LeftPunchBlockReaction},
        {"unblockable", PowerfulTurbo, UpperBlock, 1.5f, PowerfulTurboReaction},
        {"dodged", LeftPunch, DodgeLeft, 1.5f, DodgeLeft},
        {"too far", LeftPunch, Stance, 2.6f, Stance},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.what);
        Begin(test.distance);
        for (auto [attacker, victim] : {std::pair(one, two), std::pair(two, one)}) {
            float before = Lost(victim), gauge = Gauge(attacker);
            controls.block = victim == one && test.defence == UpperBlock;
            victim->SetState(test.defence, 0);
            ASSERT_TRUE(attacker->SetState(test.attack, 0));
            float damage = attacker->Info(test.attack)->damageVal * 100;
            if (test.attack == PowerfulTurbo) damage *= 2;  // a guard breaker hurts a guarding robot twice as much
            ASSERT_TRUE(Until(
                [&] { return victim->state == test.answer && attacker->animTime > attacker->HitFrameTime(); }, 1));
            float lost = Lost(victim) - before, gained = Gauge(attacker) - gauge;
            if (States::IsAttackReaction(test.answer)) EXPECT_NEAR(lost, damage, 0.5f);
            else if (States::IsBlockReaction(test.answer)) EXPECT_TRUE(lost > 0 && lost < damage / 4) << lost;
            else EXPECT_EQ(lost, 0);
            float bgp = attacker->Info(test.attack)->bgp;
            EXPECT_EQ(gained, lost == 0 ? 0 : States::IsBlockReaction(test.answer) ? bgp / 2 : bgp);
            controls = {};
            attacker->SetState(Stance, 0), victim->SetState(Stance, 0);
            StepSeconds(1.5f);
            Place(test.distance);
            Step(1);
        }
    }
}

// After a robot's guard has stopped a blow, the robot can hit the attacker with a light blow, if it strikes within a
// quarter of a second. The attacker can't guard in time.
TEST_F(Fighter, AGuardedBlowLeavesTheAttackerOpen) {
    for (CharacterState blow : {LeftPunch, RightPunch, RightHook, LeftUppercut, DoubleUppercut, PowerfulRightHook}) {
        SCOPED_TRACE(NameOf(blow));
        Begin(1.5f);
        for (auto [attacker, guard] : {std::pair(one, two), std::pair(two, one)}) {
            controls.block = guard == one;
            guard->SetState(UpperBlock, 0);
            ASSERT_TRUE(attacker->SetState(blow, 0));
            ASSERT_TRUE(Until([&] { return attacker->blows.IsOpen(); }, 1));
            controls = {};
            StepSeconds(0.25f);
            guard->SetBufferedState(LeftPunch);
            EXPECT_TRUE(IsHitBeforeGuarding(*attacker));
            StepSeconds(1.5f);
            Place(1.5f);
            Step(1);
        }
    }
}

// A key that is pressed during the robot's own blow takes effect after the blow. If the robot is hit long after the
// press, the press is forgotten.
TEST_F(Fighter, ARobotThatIsHitForgetsKeysPressedLongBefore) {
    Begin(3);
    ASSERT_TRUE(one->SetState(PowerfulRightHook, 0));
    StepSeconds(0.1f);
    one->SetBufferedState(LeftPunch);
    StepSeconds(0.6f);
    ASSERT_EQ(one->state, PowerfulRightHook);
    EXPECT_TRUE(Until([&] { return one->state == LeftPunch; }, 1));
    for (bool isLong : {false, true}) {
        Begin(3);
        ASSERT_TRUE(one->SetState(PowerfulRightHook, 0));
        one->SetBufferedState(LeftPunch);
        StepSeconds(isLong ? 0.4f : 0.05f);
        ASSERT_TRUE(one->SetState(States::ReactionTo(LeftPunch), 0));
        EXPECT_EQ(Until([&] { return one->IsInOffense(); }, 1), !isLong);
    }
    Begin(3);
    ASSERT_TRUE(one->SetState(GetUp, 0));
    one->SetBufferedState(LeftPunch);
    EXPECT_FALSE(Until([&] { return one->IsInOffense(); }, 3)) << "pressed while the robot was on the floor";
}

// The player may press the key at any time while the screen says OPEN!, for any blow that a guard could stop.
TEST_F(Fighter, ABlowPressedWhileTheScreenCallsTheOpponentOpenHits) {
    int read = 0, shortest = 99;  // frames for which the screen says OPEN!: in this case, and in the shortest case
    for (const char* robot : {"k7r", "zada", "tavro"})
        for (CharacterState blow : {LeftPunch, RightHook, LeftUppercut, PowerfulRightHook})
            for (ANALOG_STATE stick : {ANALOG_STATE::NULL_, ANALOG_STATE::RIGHT, ANALOG_STATE::DOWN})
                for (bool isHeavy : {false, true})
                    for (float share : {0.0f, 0.3f, 0.6f, 1.0f}) {
                        like = robot;
                        Begin(1.8f);
                        PanelGameNotificationEvents::OnOpenEvent.Add(
                            fight.get(), [&](int, float seconds) { read = int(seconds * 60); });
                        controls.block = true;
                        Step(3);
                        ASSERT_TRUE(two->SetState(blow, 0));
                        ASSERT_TRUE(Until([&] { return two->blows.IsOpen(); }, 1));
                        controls = {};
                        shortest = std::min(shortest, read);
                        int frames = int(share * float(read - 1));
                        Step(frames);
                        Press({.stick = stick, .light = !isHeavy, .heavy = isHeavy});
                        EXPECT_TRUE(IsHitBeforeGuarding(*two))
                            << robot << ", " << NameOf(blow) << ", pressed after " << frames << " of " << read << ": "
                            << NameOf(one->state);
                    }
    EXPECT_GE(shortest, 30) << "time to read the word and to press a key";
}

// YOU ARE OPEN! stays over the player's robot until its guard can stop a blow again, whatever has left the robot open.
TEST_F(Fighter, AHeldGuardFailsOnlyWhileTheScreenCallsTheRobotOpen) {
    enum Why { LightGuarded, HeavyGuarded, HeavyMissed, Stunned, StunnedByABlow };
    for (Why why : {LightGuarded, HeavyGuarded, HeavyMissed, Stunned, StunnedByABlow})
        // Frames from the end of YOU ARE OPEN! to the opponent's next hit; negative: the hit comes first.
        for (int late : {-12, -6, -3, 1, 2, 6, 12}) {
            SCOPED_TRACE(testing::Message() << why << ", " << late);
            Begin(why == HeavyMissed ? 3 : 1.5f);
            double openTill = 0;
            PanelGameNotificationEvents::OnOpenEvent.Add(fight.get(), [&](int side, float seconds) {
                if (side == 1) openTill = Time::Now() + seconds;
            });
            if (why < HeavyMissed) two->SetState(UpperBlock, 0);
            if (why < Stunned) one->SetState(why == LightGuarded ? LeftPunch : LeftUppercut, 0);
            if (why == StunnedByABlow) {
                two->SetState(LeftUppercut, 0);
                ASSERT_TRUE(Until([&] { return one->IsInAttackReaction(); }, 1));
            }
            if (why >= Stunned) one->SetStunStateStunAnim(1.2f);
            controls.block = true;
            ASSERT_TRUE(Until([&] { return openTill > 0; }, 2));
            float before = two->Info(LeftUppercut)->hitFrameTime - float(late) / 60;
            ASSERT_TRUE(Until([&] { return openTill - Time::Now() <= before; }, 2));
            Place(1.5f);
            ASSERT_TRUE(two->SetState(LeftUppercut, 0));
            float lost = Lost(one);
            ASSERT_TRUE(Until([&] { return Lost(one) > lost; }, 1));
            EXPECT_EQ(one->IsInAttackReaction(), Time::Now() < openTill);
            EXPECT_TRUE(late > 0 || one->IsInAttackReaction());
        }
}

// After one mistake, a player who holds the guard may be hit by one heavy blow, but not by the next.
TEST_F(Fighter, AHeldGuardStopsTheSecondHeavyBlow) {
    for (CharacterState blow : {LeftUppercut, AggressiveRightPunch}) {
        SCOPED_TRACE(NameOf(blow));
        Begin();
        two->SetState(UpperBlock, 0);
        one->SetState(LeftUppercut, 0);
        ASSERT_TRUE(Until([&] { return one->blows.IsOpen(); }, 1));
        controls.block = true;
        two->SetState(blow, 0);
        ASSERT_TRUE(Until([&] { return one->IsInAttackReaction(); }, 1));
        ASSERT_TRUE(Until([&] { return two->MayBegin(); }, 2));
        Place(1.5f);
        float lost = Lost(one);
        two->SetState(blow, 0);
        ASSERT_TRUE(Until([&] { return Lost(one) > lost; }, 2));
        EXPECT_TRUE(one->IsInBlockReaction()) << NameOf(one->state);
    }
}

// To hurt twice as much, a slow blow only has to begin while the screen says OPEN!. A quick blow that begins later
// hurts as usual.
TEST_F(Fighter, ABlowHurtsTwiceAsMuchWhileTheScreenCallsTheOpponentOpen) {
    enum When { First, Last, TooLate, Stunned };
    for (When when : {First, Last, TooLate, Stunned}) {
        SCOPED_TRACE(when);
        Begin();
        int read = 0;  // frames for which the screen says OPEN!
        PanelGameNotificationEvents::OnOpenEvent.Add(fight.get(),
                                                     [&](int, float seconds) { read = int(seconds * 60); });
        if (when == Stunned) {
            two->SetStunStateStunAnim(2);
        } else {
            controls.block = true;
            Step(3);
            ASSERT_TRUE(two->SetState(LeftUppercut, 0));
            ASSERT_TRUE(Until([&] { return read > 0; }, 2));
            controls = {};
            Step(when == First ? 0 : when == Last ? read - 1 : read + 1);
        }
        Place(1.5f);
        CharacterState blow = when == TooLate ? LeftPunch : LeftUppercut;
        ASSERT_TRUE(one->SetState(blow, 0));
        ASSERT_TRUE(Until([&] { return Lost(two) > 0; }, 1));
        EXPECT_NEAR(Lost(two), one->Info(blow)->damageVal * 100 * (when == TooLate ? 1 : 2), 1);
    }
}

// A blow that is clearly earlier stops the other one. If it is ahead by only a few frames, which nobody can see, both
// hit. No side has an advantage.
TEST_F(Fighter, BlowsAtTheSameTimeHitBothRobots) {
    for (CharacterState blow : {LeftPunch, DoubleUppercut})
        for (int lead : {-8, -4, -1, 0, 1, 4, 8}) {
            SCOPED_TRACE(testing::Message() << NameOf(blow) << ", " << lead);
            Begin();
            (lead < 0 ? one : two)->SetState(blow, 0);
            Step(std::abs(lead));
            (lead < 0 ? two : one)->SetState(blow, 0);
            StepSeconds(blow == LeftPunch ? 0.4f : 0.8f);
            EXPECT_EQ(Lost(one) > 0, lead > -8);
            EXPECT_EQ(Lost(two) > 0, lead < 8);
            if (std::abs(lead) < 8) {
                EXPECT_EQ(Lost(one), Lost(two));
                EXPECT_EQ(Gauge(one), Gauge(two));
            }
            if (lead == 0) {
                EXPECT_NEAR(one->transform().Position().x, -two->transform().Position().x, 0.001f);
            }
        }
}

// A robot that has struck harder has done more damage, but can't act earlier.
TEST_F(Fighter, AfterATradeOfBlowsBothRobotsCanActAgainAtTheSameTime) {
    constexpr CharacterState blows[] = {LeftPunch, RightPunch, LeftUppercut, AggressiveRightPunch};
    for (CharacterState own : blows)
        for (CharacterState his : blows) {
            SCOPED_TRACE(testing::Message() << NameOf(own) << " and " << NameOf(his));
            Begin();
            auto begin = [](AnimationController* robot, CharacterState blow) {
                return [=] { robot->SetState(blow, 0); };
            };
            int early = int(60 * (one->Info(own)->hitFrameTime - two->Info(his)->hitFrameTime));
            auto first = early > 0 ? begin(one, own) : begin(two, his),
                 second = early > 0 ? begin(two, his) : begin(one, own);
            first(), Step(std::abs(early)), second();
            ASSERT_TRUE(Until([&] { return one->IsInAttackReaction() && two->IsInAttackReaction(); }, 1));
            int ahead = 0;  // frames by which `one` can act earlier than `two`
            for (int left = 90; left > 0 && !(one->MayBegin() && two->MayBegin()); --left)
                Step(1), ahead += one->MayBegin() - two->MayBegin();
            EXPECT_TRUE(one->MayBegin() && two->MayBegin());
            EXPECT_LE(std::abs(ahead), 1);
        }
}

// The robot that gets up loses no health, and the blow doesn't count for the attacker's combo.
TEST_F(Fighter, ABlowAtARobotThatGetsUpIsNoHit) {
    Begin();
    two->SetState(GetUp, 0);
    Step(3);
    one->SetState(LeftPunch, 0);
    StepSeconds(0.3f);
    EXPECT_EQ(two->state, GetUp);
    EXPECT_EQ(Lost(two), 0);
    EXPECT_EQ(one->blows.comboCounter, 0);
}

TEST_F(Fighter, ASpecialMoveCanHitMissOrBeBlocked) {
    struct Case {
        const char* what;
        CharacterState defence;
        float distance;
        CharacterState performer, victim;
    };
    for (const Case& test : {Case{"connects", Stance, 1.5f, SpecialMove2, SpecialMove2Reaction},
                             Case{"blocked", UpperBlock, 1.5f, SpecialMove2Fail, UpperBlock},
                             Case{"misses", Stance, 4, SpecialMove2Fail, Stance}}) {
        for (bool isPlayers : {true, false}) {
            SCOPED_TRACE(std::string(test.what) + (isPlayers ? " for the player" : " for the opponent"));
            Begin(test.distance);
            AnimationController &performer = isPlayers ? *one : *two, &victim = isPlayers ? *two : *one;
            performer.battleGauge->SetBattleGaugePoints(250);
            controls.block = &victim == one && test.defence == UpperBlock;
            victim.SetState(test.defence, 0);
            StepSeconds(0.25f);  // so that a guard is up before the special move begins
            performer.specials.PerformSpecialMove(performer.battleGauge->GetSpecialmove());
            controls = {};
            EXPECT_EQ(performer.state, test.performer);
            EXPECT_EQ(victim.state, test.victim);
            EXPECT_EQ(Gauge(&performer), 50);
            bool isScene = test.performer == SpecialMove2;
            EXPECT_EQ(GameStateMachine::State, isScene ? ZELTGameState::Special : ZELTGameState::Fight_With_AI);
            ASSERT_TRUE(Until([&] { return performer.IsInIdle() && victim.IsInIdle(); }, 6));
            EXPECT_EQ(GameStateMachine::State, ZELTGameState::Fight_With_AI);
            EXPECT_EQ(Lost(&victim) > 300, isScene);
            if (!isScene) continue;
            performer.SetState(LeftPunch, 0);  // the performer can strike again at once
            EXPECT_TRUE(Until([&] { return victim.IsInAttackReaction(); }, 1));
        }
    }
}

// A guard that is raised just when the player presses the key would look as if the AI read the player's buttons, so it
// doesn't stop the special move. A guard that has just stopped a blow was visible for long enough.
TEST_F(Fighter, OnlyAGuardThatWasVisibleBeforeStopsASpecialMove) {
    enum Guard { New, Old, Struck };
    for (Guard guard : {New, Old, Struck}) {
        SCOPED_TRACE(guard);
        Begin(1.5f);
        two->SetState(UpperBlock, 0);
        StepSeconds(guard == New ? 0.05f : 0.4f);
        if (guard == Struck) {
            one->SetState(LeftPunch, 0);
            ASSERT_TRUE(Until([&] { return two->IsInBlockReaction(); }, 1));
            ASSERT_TRUE(Until([&] { return !two->IsInBlockReaction(); }, 1));
            two->SetState(UpperBlock, 0);
            Step(1);
        }
        one->specials.PerformSpecialMove(SpecialMove1);
        EXPECT_EQ(one->state, guard == New ? SpecialMove1 : SpecialMove1Fail);
    }
}

// In the tutorial the player has full energy, but doesn't know yet that a guard stops special moves.
TEST_F(Fighter, InTheTutorialAGuardStopsASpecialMoveOnlyAfterTheScreenHasSaidOpen) {
    struct Guided {
        Guided() { TutorialEvents::_tutorial = eTutorial::GAMEPLAY_2; }
        ~Guided() { TutorialEvents::_tutorial = eTutorial::NONE; }
    } guided;
    for (bool hasRead : {false, true}) {
        SCOPED_TRACE(hasRead);
        Begin(1.5f);
        one->battleGauge->SetBattleGaugePoints(250);
        if (hasRead) {
            controls.block = true;
            StepSeconds(0.25f);
            two->SetState(LeftPunch, 0);
            ASSERT_TRUE(Until([&] { return two->blows.IsOpen(); }, 1));
            ASSERT_TRUE(Until([&] { return two->IsInIdle(); }, 2));
            controls = {};
        }
        two->SetState(UpperBlock, 0);
        StepSeconds(0.4f);
        one->specials.PerformSpecialMove(SpecialMove1);
        EXPECT_EQ(one->state, hasRead ? SpecialMove1Fail : SpecialMove1);
    }
}

// The screen must not tell the outcome before the fist is seen to arrive, whatever the guarding robot does meanwhile.
TEST_F(Fighter, TheScreenTellsTheOutcomeOfASpecialMoveWhenItLands) {
    for (bool isPlayers : {true, false})
        for (bool isGuarded : {true, false}) {
            SCOPED_TRACE(testing::Message() << isPlayers << isGuarded);
            Begin(isGuarded ? 1.5f : 4);
            AnimationController &performer = isPlayers ? *one : *two, &victim = isPlayers ? *two : *one;
            int told = 0;
            PanelGameNotificationEvents::OnUpdateMoveEvent.Add(fight.get(),
                                                               [&](int, const std::string&, float) { ++told; });
            controls.block = isGuarded && !isPlayers;
            victim.SetState(isGuarded ? UpperBlock : Stance, 0);
            StepSeconds(0.25f);
            performer.specials.PerformSpecialMove(SpecialMove1);
            controls = {.light = isGuarded};
            ASSERT_TRUE(Until([&] { return performer.ClipSeconds() > SpecialMoves::FailedLandsAt - 0.02f; }, 1));
            EXPECT_EQ(told, 0);
            EXPECT_EQ(victim.state, isGuarded ? UpperBlock : Stance);
            Step(2);
            EXPECT_EQ(told, 1);
            EXPECT_EQ(victim.state, isGuarded ? SpecialMove1BlockReaction : Stance);
            EXPECT_TRUE(performer.blows.IsOpen());
        }
}

// Both robots begin a blow at nearly the same moment. When the player can read the advice to leap back, the player's
// own blow has already begun.
TEST_F(Fighter, ABlowCanBeBrokenOffToLeapBackFromAGuardBreaker) {
    for (auto [blow, leaps] : {std::pair(PowerfulTurbo, true), std::pair(RightHook, false)}) {
        Begin();
        ASSERT_TRUE(two->SetState(blow, 0));
        Step(2);
        ASSERT_TRUE(one->SetState(PowerfulTurbo, 0));
        Step(4);
        ASSERT_GT(one->SecondsUntilHit(), 0);
        Press({.stick = ANALOG_STATE::LEFT, .dash = true});
        EXPECT_EQ(one->state == DashBackward, leaps);
    }
}

// A guard key that is pressed during a leap raises the guard in time. A robot that has left its guard for a blow is
// hit.
TEST_F(Fighter, AGuardKeyHeldInTimeStopsASpecialMove) {
    Begin();
    one->SetState(DashBackward, 0);
    Step(1);
    controls.block = true;
    Step(2);
    ASSERT_EQ(one->state, DashBackward);
    two->specials.PerformSpecialMove(SpecialMove1);
    EXPECT_EQ(one->state, UpperBlock);

    Begin();
    two->SetState(UpperBlock, 0);
    Step(1);
    two->SetState(RightPunch, 0);
    Step(1);
    one->specials.PerformSpecialMove(SpecialMove1);
    EXPECT_EQ(two->state, SpecialMove1Reaction);
}

TEST_F(Fighter, ABlowIsHeardWhereItLands) {
    Begin();
    std::vector<std::pair<int, float>> heard;
    FightSoundEvents::OnPlayHitSound.Add(fight.get(), [&](int striker, eRobotSize, const std::string&,
                                                          glm::vec3 place) { heard.emplace_back(striker, place.x); });
    ASSERT_TRUE(one->SetState(LeftPunch, 0));
    ASSERT_TRUE(Until([&] { return two->IsInAttackReaction(); }, 1));
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_EQ(heard[0].first, 1);
    // Not exactly there, because the blow pushes the robot back a little.
    EXPECT_NEAR(heard[0].second, two->transform().Position().x, 0.1f);
}

TEST_F(Fighter, AfterASpecialMoveTheFightWaitsUntilTheScreenIsClear) {
    Begin();
    double clearAt = 0;
    PanelGameCameraFadeEvents::OnFadeInEvent.Add(fight.get(), [&](float seconds) { clearAt = Time::Now() + seconds; });
    one->specials.hasTaunted = true;
    one->battleGauge->SetBattleGaugePoints(250);
    one->specials.PerformSpecialMove(SpecialMove2);
    ASSERT_TRUE(Until([&] { return clearAt > 0; }, 10));
    controls.light = true;
    ASSERT_TRUE(Until([&] { return one->IsInOffense(); }, 5));
    EXPECT_GE(Time::Now(), clearAt - 2 * Time::FrameSeconds);
}

// After a special move that misses, the robot draws back, but the opponent's next blow still reaches it.
TEST_F(Fighter, AMissedSpecialMoveLeavesTheRobotOpen) {
    constexpr int read = 20;  // frames that the player needs to see that the opponent is open
    for (CharacterState answer : {LeftPunch, LeftUppercut, PowerfulRightHook}) {
        SCOPED_TRACE(NameOf(answer));
        Begin();
        Begin(two->Info(SpecialMove1)->hitRange + 0.5f);
        two->specials.PerformSpecialMove(SpecialMove1);
        ASSERT_TRUE(Until([&] { return two->blows.IsOpen(); }, 2));
        Step(read);
        ASSERT_TRUE(one->SetState(answer, 0));
        EXPECT_TRUE(IsHitBeforeGuarding(*two));
    }
}

TEST_F(Fighter, TapsMakeThePlayersSpecialMoveHurtMoreAndTheOpponentsLess) {
    float lost[2][2];
    for (bool isPlayers : {true, false})
        for (bool taps : {false, true}) {
            Begin();
            controls = {};
            (isPlayers ? one : two)->specials.PerformSpecialMove(SpecialMove1);
            controls.tap = taps;
            ASSERT_TRUE(Until([&] { return one->IsInIdle() && two->IsInIdle(); }, 6));
            lost[isPlayers][taps] = Lost(isPlayers ? two : one);
        }
    EXPECT_NEAR(lost[true][true], 1.5f * lost[true][false], 1) << "half as much again, as the player is told";
    EXPECT_NEAR(lost[false][false], 1.5f * lost[false][true], 1);
}

// The player's taps during the special move are counted before the stun begins.
TEST_F(Fighter, TapsAlsoChangeTheDamageOfASpecialMoveThatStuns) {
    for (bool isPlayers : {true, false}) {
        float lost[2];
        for (bool stuns : {false, true}) {
            Begin();
            AnimationController &performer = isPlayers ? *one : *two, &victim = isPlayers ? *two : *one;
            Contender& robot = *performer.m_ContenderRef;
            auto stun = AbilityCollection::Instance().GetAbility(eCharacterAbility::STUN, true);
            stun->Init(&robot);
            stun->m_eTriggerType = eAbilityTriggerType::SPECIAL_SUCCESS;
            stun->SetDynamicProbability();
            stun->SetDuration(2);
            if (stuns) robot.m_MyAbilities[stun->m_eAbility] = stun;
            performer.specials.PerformSpecialMove(SpecialMove1);
            controls.tap = isPlayers;
            ASSERT_TRUE(Until([&] { return performer.IsInIdle(); }, 6));
            ASSERT_TRUE(Until([&] { return victim.IsInIdle(); }, 6));
            controls = {};
            lost[stuns] = Lost(&victim);
        }
        EXPECT_NEAR(lost[true], lost[false], 1) << isPlayers;
    }
}

// If an ability's time is up during a special move, the ability waits for the end of the move. If the move starts the
// ability again, it must run on.
TEST_F(Fighter, AnAbilityThatExpiresDuringASpecialMoveRunsOnIfTheMoveRestartsIt) {
    Begin();
    auto ability = AbilityCollection::Instance().GetAbility(eCharacterAbility::DAMAGE, true);
    ability->Init(one->m_ContenderRef.Get());
    ability->m_eTriggerType = eAbilityTriggerType::SPECIAL_SUCCESS;
    ability->SetDynamicProbability();
    ability->SetDuration(0.1f);
    one->m_ContenderRef->m_MyAbilities[ability->m_eAbility] = ability;
    ability->StartAbilityForced(1);
    one->specials.PerformSpecialMove(SpecialMove1);
    ASSERT_TRUE(Until([&] { return ability->IsHolding(); }, 6));
    ability->SetDuration(5);
    ASSERT_TRUE(Until([&] { return !one->IsInSpecialMoveSuccess(); }, 6));
    EXPECT_TRUE(ability->IsActive());
    EXPECT_FALSE(ability->IsHolding());
}

// If a stun broke the special move off, the move would do less damage, and the player's stick would go on waiting for
// taps.
TEST_F(Fighter, AStunWaitsForTheEndOfASpecialMove) {
    enum Who { Nobody, Performer, Victim };
    float lost[3];
    for (Who who : {Nobody, Performer, Victim}) {
        Begin();
        one->specials.PerformSpecialMove(SpecialMove1);
        StepSeconds(0.3f);
        AnimationController& stunned = who == Performer ? *one : *two;
        if (who != Nobody) stunned.SetStunStateStunAnim(6);
        ASSERT_TRUE(Until([&] { return !one->IsInSpecialMoveSuccess() && !two->IsInSpecialMoveReaction(); }, 6));
        lost[who] = Lost(two);
        EXPECT_NEAR(lost[who], lost[Nobody], 1) << who;
        EXPECT_FALSE(InputBuffer::bIsSwipeEnable) << who;
        EXPECT_EQ(stunned.state == Stun, who != Nobody) << who;
    }
}

// The loser's parts are torn off at the end of a fight. If a special move still ran then, the player's stick would
// still wait for taps in the next round.
TEST_F(Fighter, ASpecialMoveEndsBeforeTheRipOffBegins) {
    struct Ripper : AnimationControllerObserver {
        void StateSet(CharacterState, AnimationController*) override {}
        void Collided() override {}
        void OnHitFrame(AnimationController*) override {}
        bool RipCondition() override {
            Fight::Current().teams.GetCurrentOpponent()->ending.PerformRipOffOnQTESuccess(false);
            return true;
        }
        void CheckHitStatus(CharacterState) override {}
        void ResetDecisions() override {}
    };
    Begin();
    one->observer = SceneObject::New("Ripper")->Add<Ripper>();
    one->m_HealthManager->SetCurrentHealth(10);
    two->specials.PerformSpecialMove(SpecialMove1);
    ASSERT_TRUE(Until([&] { return two->state == RipOff; }, 6));
    EXPECT_FALSE(InputBuffer::bIsSwipeEnable);
    EXPECT_FALSE(one->myMoveSet->isRootMotionOn || two->myMoveSet->isRootMotionOn);
}

TEST_F(Fighter, ATeamMateWhoEntersTheFightStopsInFrontOfTheOpponent) {
    Begin(0.8f, 2);
    for (int next : {1, 0}) {  // index of the team mate who comes in; the second one has already fought
        Fight::Current().teams.SwapRobot(eRobotType::OPPONENT_ROBOT, next, GetOut);
        AnimationController& incoming = *Fight::Current().teams.GetCurrentOpponent();
        Place(0.8f);
        incoming.transform().SetPosition({0.4f, 0, 0});
        ASSERT_TRUE(Until([&] { return incoming.state != GetIn; }, 2));
        EXPECT_GE(incoming.transform().Position().x - one->transform().Position().x, 0.75f) << next;
    }
}

// The player can tap to reduce the damage, so a part of it is taken only after the special move.
TEST_F(Fighter, ARobotBeatenByLateDamageOfASpecialMoveIsBeatenByThatMove) {
    Begin();
    CharacterState beatenBy = None;
    FightEffectEvents::OnLastBlow.Add(
        fight.get(), [&](AnimationController* beaten, float) { beatenBy = beaten->ending.BeatenBy(); });
    one->m_HealthManager->SetCurrentHealth(0.3f * one->m_HealthManager->FullHealth());
    two->specials.PerformSpecialMove(SpecialMove1);
    ASSERT_TRUE(Until([&] { return one->IsCharacterDead(); }, 6));
    EXPECT_NE(two->state, SpecialMove1);
    EXPECT_EQ(beatenBy, SpecialMove1);
}

// A special move leaves the opponent's robot weak, and then the player's taps beat it. The team mate who comes in
// hasn't been hit, so its ability for low health must not start.
TEST_F(Fighter, ABeatenRobotStartsNoLowHealthAbilityOfItsTeamMate) {
    Begin();
    one->specials.PerformSpecialMove(SpecialMove1);
    ASSERT_TRUE(Until([&] { return two->IsInIdle(); }, 6));
    const float untapped = Lost(two);

    Begin(1.5f, 2);
    const ZELTTagTeam& team = *Fight::Current().teams.OpponentTagTeam();
    auto give = [](Contender& robot) {
        auto ofWeak = AbilityCollection::Instance().GetAbility(eCharacterAbility::DAMAGE, true);
        ofWeak->Init(&robot);
        ofWeak->m_eTriggerType = eAbilityTriggerType::LOW_HEALTH;
        ofWeak->SetDynamicProbability();
        return robot.m_MyAbilities[ofWeak->m_eAbility] = ofWeak;
    };
    auto ability = give(*team.Member(1)->m_contender);
    two->m_HealthManager->SetCurrentHealth(untapped + 10);
    one->specials.PerformSpecialMove(SpecialMove1);
    controls.tap = true;
    ASSERT_TRUE(Until([&] { return Fight::Current().teams.GetCurrentOpponent() != two; }, 6));
    controls = {};
    for (int frame = 0; frame < 60; ++frame, Step(1)) ASSERT_FALSE(ability->IsActive()) << frame;
}

// Smash chips raise the damage of the first special move, and style chips that of the second. Steal chips turn a share
// of the third one's damage into health for the attacker.
TEST_F(Fighter, ChipsStrengthenSpecialMoves) {
    const CARD_DAMAGE_DATA& n = GameVariables::Instance().CardDamageVariables;
    auto perform = [this](CharacterState move) {
        one->specials.PerformSpecialMove(move);
        return Until([&] { return one->IsInIdle() && two->IsInIdle(); }, 15);
    };
    float lost[2];
    for (CharacterState move : {SpecialMove1, SpecialMove2}) {
        for (int chips : {0, GameVariables::Instance().CharData.MAX_SMASH_SKILL_PER_CHAR}) {
            Begin();
            two->m_HealthManager->m_FullHealth = 10000;  // enough to survive
            two->m_HealthManager->SetCurrentHealth(10000);
            CharacterDetails& robot = *one->m_CharacterDetailsRef;
            (move == SpecialMove1 ? robot.m_iCountAppliedSmashSkill : robot.m_iCountAppliedStyleSkill) = chips;
            ASSERT_TRUE(perform(move));
            lost[chips > 0] = Lost(two);
        }
        float more = n.DAMAGE_SMASH_MAX - 1;
        EXPECT_NEAR(lost[1], lost[0] * (move == SpecialMove1 ? 1 + more : 1 + more / 2), 1);
    }

    Begin();
    for (auto* robot : {one, two}) robot->m_HealthManager->m_FullHealth = 10000;
    two->m_HealthManager->SetCurrentHealth(10000);
    one->m_HealthManager->SetCurrentHealth(100);
    one->m_CharacterDetailsRef->m_iCountAppliedStealSkill = GameVariables::Instance().CharData.MAX_STEAL_SKILL_PER_CHAR;
    ASSERT_TRUE(perform(SpecialMove3));
    EXPECT_GT(Lost(two), 100);
    EXPECT_NEAR(one->m_HealthManager->m_CurrentHealth - 100, Lost(two) * (n.DAMAGE_STEAL_SIG_MAX - 1), 2);
}

TEST_F(Fighter, TheStrongestSpecialMoveBreaksTheBigScreens) {
    Begin();
    bool isBroken = false;
    FightEffectEvents::OnBigScreenShatterEvent.Add(fight.get(), [&] { isBroken = true; });
    one->specials.PerformSpecialMove(SpecialMove3);
    EXPECT_TRUE(Until([&] { return isBroken; }, 5));
}

TEST_F(Fighter, TapsOnTheScreenStrengthenASpecialMove) {
    float lost[2];
    for (int taps : {0, 1}) {
        Begin();
        one->specials.PerformSpecialMove(SpecialMove1);
        for (int frame = 0; !one->IsInIdle() || !two->IsInIdle(); ++frame) {
            ASSERT_LT(frame, 6 * 60);
            if (taps && frame % 4 < 2)
                Input::FeedFinger(0, frame % 4 ? FingerPhase::Ended : FingerPhase::Began, {100, 0});
            Step(1);
        }
        lost[taps] = Lost(two);
    }
    EXPECT_GT(lost[1], lost[0] + 50);
}

// After the last blow, the player can finish the opponent's last robot with taps. If they succeed, the robot loses a
// part. Otherwise it just falls.
TEST_F(Fighter, ABeatenOpponentIsRippedApartOrFalls) {
    for (bool isWon : {true, false}) {
        Begin();
        fight->ripOffSkill = isWon ? 1 : 0;
        int asked = 0;
        PanelGameZeltQTEEvents::OnStartRipOffQteEvent.Add(fight.get(), [&] { ++asked; });
        two->m_HealthManager->SetCurrentHealth(10);
        one->SetState(LeftPunch, 0);
        ASSERT_TRUE(Until([&] { return two->IsAboutToDie(); }, 2));
        EXPECT_EQ(asked, 0);  // the game asks for taps only after it has shown the last blow
        ASSERT_TRUE(Until([&] { return asked == 1; }, 3));
        ASSERT_TRUE(Until([&] { return two->state == (isWon ? RipOffReaction : FallDown); }, 5));
        ASSERT_TRUE(Until([&] { return one->state == Win; }, 6));
        EXPECT_TRUE(fight->Run(10));
        EXPECT_TRUE(fight->PlayerWon());
    }
}

TEST_F(Fighter, AStunnedRobotCannotAct) {
    Begin();
    float saidOpen = 0;  // sum of the seconds for which YOU ARE OPEN! was to be shown
    PanelGameNotificationEvents::OnOpenEvent.Add(fight.get(),
                                                 [&](int side, float seconds) { saidOpen += side == 1 ? seconds : 0; });
    one->SetStunStateStunAnim(1);
    StepSeconds(0.5f);
    one->SetStunStateStunAnim(1);  // the second stun replaces the first
    EXPECT_EQ(saidOpen, 2);
    controls.light = true;
    StepSeconds(0.8f);
    EXPECT_EQ(one->state, Stun);
    StepSeconds(0.3f);
    EXPECT_FALSE(one->m_isInStunAnim);
    EXPECT_TRUE(one->IsInOffense());
}

TEST_F(Fighter, TheAbilityForASureCriticalHitEndsAfterOneBlow) {
    Begin();
    Contender& attacker = *one->m_ContenderRef;
    attacker.critDamage = 1;
    auto sure = AbilityCollection::Instance().GetAbility(eCharacterAbility::CRITICAL_NEXT_ALL, true);
    sure->Init(&attacker);
    sure->SetDuration(10);
    attacker.m_MyAbilities[sure->m_eAbility] = sure;
    sure->StartAbilityForced(1);
    for (bool isSure : {true, false}) {
        one->SetState(LeftPunch, 0);
        StepSeconds(1);
        EXPECT_EQ(two->m_HealthManager->critDamageDone > 0, isSure);
        EXPECT_FALSE(sure->IsActive());
        Place(1.5f);
    }
}

// Each blow of a combo hurts less than the one before, unless it is critical.
TEST_F(Fighter, ACriticalHitHurtsMoreThanThePlainOneBeforeIt) {
    Begin();
    Contender& attacker = *one->m_ContenderRef;
    attacker.critDamage = 0.3f;
    std::vector<float> hurt;
    for (float chance : {0.0f, 0.0f, 1.0f}) {
        attacker.critPercent = chance;
        float before = Lost(two);
        ASSERT_TRUE(Until([&] { return hurt.empty() || one->blows.MayFlowOn(); }, 1));
        one->SetState(LeftPunch, 0);
        ASSERT_TRUE(Until([&] { return Lost(two) > before; }, 1));
        hurt.push_back(Lost(two) - before);
    }
    EXPECT_EQ(two->blows.hitsInARow, 3);
    EXPECT_LT(hurt[1], hurt[0]);
    EXPECT_GT(hurt[2], hurt[1] * 1.2f);
}

TEST_F(Fighter, AnAbilityWithoutAnEndLastsTheWholeFight) {
    Begin(3);
    Contender& robot = *one->m_ContenderRef;
    auto endless = AbilityCollection::Instance().GetAbility(eCharacterAbility::ENERGY_GAIN, true);
    endless->Init(&robot);
    endless->SetDuration(-1);
    robot.m_MyAbilities[endless->m_eAbility] = endless;
    endless->StartAbilityForced(1);
    StepSeconds(2);
    EXPECT_TRUE(endless->IsActive());
    EXPECT_GT(Gauge(one), 0);
}

// The team and the map node can make a stun longer. Before the fight, the ability's text has told the player the total
// time.
TEST_F(Fighter, AStunLastsAsLongAsItsTextSays) {
    Begin();
    Contender& robot = *one->m_ContenderRef;
    auto stun = AbilityCollection::Instance().GetAbility(eCharacterAbility::STUN, true);
    stun->Init(&robot);
    stun->SetDuration(1);
    stun->AdjustSynergyDuration(1.5f);
    stun->SetEnhanceDuration(2);
    robot.m_MyAbilities[stun->m_eAbility] = stun;
    stun->StartAbilityForced(1);
    StepSeconds(2.9f);
    EXPECT_TRUE(two->m_isInStunAnim);
    StepSeconds(0.2f);
    EXPECT_FALSE(two->m_isInStunAnim);
}

TEST_F(Fighter, APunchPressedDuringAnotherOneFollowsIt) {
    Begin();
    auto press = [&](bool light, bool heavy) {
        controls.light = light, controls.heavy = heavy;
        Step(1);
        controls.light = controls.heavy = false;
        Step(1);
    };
    press(true, false);
    EXPECT_EQ(one->state, LeftPunch);
    StepSeconds(0.2f);
    press(false, true);
    EXPECT_EQ(one->state, LeftPunch);
    StepSeconds(0.25f);
    EXPECT_EQ(one->state, LeftUppercut);
    StepSeconds(2);
    EXPECT_EQ(one->state, Stance);

    controls.stick = ANALOG_STATE::RIGHT;  // with a direction, the same key strikes another blow
    press(true, false);
    EXPECT_EQ(one->state, RightPunch);
}

// The heavy blow may be pressed before the third light one has landed, or just after. The light blows must not push the
// opponent out of reach, even if the robots are light.
TEST_F(Fighter, AHeavyBlowCanEndAComboOfLightOnes) {
    for (const char* robot : {"bulwark", "k7r", "hopsy"})
        for (int pressed : {2, 10, 18}) {
            SCOPED_TRACE(testing::Message() << robot << ", " << pressed);
            like = robot;
            Begin();
            one->SetState(LeftPunch, 0);
            for (int hits = 1; hits < 3; ++hits) {
                ASSERT_TRUE(Until([&] { return one->blows.MayFlowOn(); }, 1));
                one->SetState(LeftPunch, 0);
            }
            Step(pressed);
            Press({.heavy = true});
            ASSERT_TRUE(Until([&] { return one->state == LeftUppercut; }, 0.5f));
            EXPECT_TRUE(IsHitBeforeGuarding(*two));
            EXPECT_FALSE(one->blows.IsOpen());
        }
}

TEST_F(Fighter, ABlowPressedUpToHalfASecondTooEarlyIsCarriedOut) {
    auto isFree = [&] { return one->MayBegin() && !one->IsHeldUp(); };
    auto takes = [&](CharacterState blow, CharacterState until) {
        two->SetState(blow, 0);
        Until([&] { return one->state == until; }, 3);
    };
    struct Case {
        const char* what;
        std::function<void()> begin;
    };
    const Case cases[] = {
        {"its light blow", [&] { one->SetState(RightPunch, 0); }},
        {"its heavy blow", [&] { one->SetState(LeftUppercut, 0); }},
        {"a blow into a guard", [&] { two->SetState(UpperBlock, 0), one->SetState(LeftPunch, 0); }},
        {"hit", [&] { takes(LeftPunch, LeftPunchReaction); }},
        {"thrown down", [&] { takes(PowerfulTurbo, GetUp); }},
        {"a blow guarded", [&] { one->SetState(UpperBlock, 0), takes(LeftUppercut, LeftUppercutBlockReaction); }},
        {"its special move", [&] { one->specials.PerformSpecialMove(SpecialMove1); }},
        {"a special move into a guard",
         [&] { two->SetState(UpperBlock, 0), one->specials.PerformSpecialMove(SpecialMove1); }},
        {"the other one's special move", [&] { two->specials.PerformSpecialMove(SpecialMove1); }},
        {"coming in",
         [&] {
             Fight::Current().teams.SwapRobot(eRobotType::USER_ROBOT, 1, GetOut);
             one = Fight::Current().teams.GetCurrentPlayer();
         }},
        {"another opponent", [&] { Fight::Current().teams.SwapRobot(eRobotType::OPPONENT_ROBOT, 1, GetOut); }},
        {"stunned", [&] { one->SetStunStateStunAnim(1); }},
    };
    const std::pair<int, FightControls> presses[] = {
        {2, {.light = true}}, {12, {.stick = ANALOG_STATE::LEFT, .heavy = true}}, {26, {.heavy = true}}};
    auto follows = [&](int frames) {
        return Until([&] { return one->IsInOffense() && one->ClipSeconds() < 0.05f; }, float(frames) / 60);
    };
    for (const Case& test : cases) {
        int busy = 0;
        Begin(1.5f, 2);
        for (test.begin(), Step(1); !isFree() && busy < 900; Step(1)) ++busy;
        for (const auto& [early, press] : presses) {
            SCOPED_TRACE(testing::Message() << test.what << ", pressed " << early << " frames early");
            Begin(1.5f, 2);
            test.begin();
            Step(std::max(busy - early, 1));
            controls = press;
            Step(1);
            controls = {.stick = press.stick};
            EXPECT_TRUE(follows(early + 6));
        }
    }
    Begin(5);  // a second key that is pressed soon after the first is kept, however slow the first blow is
    one->SetState(PowerfulTurbo, 0);
    Step(5);
    controls.light = true;
    Step(1);
    controls = {};
    EXPECT_TRUE(follows(120));
}

// The player presses the key for the next blow just before the opponent's guard stops the first one, or just after.
TEST_F(Fighter, AGuardEndsACombo) {
    for (int after : {0, 1, 5}) {
        SCOPED_TRACE(after);
        Begin(1.5f);
        auto press = [&] { controls.light = true, Step(1), controls = {}; };
        two->SetState(UpperBlock, 0);
        one->SetState(LeftPunch, 0);
        if (!after) Step(3), press();
        ASSERT_TRUE(Until([&] { return one->blows.IsOpen(); }, 1));
        if (after) Step(after), press();
        EXPECT_FALSE(Until([&] { return one->IsInOffense() && one->ClipSeconds() < 0.05f; }, 1));
    }
}

TEST_F(Fighter, ASpecialMovePressedEarlyWaitsUntilTheOpponentIsInReach) {
    Begin(5);
    one->battleGauge->SetBattleGaugePoints(100);
    one->SetState(LeftPunch, 0);
    ASSERT_TRUE(Until([&] { return one->SecondsUntilReady() < 0.05f; }, 1));
    Press({.special = true});
    ASSERT_TRUE(Until([&] { return one->MayBegin(); }, 1));
    Step(3);
    EXPECT_FALSE(one->IsInSpecialMoveFail());
    Place(1.5f);
    EXPECT_TRUE(Until([&] { return one->IsInSpecialMoveSuccess(); }, 0.3f));
}

// The player leaps back from a blow, as the screen says, and finds the opponent open. Any attack of the player then
// reaches the opponent.
TEST_F(Fighter, AfterALeapBackAnyAttackReachesTheOpenOpponent) {
    for (const char* robot : {"k7r", "zada", "tavro"})
        for (float distance : {1.4f, 2.8f})
            for (float left : {0.45f, 0.3f, 0.2f})  // seconds from the leap to the blow
                // The answer is pressed `seen` frames after the screen has called the opponent open.
                for (auto [answer, seen] : {std::pair('J', 1), {'J', 20}, {'K', 20}, {'S', 1}, {'S', 15}}) {
                    SCOPED_TRACE(testing::Message() << robot << " at " << distance << ", leaps " << left
                                                    << " before it, " << answer << " after " << seen);
                    like = robot;
                    Begin(distance);
                    one->battleGauge->SetBattleGaugePoints(100);
                    bool isOpen = false;
                    PanelGameNotificationEvents::OnOpenEvent.Add(fight.get(),
                                                                 [&](int side, float) { isOpen |= side == 2; });
                    ASSERT_TRUE(two->SetState(PowerfulTurbo, 0));
                    ASSERT_TRUE(Until([&] { return two->SecondsUntilHit() < left; }, 1));
                    Press({.stick = ANALOG_STATE::LEFT, .dash = true});
                    ASSERT_TRUE(Until([&] { return isOpen; }, 1));
                    Step(seen);
                    Press({.light = answer == 'J', .heavy = answer == 'K', .special = answer == 'S'});
                    EXPECT_TRUE(Until([&] { return two->IsInReaction() || two->IsInSpecialMoveReaction(); }, 1));
                }
}

TEST_F(Fighter, ASpecialMovePressedDuringALeapForwardFollowsIt) {
    for (float distance : {1.5f, 4.0f})
        for (int leapt : {0, 8, 16}) {  // frames from the leap to the press
            SCOPED_TRACE(testing::Message() << distance << ", " << leapt);
            Begin(distance);
            one->battleGauge->SetBattleGaugePoints(100);
            Press({.stick = ANALOG_STATE::RIGHT, .dash = true});
            Step(leapt);
            Press({.special = true});
            EXPECT_TRUE(Until([&] { return one->IsInSpecialMoveSuccess(); }, 0.5f));
        }
}

TEST_F(Fighter, NoSpecialMoveHitsARobotOnTheFloor) {
    for (CharacterState own : {Stance, PowerfulTurbo}) {
        Begin(1.5f);
        one->battleGauge->SetBattleGaugePoints(100);
        one->SetState(own, 0);
        two->SetState(PowerfulTurboReaction, 0);
        Step(20);
        struct Ear : engine::Tracked {
            std::string said;
        } ear;
        PanelGameNotificationEvents::OnWordEvent.Add(&ear,
                                                     [&](int, const std::string& word, bool) { ear.said = word; });
        Press({.special = true});
        EXPECT_EQ(ear.said, Localize("k_INGAME_HE_LIES")) << "even if the player's robot is busy";
        two->SetState(Stance, 0);
        EXPECT_FALSE(Until([&] { return one->IsInSpecialMoveSuccess(); }, 0.6f))
            << "nor does it come by itself when the opponent stands again";
        EXPECT_TRUE(one->battleGauge->CheckSpecailMoveAvailable()) << "and it costs nothing";
    }
}

TEST_F(Fighter, ASpecialMoveThatABlowHasStoppedCostsNothing) {
    Begin();
    one->battleGauge->SetBattleGaugePoints(100);
    struct Ear : engine::Tracked {
        std::string said;
    } ear;
    PanelGameNotificationEvents::OnWordEvent.Add(&ear, [&](int, const std::string& word, bool) { ear.said = word; });
    two->SetState(LeftPunch, 0);
    ASSERT_TRUE(Until([&] { return two->SecondsUntilHit() < 0.1f; }, 1));
    Press({.special = true});
    EXPECT_FALSE(Until([&] { return one->IsInSpecialMoveFail(); }, 0.5f));
    EXPECT_EQ(ear.said, Localize("k_RING_LATE"));
    EXPECT_TRUE(one->battleGauge->CheckSpecailMoveAvailable());
}

// If the special move cost nothing when it misses, players would press the key again and again without looking.
TEST_F(Fighter, ASpecialMoveFromTooFarAwayMissesAndCostsItsEnergy) {
    Begin(5);
    one->battleGauge->SetBattleGaugePoints(100);
    Press({.special = true});
    EXPECT_TRUE(Until([&] { return one->IsInSpecialMoveFail(); }, 0.5f));
    EXPECT_FALSE(one->battleGauge->CheckSpecailMoveAvailable());
}

TEST_F(Fighter, ASpecialMoveHitsARobotThatGetsUpBeforeItCanGuard) {
    Begin(1.5f);
    one->battleGauge->SetBattleGaugePoints(100);
    ASSERT_TRUE(two->SetState(GetUp, 0));
    Press({.special = true});
    bool hasRisen = false;
    EXPECT_TRUE(Until(
        [&] {
            hasRisen |= two->bIsReadyToAct;
            if (two->bIsReadyToAct) two->SetState(UpperBlock, 0);
            return one->IsInSpecialMoveSuccess();
        },
        1.5f));
    EXPECT_FALSE(hasRisen);
}

// It is fair that the blow wins, because it began before anybody could have seen the special move.
TEST_F(Fighter, ABlowThatIsAboutToLandStopsTheOpponentsSpecialMove) {
    for (bool isLate : {false, true}) {
        Begin(1.5f);
        one->battleGauge->SetBattleGaugePoints(100);
        ASSERT_TRUE(two->SetState(PowerfulTurbo, 0));
        ASSERT_TRUE(Until([&] { return two->SecondsUntilHit() < (isLate ? 0.2f : 0.3f); }, 1));
        Press({.special = true});
        ASSERT_TRUE(Until([&] { return one->IsInAttackReaction() || one->IsInSpecialMoveSuccess(); }, 1));
        EXPECT_EQ(one->IsInAttackReaction(), isLate);
    }
    for (bool hits : {false, true}) {  // the player's press waits while the opponent strikes, but a hit cancels it
        Begin(1.5f);
        one->battleGauge->SetBattleGaugePoints(100);
        ASSERT_TRUE(two->SetState(LeftPunch, 0));
        Press({.special = true});
        if (!hits) Place(2.6f);
        ASSERT_TRUE(Until([&] { return two->SecondsUntilHit() < 0; }, 1));
        Place(1.5f);
        EXPECT_EQ(one->IsInAttackReaction(), hits);
        EXPECT_EQ(Until([&] { return one->IsInSpecialMoveSuccess(); }, 1), !hits);
    }
}

// While the player's robot is being hit, a special move can be pressed shortly before the robot can act again. An
// earlier press is forgotten, and so is one for a move that couldn't reach the opponent.
TEST_F(Fighter, APressedSpecialMoveWaitsOnlyForAMoment) {
    struct Case {
        const char* what;
        int early;  // frames from the press until the robot can act
        float distance;
        FightControls then;
        bool comes;
    };
    for (const Case& test :
         {Case{"just before", 8, 1.5f, {}, true}, Case{"long before", 20, 1.5f, {}, false},
          Case{"out of reach", 8, 5, {}, false}, Case{"a blow instead", 8, 1.5f, {.light = true}, false},
          Case{"his guard instead", 8, 1.5f, {.block = true}, false}}) {
        SCOPED_TRACE(test.what);
        Begin(1.5f);
        one->battleGauge->SetBattleGaugePoints(100);
        ASSERT_TRUE(one->SetState(States::ReactionTo(LeftUppercut), 0));
        ASSERT_TRUE(Until([&] { return one->SecondsUntilReady() * 60 < float(test.early); }, 2));
        Place(test.distance);
        Press({.special = true});
        Step(2);
        controls = test.then;
        Step(1);
        controls = {};
        EXPECT_EQ(Until([&] { return one->IsInSpecialMoveSuccess(); }, 1), test.comes);
        EXPECT_EQ(one->battleGauge->CheckSpecailMoveAvailable(), !test.comes);
    }
}

// The key for the special move must be dim whenever a press might be forgotten, for example until it is known whether
// the robot's own blow lands.
TEST_F(Fighter, ASpecialMoveBeginsWheneverItsKeyIsLit) {
    int lit = 0, dim = 0;
    for (auto [own, others] : {std::pair{LeftPunch, Stance},
                               {LeftPunch, UpperBlock},
                               {LeftUppercut, UpperBlock},
                               {States::ReactionTo(LeftUppercut), Stance},
                               {States::ReactionTo(PowerfulTurbo), Stance},
                               {GetUp, Stance},
                               {LeftPunchBlockReaction, Stance}})
        for (int frame = 1; frame < 80; frame += 6) {
            SCOPED_TRACE(testing::Message() << NameOf(own) << " for " << frame << " frames");
            Begin(1.5f);
            one->battleGauge->SetBattleGaugePoints(100);
            two->SetState(others, 0);
            Step(20);
            ASSERT_TRUE(one->SetState(own, 0));
            Step(frame);
            bool isLit = one->m_tagPlayer->InputContoller()->TakesSpecial() && !one->blows.IsOpen();
            ++(isLit ? lit : dim);
            Press({.special = true});
            bool comes = Until([&] { return one->IsInSpecialMoveSuccess() || one->IsInSpecialMoveFail(); }, 1.5f);
            EXPECT_TRUE(comes || !isLit);
        }
    EXPECT_GT(lit, 20);
    EXPECT_GT(dim, 20);
}

// The opponent guards as soon as it can, which is too late.
TEST_F(Fighter, ALightBlowDirectlyAfterALightHitAlwaysLands) {
    Begin();
    controls.light = true;
    ASSERT_TRUE(Until([&] { return two->state == LeftPunchReaction; }, 1));
    controls = {.stick = ANALOG_STATE::RIGHT, .light = true};
    auto guard = [&] {
        if (two->bIsReadyToAct) two->SetState(UpperBlock, 0);
        return two->state == RightPunchReaction || two->IsInBlock() || two->IsInBlockReaction();
    };
    ASSERT_TRUE(Until(guard, 1));
    EXPECT_EQ(two->state, RightPunchReaction);
}

// The player may press the key for the special move at any time while the robot's own blow still lasts.
TEST_F(Fighter, ASpecialMoveDirectlyAfterAHitAlwaysLands) {
    for (const char* robot : {"k7r", "zada", "tavro"})
        for (auto [blow, latest] : {std::pair(LeftPunch, 14), {LeftUppercut, 20}, {AggressiveRightPunch, 20}})
            for (int frames = 1; frames <= latest; frames += 4) {
                SCOPED_TRACE(testing::Message() << robot << ", " << NameOf(blow) << ", " << frames);
                like = robot;
                Begin(1.5f);
                one->battleGauge->SetBattleGaugePoints(100);
                ASSERT_TRUE(one->SetState(blow, 0));
                ASSERT_TRUE(Until([&] { return two->IsInAttackReaction(); }, 1));
                Step(frames);
                Press({.special = true});
                auto guard = [&] {
                    if (two->bIsReadyToAct) two->SetState(UpperBlock, 0);
                    return one->IsInSpecialMoveSuccess() || one->IsInSpecialMoveFail();
                };
                ASSERT_TRUE(Until(guard, 0.25f)) << "it begins at once";
                EXPECT_TRUE(one->IsInSpecialMoveSuccess());
            }
}

TEST_F(Fighter, ABlowIsNotCarriedOutWhileTheOpponentLiesOnTheFloor) {
    for (int frames : {14, 30}) {  // frames since the opponent was hit
        Begin(1.5f);
        ASSERT_TRUE(one->SetState(PowerfulTurbo, 0));
        ASSERT_TRUE(Until([&] { return two->IsInAttackReaction(); }, 2));
        Step(frames);
        controls.light = true;
        Step(1);
        controls = {};
        while (!two->bIsReadyToAct) {
            bool isInVain = one->state == LeftPunch && two->IsDown() && two->GetState() != GetUp;
            ASSERT_FALSE(isInVain) << frames;
            Step(1);
        }
    }
}

// A person reacts to the warning after 18 to 22 frames, and may be guarding all the time.
TEST_F(Fighter, ThereIsTimeToAnswerAnUnblockableBlow) {
    for (float distance : {1.3f, 2.0f, 2.6f})
        for (int seenAfter : {18, 22})
            for (bool guards : {false, true}) {
                SCOPED_TRACE(testing::Message() << distance << " " << seenAfter << " " << guards);
                auto begin = [&] {
                    Begin(distance);
                    controls.block = guards;
                    Step(20);
                    two->SetState(PowerfulTurbo, 0.1f);
                    EXPECT_GT(two->SecondsUntilHit() * 60, 40);
                    Step(seenAfter);
                };
                begin();
                controls.stick = ANALOG_STATE::LEFT;  // the player presses the key for left twice, to leap back
                Step(4);
                controls.stick = ANALOG_STATE::NULL_;
                Step(3);
                controls.stick = ANALOG_STATE::LEFT, controls.dash = true;
                Step(1);
                controls.stick = ANALOG_STATE::NULL_, controls.dash = false;
                Step(60);
                EXPECT_EQ(Lost(one), 0);
                if (distance > 2) continue;  // too far for a quick blow
                begin();
                Press({.light = true});
                EXPECT_TRUE(Until([&] { return two->IsInAttackReaction(); }, 0.4f));
                EXPECT_EQ(Lost(one), 0);
            }
}

// After the warning, the player has time to see it and to press the key for a leap twice.
TEST_F(Fighter, ALeapBackAvoidsADelayedGuardBreakerWhenItJumps) {
    for (float fromRopes : {0.0f, 3.0f})
        for (float after : {0.2f, 0.6f}) {  // seconds from the warning to the leap
            SCOPED_TRACE(testing::Message() << fromRopes << " from the ropes, after " << after);
            Begin();
            float x = fromRopes - RingHalfLength + one->footing.capsuleRadius;
            one->transform().SetPosition({x, 0, 0});
            two->transform().SetPosition({x + 1.3f, 0, 0});
            ASSERT_TRUE(two->SetState(PowerfulTurbo, 0));
            StepSeconds(0.3f);
            two->blows.HoldBack();
            StepSeconds(0.5f);
            two->blows.LetGo(1);
            StepSeconds(after);
            Press({.stick = ANALOG_STATE::LEFT, .dash = true});
            StepSeconds(1);
            EXPECT_EQ(Lost(one), 0);
        }
}

TEST_F(Fighter, AQuickHitDoesNotStopAHeldBackBlowUnlessItBeatsTheRobot) {
    for (bool isBeaten : {false, true}) {
        SCOPED_TRACE(isBeaten);
        Begin();
        ASSERT_TRUE(two->SetState(PowerfulTurbo, 0));
        StepSeconds(0.3f);
        two->blows.HoldBack(), two->blows.isBraced = true;
        if (isBeaten) two->m_HealthManager->m_CurrentHealth = 0.1f;
        Press({.light = true});
        StepSeconds(0.5f);
        EXPECT_GT(Lost(two), 0);
        EXPECT_EQ(two->state == PowerfulTurbo, !isBeaten);
        if (isBeaten) continue;
        two->blows.LetGo(100);
        StepSeconds(1);
        EXPECT_NEAR(Lost(one), one->m_HealthManager->FullHealth() * 0.4f, 1) << "a single blow doesn't beat a robot";
    }
}

TEST_F(Fighter, HitStopsAreLongerForHeavierBlows) {
    int last = 0;
    for (CharacterState blow : {LeftPunch, LeftUppercut, PowerfulTurbo}) {
        SCOPED_TRACE(NameOf(blow));
        Begin();
        one->SetState(blow, 0);
        ASSERT_TRUE(Until([&] { return two->IsInAttackReaction(); }, 1));
        float from = two->transform().Position().x, moment = one->animTime;
        int frames = 0;
        for (; frames < 60 && one->animTime - moment < 0.001f; ++frames) {
            EXPECT_NEAR(two->transform().Position().x, from, 0.001f);
            Step(1);
        }
        EXPECT_GT(frames, std::max(last, 7));
        last = frames;
    }
}

TEST_F(Fighter, RobotsNeitherPassThroughEachOtherNorTheWall) {
    Begin(3);
    controls.stick = ANALOG_STATE::RIGHT;
    StepSeconds(6);
    float touch = one->footing.capsuleRadius + two->footing.capsuleRadius;
    EXPECT_NEAR(one->footing.OpponentDistance(), touch, 0.05f);
    two->SetState(Backward, 0);
    StepSeconds(8);
    EXPECT_TRUE(two->footing.isRobotCollidingRing);
    EXPECT_LE(two->transform().Position().x, RingHalfLength - two->footing.capsuleRadius + 0.01f);
    EXPECT_GE(one->footing.OpponentDistance(), touch - 0.01f);
}

TEST_F(Fighter, BleedingCanEndAFight) {
    Begin(3);
    two->m_HealthManager->SetCurrentHealth(5);
    Contender& robot = *one->m_ContenderRef;
    auto bleed = AbilityCollection::Instance().GetAbility(eCharacterAbility::HEALTH_BLEED, true);
    bleed->Init(&robot);
    bleed->SetDuration(5);
    robot.m_MyAbilities[eCharacterAbility::HEALTH_BLEED] = bleed;
    bleed->StartAbilityForced(1);
    ASSERT_TRUE(Until([&] { return two->IsAboutToDie(); }, 5));
    EXPECT_EQ(two->m_HealthManager->m_CurrentHealth, 0);
    EXPECT_TRUE(fight->Run(20));
    EXPECT_TRUE(fight->PlayerWon());
}

TEST_F(Fighter, ARobotThatBleedsToDeathDuringItsSpecialMoveIsBeaten) {
    for (int robots : {1, 2})
        for (bool isPlayer : {true, false}) {
            SCOPED_TRACE(testing::Message() << robots << (isPlayer ? " of the player" : " of the opponent"));
            Begin(1.5f, robots);
            AnimationController* robot = isPlayer ? one : two;
            robot->battleGauge->SetBattleGaugePoints(1000);
            robot->specials.PerformSpecialMove(SpecialMove1);
            ASSERT_TRUE(Until([&] { return robot->state == SpecialMove1; }, 1));
            StepSeconds(0.5f);
            robot->m_HealthManager->m_CurrentHealth = 0;
            robot->ending.CheckIfHealthIsZeroInSetState_HealthBleed();
            ZELTTagManager& teams = Fight::Current().teams;
            auto isRelieved = [&] {
                auto* now = isPlayer ? teams.GetCurrentPlayer() : teams.GetCurrentOpponent();
                return now != robot && now->IsReadyToAct();
            };
            if (robots > 1) EXPECT_TRUE(Until(isRelieved, 12));
            else EXPECT_TRUE(fight->Run(30) && fight->PlayerWon() != isPlayer);
        }
}

TEST_F(Fighter, ABeatenRobotPerformsNoSpecialMove) {
    Begin();
    one->m_HealthManager->m_CurrentHealth = 0;
    one->specials.PerformSpecialMove(CharacterState::SpecialMove1);
    EXPECT_FALSE(two->IsInSpecialMoveReaction());

    one->battleGauge->SetBattleGaugePoints(250);
    InputBuffer::ResetSpecialMoveSwipeData();
    Press({.special = true});
    ASSERT_NE(InputBuffer::currSpecialMoveState, None) << "the special move was asked for";
    EXPECT_FALSE(InputBuffer::bIsSwipeEnable) << "the stick on the screen would take no finger";
}

// If the player repeats one blow, the AI waits for the next one at its highest difficulty. After a while without that
// blow, it must fight at its usual difficulty again.
TEST_F(Fighter, TheAIReturnsToItsUsualDifficultyOnceABlowIsNoLongerRepeated) {
    Begin();
    NewAIController& ai = *two->m_objAIComponent;
    FightSetup setup;
    setup.aiDifficulty = 25, setup.playerLevel = 20;
    ai.SetBehaviour(setup);
    ai.SetEnabled(true);
    one->m_HealthManager->m_FullHealth = two->m_HealthManager->m_FullHealth = 1e6f;
    bool wasAnswered = false;
    for (int frame = 0; frame < 60 * 120; ++frame) {
        one->m_HealthManager->m_CurrentHealth = two->m_HealthManager->m_CurrentHealth = 1e6f;
        controls.light = frame % 397 < 40 && frame % 4 == 0;
        controls.block = frame % 397 >= 40;  // no blow for six seconds
        Step(1);
        wasAnswered |= ai.CurrentDifficulty == 100;
    }
    controls = {};
    ai.SetEnabled(false);
    StepSeconds(5);
    EXPECT_TRUE(wasAnswered);
    EXPECT_EQ(ai.CurrentDifficulty, 25);
}

// The next robot that the player brings in may have a team bonus that lowers the AI's difficulty.
TEST_F(Fighter, ATeamThatWeakensTheAIDoesSoAfterARepeatedBlowToo) {
    Begin();
    NewAIController& ai = *two->m_objAIComponent;
    FightSetup setup;
    setup.aiDifficulty = 50;
    ai.SetBehaviour(setup);
    ai.StartRoutine("AttemptExploitBlock", ai.AttemptExploitBlock());
    ASSERT_EQ(ai.CurrentDifficulty, 100);
    for (float less : {0.2f, 0.0f}) {
        one->m_ContenderRef->m_AIDifficultyReduceSynergy = less;
        ai.AssignOpponent(one);
        StepSeconds(10);
        EXPECT_FLOAT_EQ(ai.CurrentDifficulty, 50 * (1 - less));
    }
}

TEST_F(Fighter, TheAIBlocksLessOnlyAgainstARobotWhoseSynergyReducesBlocks) {
    Begin(1.5f, 2);
    auto& ai = *two->Get<NewAIController>();
    auto chance = [&] {
        float sum = 0;
        for (Decision& row : ai.settingsArray[0]->DefensiveDecisions)
            if (const Choice* block = row.GetChoice(MajorChoice::BLOCK)) sum += block->Probability();
        return sum;
    };
    float usual = chance();
    for (float less : {0.2f, 0.5f, 0.0f}) {
        one->m_ContenderRef->m_AIBlockReduceSynergy = less;
        ai.AssignOpponent(one);
        EXPECT_NEAR(chance(), usual * (1 - less), usual / 1000);
    }
}

TEST_F(Fighter, AnAIWithFaultyTablesDoesNothing) {
    Begin();
    auto* ai = two->Object().Add<NewAIController>();
    ai->settingsArray[0] = Make<NewAISettings>();
    ai->settingsArray[0]->aiDataFile = "1,2,x";
    ai->SetDiffculty(0);
    ExpectError("the AI data file is faulty");
    ai->SetBehaviour(FightSetup{});
    ai->AssignOpponent(one);
    StepSeconds(3);
    EXPECT_EQ(Lost(one), 0);
}
