#include <fmt/format.h>

#include <algorithm>
#include <set>
#include <tuple>

#include "../DrawnGuard.h"
#include "Test.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/AbilityTypes.h"
#include "core/CharacterTypes.h"
#include "engine/base/Random.h"
#include "engine/input/Input.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UITouch.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotPose.h"
#include "fight/body/RobotSkeleton.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityCollection.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/InputBuffer.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightHands.h"
#include "fight/match/FightRules.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/MatchKinds.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/MoveInfo.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingHands.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/RingTuning.h"
#include "fight/ring/ai/BrakkaRandomAI.h"
#include "fight/ring/ai/OpponentEyes.h"
#include "fight/ring/games/QTECircle.h"
#include "fight/ring/games/QTEMatch.h"
#include "fight/ring/games/QTEMeter.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/fight/KeyCap.h"
#include "screens/fight/ring/PanelGameInput.h"
#include "screens/fight/ring/PanelGameRingLesson.h"
#include "screens/fight/ring/PanelGameSpecial.h"
#include "ui/events/FightEffectEvents.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/settings/ControlText.h"

namespace {

FightSetup SetupOf(eMatchType match) {
    FightSetup setup;
    setup.matchType = match;
    return setup;
}

// A fight of two robots that only do what the test says. They begin at arm's length.
struct TwoInTheRing {
    explicit TwoInTheRing(eMatchType match = eMatchType::ELIMINATION, int robots = 1)
        : TwoInTheRing(SetupOf(match), robots) {}
    explicit TwoInTheRing(const FightSetup& setup, int robots = 1)
        : fight(Team(robots), Team(robots), setup, FightHands::Nothing()) {
        while (!RingMatch::Current()) fight.Step();
        Destroy(Their().Get<BrakkaRandomAI>());
        for (ControlsScript* robot : {&My(), &Their()}) robot->Push(1.2f, 0.3f);
        Run(0.6f);
    }
    static HeadlessFight::Team Team(int robots) {
        HeadlessFight::Team team;
        while (int(team.size()) < robots) team.push_back(HeadlessFight::Robot());
        return team;
    }
    ControlsScript& My() { return RingMatch::Current()->Player(); }
    ControlsScript& Their() { return RingMatch::Current()->Opponent(); }
    RingExchange& Exchange() { return RingMatch::Current()->Exchange(); }
    void Run(float seconds) {
        for (int left = int(seconds * 60); left > 0; --left) fight.Step();
    }
    template <class F>
    bool Until(F condition, float seconds = 10) {
        for (int left = int(seconds * 60); left > 0 && !condition(); --left) fight.Step();
        return condition();
    }
    void SetHealth(ControlsScript& robot, float share) {
        ZELTHealthManager& health = *robot.Robot().m_HealthManager;
        health.SetCurrentHealth(health.FullHealth() * share);
    }

    static Ptr<AbilityBase> Give(ControlsScript& robot, eCharacterAbility name) {
        Contender& details = *robot.Robot().m_ContenderRef;
        auto ability = AbilityCollection::Instance().GetAbility(name, true);
        ability->Init(&details);
        ability->SetDuration(100);
        details.m_MyAbilities[name] = ability;
        return ability;
    }
    void Hold() {
        My().Energy().fillEnergy();
        My().Press(eButton::MOVE_3);
        ASSERT_TRUE(Until([&] { return Their().Role() == eRingRole::Held; }, 3));
    }

    HeadlessFight fight;
};

}  // namespace

TEST(Ring, EveryRobotHasThreeCardsAndEveryCardItsMoves) {
    const PoseBook& poses = PoseBook::Get();
    std::vector<std::string> known = poses.TrackNames();
    for (const MoveInfo& move : MoveAssetRepository::Get().m_AllMoveList)
        for (const std::string& clip : {move.clip, move.opponentClip})
            if (!clip.empty()) {
                EXPECT_TRUE(std::ranges::count(known, clip)) << clip;
                EXPECT_GT(move.totalFrames, 0) << move.moveName;
                for (auto& grip : poses.Find(clip)->grips)
                    for (auto& joint : grip.joints) EXPECT_NE(RobotSkeleton::Find(joint), RobotSkeleton::None) << joint;
            }
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection) {
        const Contender fighter(robot);
        Deck deck = Deck::Of(fighter, fighter, eMatchType::ELIMINATION);
        float price = 0;
        for (eCardTier tier : {eCardTier::SP_SHARED, eCardTier::SP_SIGNATURE, eCardTier::SP_SUPER}) {
            auto cards = deck.GetCardsOfType(tier);
            ASSERT_EQ(cards.size(), 1u) << robot->m_prefabName;
            EXPECT_GT(cards[0].m_cost, price) << cards[0].m_key;
            price = cards[0].m_cost;
            EXPECT_EQ(MoveLookUpInfo::GetLoopMoveForCard(cards[0]).m_sourceLoopType, cards[0].m_loopType);
            EXPECT_GT(cards[0].GetDamage(Card::Part::Move, fighter), cards[0].GetDamage(Card::Part::Grab, fighter));
        }
        EXPECT_GE(deck.GetCardsOfType(eMoveType::TAP).size(), 3u);
    }
}

TEST(Ring, RobotsStartARingMatchWithTheEnergyThatTheyHad) {
    HeadlessFight fight(TwoInTheRing::Team(1), TwoInTheRing::Team(1), SetupOf(eMatchType::ELIMINATION),
                        FightHands::Nothing());
    BattleGaugeSystem& gauge = *Fight::Current().teams.PlayerTagTeam()->GetActivePlayer()->battleGauge;
    gauge.SetBattleGaugePoints(gauge.GetMaxBGPBasedOnSPLevelUnlocked() / 2);
    while (!RingMatch::Current()) fight.Step();
    const RingMatch& match = *RingMatch::Current();
    EXPECT_NEAR(match.Player().Energy().Value(), match.Player().Energy().EnergyMax() / 2, 0.1f);
    EXPECT_NEAR(match.Opponent().Energy().Value(), 0, 0.1f);
}

// As in rock, paper, scissors: a guard stops a blow, a charge goes through a guard, and a blow stops a charge.
TEST(Ring, BlowGuardAndChargeEachBeatOneOfTheOthers) {
    TwoInTheRing ring;
    ring.Their().Press(eButton::BLOCK);
    ring.Run(0.5f);
    float before = ring.Their().Health();
    ring.My().Press(eButton::TAP);
    EXPECT_TRUE(ring.Until([&] { return ring.Their().HasJustGuarded(); }, 1));
    float guarded = before - ring.Their().Health();

    ring.Run(1);
    ring.My().Press(eButton::CHARGE);
    EXPECT_TRUE(ring.Until([&] { return ring.Their().Role() == eRingRole::Held; }, 3));
    ring.Their().Release(eButton::BLOCK);
    EXPECT_TRUE(ring.Until([&] { return ring.My().IsFree() && ring.Their().IsFree(); }));

    ring.My().Push(ring.My().Distance() - ring.My().Room() - 0.4f, 0.2f);
    ring.Run(0.4f);
    before = ring.My().Health();
    ring.My().Press(eButton::CHARGE);
    ring.Run(0.15f);
    ASSERT_TRUE(ring.My().IsWindingUp());
    ring.Their().Press(eButton::TAP);
    EXPECT_TRUE(ring.Until([&] { return ring.My().Role() == eRingRole::Reeling; }, 0.5f));
    EXPECT_FALSE(ring.Exchange().IsOn());
    float stopped = before - ring.My().Health();
    EXPECT_GT(stopped, guarded * 1.5f);
    EXPECT_FALSE(ring.My().Robot().blows.PerfectKO) << "the robot has been hit";
    ring.Run(1);
    before = ring.My().Health();
    ring.Their().Press(eButton::TAP);
    ring.Run(1);
    EXPECT_GT(stopped, (before - ring.My().Health()) * 1.5f) << "a blow hurts more during a charge";
}

// A guard that comes together with the fist can't be seen, so it stops nothing. One that has been seen still works if
// the AI is just about to strike out of it.
TEST(Ring, AGuardOfTheAIStopsBlowsOnceItIsVisible) {
    struct {
        int guards, strikes;  // when the AI guards and strikes: frames before the player's fist arrives; 0: never
        bool isStopped;
    } cases[] = {{3, 0, false}, {7, 0, false}, {13, 0, true}, {40, 0, true}, {40, 3, true}, {40, 12, false}};
    for (const auto& one : cases) {
        SCOPED_TRACE(fmt::format("guards {} and strikes {} frames before", one.guards, one.strikes));
        TwoInTheRing ring;
        auto comesIn = [&](int frames) { return ring.My().LandsIn() < (float(frames) + 0.5f) / 60; };
        if (one.guards >= 40) ring.Their().Press(eButton::BLOCK), ring.Run(0.5f);
        ring.My().Press(eButton::RIGHT_SWIPE);
        ring.Run(0.05f);
        for (bool isOver = false; !isOver; ring.fight.Step()) {
            if (comesIn(one.guards)) ring.Their().Press(eButton::BLOCK);
            if (one.strikes && comesIn(one.strikes)) ring.Their().Press(eButton::TAP);
            isOver = ring.My().LandsIn() < 0;
        }
        EXPECT_EQ(ring.Their().HasJustGuarded(), one.isStopped);
    }
    TwoInTheRing ring;
    ring.Their().Press(eButton::TAP);
    ASSERT_TRUE(
        ring.Until([&] { return ring.Their().Role() == eRingRole::Striking && ring.Their().LandsIn() < 0.04f; }));
    ring.My().Press(eButton::BLOCK);
    ring.Run(0.1f);
    EXPECT_TRUE(ring.My().HasJustGuarded()) << "the player's guard counts from the press on";
}

// Each blow finds the robot either open or guarding.
TEST(Ring, AHeldGuardStopsBlowsAsSoonAsTheRobotIsNoLongerOpen) {
    std::set<eRingOutcome> seen;
    for (int wait = 24; wait < 44; ++wait) {
        TwoInTheRing ring;
        ring.Their().Press(eButton::BLOCK);
        ring.Run(0.5f);
        ring.My().Press(eButton::TAP);
        ASSERT_TRUE(ring.Until([&] { return ring.Their().HasJustGuarded(); }, 2));
        ring.Their().Release(eButton::BLOCK);
        ring.My().Press(eButton::BLOCK);
        ring.Run(float(wait) / 60 + 0.001f);
        ring.Their().Press(eButton::TAP);
        eRingOutcome outcome = eRingOutcome::Missed;
        struct : engine::Tracked {
        } listener;
        ControlsScript::OnBlow.Add(&listener, [&](const RingBlow& blow) { outcome = blow.outcome; });
        float before = ring.My().Health();
        ASSERT_TRUE(ring.Until([&] { return outcome != eRingOutcome::Missed; }, 2)) << wait;
        float lost = before - ring.My().Health(),
              usual = ring.Their().Playing().GetDamage(Card::Part::Move, *ring.Their().Robot().ContenderRef()) /
                      ring.My().Robot().m_HealthManager->FullHealth();
        EXPECT_TRUE(outcome == eRingOutcome::Guarded || lost > 1.5f * usual) << wait;
        seen.insert(outcome);
    }
    EXPECT_EQ(seen.size(), 2u) << "both outcomes were seen";
}

// A player who leaves the guard for a blow may still stop an attack with it. The blow comes after that.
TEST(Ring, ABlowPressedAfterAGuardComesEvenIfTheGuardStillStopsAnAttack) {
    for (eButton theirs : {eButton::TAP, eButton::MOVE_3})
        for (int left = 1; left <= 6; ++left) {  // frames until the opponent's attack lands
            TwoInTheRing ring;
            ring.Their().Energy().fillEnergy();
            ring.My().Press(eButton::BLOCK);
            ring.Run(0.3f);
            ring.Their().Press(theirs);
            ASSERT_TRUE(ring.Until(
                [&] { return ring.Their().IsAttacking() && ring.Their().LandsIn() < (float(left) + 0.5f) / 60; }, 2));
            ring.My().Release(eButton::BLOCK);
            ring.My().Press(eButton::TAP);
            ring.Until([&] { return ring.Their().LandsIn() < 0; }, 1);
            bool hasStopped = ring.My().HasJustGuarded();
            float before = ring.Their().Health();
            ring.Run(0.6f);
            EXPECT_TRUE(!hasStopped || ring.Their().Health() < before) << NameOf(theirs) << " " << left;
            EXPECT_TRUE(hasStopped || left > 2) << NameOf(theirs) << " " << left;
        }
}

TEST(Ring, ABlowCanAlwaysFollowALeapBack) {
    for (int frames = 2; frames < 50; frames += 4) {
        TwoInTheRing ring;
        ring.My().Press(eButton::DASH_BACK);
        ring.Run(float(frames) / 60);
        ring.My().Press(eButton::RIGHT_SWIPE);
        bool strikes = false;
        for (int i = 0; i < 60 && !strikes; ++i) ring.Run(1 / 60.0f), strikes = ring.My().Role() == eRingRole::Striking;
        EXPECT_TRUE(strikes) << frames;
    }
}

// A parry is harder than a guard, so it leaves more time for an answer.
TEST(Ring, AParryLeavesTheAttackerOpenForLongerThanAGuard) {
    auto openFor = [](bool isParry) {
        TwoInTheRing ring;
        ring.Run(1);
        ring.Their().Press(eButton::TAP);
        if (!isParry) ring.My().Press(eButton::BLOCK);
        EXPECT_TRUE(
            ring.Until([&] { return ring.Their().Role() == eRingRole::Striking && ring.Their().LandsIn() < 0.05f; }));
        if (isParry) ring.My().Press(eButton::BLOCK);
        EXPECT_TRUE(ring.Until([&] { return ring.My().HasJustGuarded(); }, 1));
        EXPECT_EQ(ring.My().tally.parries, int(isParry));
        int frames = 0;
        ring.Until([&] { return ++frames, ring.Their().IsFree(); }, 3);
        return frames;
    };
    EXPECT_GE(openFor(true), openFor(false) + 15);
}

static Routine GuardInTheLastMoment(ControlsScript& robot, float left) {
    while (robot.Other().Role() != eRingRole::Striking || robot.Other().LandsIn() > left) co_await NextFrame();
    robot.Press(eButton::BLOCK);
}

// The guard must be seen even if its key goes down in the frame in which the blow lands.
TEST(Ring, AGuardThatStopsABlowCanBeSeen) {
    int parries = 0;
    for (float frames = 0.5f; frames < 5; ++frames) {
        TwoInTheRing ring;
        ring.Run(1);
        ring.My().StartRoutine("Guard", GuardInTheLastMoment(ring.My(), frames / 60));
        ring.Their().Press(eButton::TAP);
        if (!ring.Until([&] { return ring.My().HasJustGuarded(); }, 1)) continue;
        ring.Run(0.1f);
        EXPECT_TRUE(ring.My().Robot().IsInBlock() || ring.My().Robot().IsInBlockReaction()) << frames;
        ++parries;
    }
    EXPECT_GE(parries, 4);
}

TEST(Ring, ABlowAfterARunIsVisibleLongEnoughToGuard) {
    TwoInTheRing ring;
    ring.My().Press(eButton::DASH_BACK);
    ring.Run(1);
    ring.Their().ShowBlowsFor(0.4f);
    ring.Their().Press(eButton::TAP);
    ASSERT_TRUE(ring.Until([&] { return ring.Their().Blows() > 0; }));
    int raised = 0;
    ring.Until([&] { return ++raised, ring.Their().LandsIn() < 0; }, 2);
    EXPECT_GE(raised, 15);
}

TEST(Ring, ThePlayersArmsAreUpWhenAGuardStopsABlow) {
    for (eButton blow : {eButton::TAP, eButton::RIGHT_SWIPE})
        for (int frames : {1, 4, 12}) {
            SCOPED_TRACE(fmt::format("{} frames before {}", frames, NameOf(blow)));
            TwoInTheRing ring;
            auto* body = ring.My().Robot().Object().Add<RobotBody>("k7r");
            auto high = [&](int joint) { return body->Joint(joint)->transform.Position().y; };
            ring.Their().Press(blow);
            ASSERT_TRUE(ring.Until(
                [&] { return ring.Their().Blows() > 0 && ring.Their().LandsIn() < (float(frames) + 0.5f) / 60; }));
            ring.My().Press(eButton::BLOCK);
            ASSERT_TRUE(ring.Until([&] { return ring.My().HasJustGuarded(); }, 0.5f));
            float lower = std::min(high(RobotSkeleton::LHand), high(RobotSkeleton::RHand));
            EXPECT_GT(lower, high(RobotSkeleton::Spine2) + 0.1f);
        }
}

// A guard that comes just after an attack has begun would look like luck. So the AI raises it before the attack, or
// once it can have seen the attack. The attacks here begin with a run.
TEST(Ring, TheAINeverGuardsByLuck) {
    for (eButton button : {eButton::RIGHT_SWIPE, eButton::MOVE_3})
        for (int after : {-3, 2, 12, 17}) {  // frames from the beginning of the attack
            TwoInTheRing ring;
            ring.My().Energy().fillEnergy();
            ring.Their().Push(-2, 0.3f);
            ring.Run(0.4f);
            for (int frame = -5; frame < 20; ++frame) {
                if (frame == 0) ring.My().Press(button);
                if (frame == after) ring.Their().Press(eButton::BLOCK);
                ring.fight.Step();
                bool isBefore = after < 0, isSeen = frame >= 15;
                EXPECT_EQ(ring.Their().Role() == eRingRole::Guarding, frame >= after && (isBefore || isSeen))
                    << NameOf(button) << " " << after << ", " << frame;
            }
        }
}

// The player may be about to charge, which goes through a guard. The AI must not escape that by luck.
TEST(Ring, TheAIKeepsItsGuardUpWhileThePlayersArmIsBack) {
    TwoInTheRing ring;
    ring.Their().Press(eButton::BLOCK);
    ring.Run(0.5f);
    ring.My().DrawBack(true);
    ring.Their().Release(eButton::BLOCK);
    ring.Run(ControlsScript::UntilCharge);
    EXPECT_EQ(ring.Their().Role(), eRingRole::Guarding);
    ring.My().DrawBack(false);
    ring.Run(0.1f);
    EXPECT_EQ(ring.Their().Role(), eRingRole::Free);
}

// A player who strikes again and again can see whether the next blow will be stopped.
TEST(Ring, TheAIsArmsAreUpWhenAGuardStopsABlow) {
    int stopped = 0, landed = 0;
    for (int frames = 1; frames < 22; ++frames)
        for (bool hasReeled : {false, true}) {
            SCOPED_TRACE(fmt::format("guards for {} frames{}", frames, hasReeled ? " after a blow" : ""));
            TwoInTheRing ring;
            auto* body = ring.Their().Robot().Object().Add<RobotBody>("tavro");
            body->SetMirrored(true);
            ring.Run(0.2f);
            DrawnGuard guard(*body);
            ring.Their().Press(eButton::BLOCK);
            ring.Run(1);
            guard.IsUp();
            ring.Their().Release(eButton::BLOCK);
            ring.Run(1);
            if (hasReeled) {
                ring.My().Press(eButton::TAP);
                ASSERT_TRUE(ring.Until([&] { return ring.Their().Role() == eRingRole::Reeling; }));
                ring.Run(0.1f);
            }
            ring.My().Press(eButton::RIGHT_SWIPE);
            ASSERT_TRUE(ring.Until([&] {
                return ring.My().Role() == eRingRole::Striking && ring.My().LandsIn() > 0 &&
                       ring.My().LandsIn() < (float(frames) + 0.5f) / 60;
            }));
            ring.Their().Press(eButton::BLOCK);
            float seen = 0;
            while (ring.My().LandsIn() > 0) seen = guard.Share(), ring.Run(0.02f);
            bool isStopped = ring.Their().HasJustGuarded();
            ++(isStopped ? stopped : landed);
            if (isStopped) EXPECT_GT(seen, 0.8f);
            else EXPECT_LT(seen, 0.85f);
        }
    EXPECT_GT(std::min(stopped, landed), 8);
}

TEST(Ring, AfterAHitTheAttackerCanActFirst) {
    for (eMatchType match : {eMatchType::ELIMINATION, eMatchType::MELEE})
        for (eButton blow : {eButton::TAP, eButton::RIGHT_SWIPE})
            for (eButton next : {eButton::TAP, eButton::MOVE_3, eButton::MOVE_2})
                for (eButton theirs : {eButton::TAP, eButton::BLOCK})
                    for (int after : {1, 6, 15}) {
                        // Whether the opponent has enough time to raise a guard.
                        bool hasTime = after > 6 || blow == eButton::RIGHT_SWIPE;
                        if (!IsCard(next) && hasTime) continue;
                        SCOPED_TRACE(fmt::format("{} {}, then {} after {} frames against {}", NameOf(match),
                                                 NameOf(blow), NameOf(next), after, NameOf(theirs)));
                        TwoInTheRing ring(match);
                        ring.My().Press(blow);
                        ASSERT_TRUE(ring.Until([&] { return ring.Their().Role() == eRingRole::Reeling; }, 2));
                        // Weak enough to be thrown out.
                        if (match == eMatchType::MELEE) ring.SetHealth(ring.Their(), 0.25f);
                        ring.My().Energy().fillEnergy();
                        float health = ring.Their().Health();
                        for (int frame = 0; frame < 60 && ring.Their().Health() == health; ++frame) {
                            if (frame == after) ring.My().Press(next);
                            ring.Their().Press(theirs);
                            ring.fight.Step();
                        }
                        EXPECT_EQ(ring.My().Health(), 1);
                        EXPECT_EQ(ring.Their().Role(), IsCard(next) ? eRingRole::Held : eRingRole::Reeling);
                    }
}

// Otherwise four blows in a slow rhythm would always hit.
TEST(Ring, ALateSecondBlowCanBeGuarded) {
    TwoInTheRing ring;
    ring.My().Press(eButton::TAP);
    ASSERT_TRUE(ring.Until([&] { return ring.Their().Role() == eRingRole::Reeling; }, 2));
    int blows = ring.My().Blows();
    for (int frame = 0; frame < 40 && !ring.Their().HasJustGuarded(); ++frame) {
        if (frame == 12) ring.My().Press(eButton::TAP);
        ring.Their().Press(eButton::BLOCK);
        ring.fight.Step();
    }
    EXPECT_EQ(ring.My().Blows(), blows + 1);
    EXPECT_TRUE(ring.Their().HasJustGuarded());
}

// A robot is open after a guard has stopped its blow, and for longer after a parry. Only a weak one is then sure to be
// thrown out.
TEST(Ring, OnlyARobotWithLittleHealthIsSureToBeThrownOut) {
    for (bool isParry : {false, true})
        for (float health : {1.0f, 0.25f, 0.005f}) {
            TwoInTheRing ring(eMatchType::MELEE);
            ring.Run(1);
            ring.SetHealth(ring.Their(), health);
            ring.Their().Press(eButton::TAP);
            auto isDue = [&] { return !isParry || (ring.Their().IsAttacking() && ring.Their().LandsIn() < 0.05f); };
            ASSERT_TRUE(ring.Until(isDue, 2));
            ring.My().Press(eButton::BLOCK);
            ASSERT_TRUE(ring.Until([&] { return ring.My().HasJustGuarded(); }, 2));
            EXPECT_EQ(ring.My().tally.parries, isParry);
            ring.My().Release(eButton::BLOCK);
            ring.My().Energy().fillEnergy();
            ring.My().Press(eButton::MOVE_2);
            ring.Until([&] {
                ring.Their().Press(eButton::BLOCK);
                return ring.Their().Role() == eRingRole::Held || ring.Their().HasJustGuarded();
            });
            EXPECT_EQ(ring.Their().HasJustGuarded(), health == 1) << health << (isParry ? " after a parry" : "");
        }
}

// The player and the AI both pay half.
TEST(Ring, ACardThatIsStoppedCostsHalfItsEnergy) {
    for (bool isPlayers : {true, false})
        for (eButton theirs : {eButton::BLOCK, eButton::TAP, eButton::MAX}) {
            SCOPED_TRACE(fmt::format("{} {}", isPlayers, NameOf(theirs)));
            TwoInTheRing ring;
            ControlsScript &one = isPlayers ? ring.My() : ring.Their(), &other = one.Other();
            one.Energy().fillEnergy();
            float energy = one.Energy().Value(), price = one.CardOf(eButton::MOVE_3)->m_cost;
            other.Press(theirs);
            ring.Run(theirs == eButton::BLOCK ? 0.4f : 0.05f);
            one.Press(eButton::MOVE_3);
            ASSERT_TRUE(ring.Until([&] { return one.Role() == eRingRole::Gripping; }, 1));
            ASSERT_TRUE(ring.Until([&] { return one.Role() != eRingRole::Gripping; }, 1));
            EXPECT_EQ(one.Role() == eRingRole::Holding, theirs == eButton::MAX);
            float paid = energy - one.Energy().Value();
            EXPECT_NEAR(paid / price, theirs == eButton::MAX ? 1 : 0.5f, 0.15f);
        }
}

TEST(Ring, BroadRobotsReachEachOtherWithoutARun) {
    TwoInTheRing ring;
    for (ControlsScript* robot : {&ring.My(), &ring.Their()}) {
        robot->Robot().footing.TakeBody(0.8f);
        robot->Push(1.2f, 0.3f);
    }
    ring.Run(0.6f);
    ring.My().Press(eButton::TAP);
    EXPECT_TRUE(ring.Until([&] { return ring.Their().Role() == eRingRole::Reeling; }, 0.4f));
}

TEST(Ring, AGripHoldsARobotThatRunsIntoIt) {
    TwoInTheRing ring;
    ring.My().Energy().fillEnergy();
    ring.My().Press(eButton::MOVE_3);
    ASSERT_TRUE(ring.Until([&] {
        bool isHeld = ring.Their().Role() == eRingRole::Held;
        if (!isHeld) ring.Their().Push(3, 0.4f);
        return isHeld;
    }));
    ring.Run(0.4f);
    auto x = [](ControlsScript& robot) { return robot.Robot().transform().Position().x; };
    EXPECT_GT(ring.My().Facing() * (x(ring.Their()) - x(ring.My())), 0.8f);
}

// A leap avoids the charge at any time before it lands, but a step doesn't. The charge doesn't follow the robot that
// leaps.
TEST(Ring, ALeapBackAvoidsACharge) {
    for (float after : {0.1f, 0.3f, 0.45f}) {
        TwoInTheRing ring;
        ring.Their().Press(eButton::CHARGE);
        ASSERT_TRUE(ring.Until([&] { return ring.Their().IsWindingUp(); }));
        ring.Run(after);
        ring.My().Press(eButton::DASH_BACK);
        float from = ring.Their().Robot().transform().Position().x;
        ring.Until([&] { return ring.Their().Role() != eRingRole::Gripping; }, 2);
        EXPECT_EQ(ring.Their().Role(), eRingRole::Open) << after;
        EXPECT_EQ(ring.My().Health(), 1) << after;
        EXPECT_LT(from - ring.Their().Robot().transform().Position().x, 0.8f) << after;
    }
    TwoInTheRing ring;
    ring.Their().Press(eButton::CHARGE);
    ASSERT_TRUE(ring.Until([&] { return ring.Their().IsWindingUp(); }));
    ring.My().Push(-0.4f, 0.3f);
    EXPECT_TRUE(ring.Until([&] { return ring.My().Role() == eRingRole::Held; }, 2));
}

TEST(Ring, RareOpponentsLeaveLessTimeForAParry) {
    TwoInTheRing ring;
    auto timeAgainst = [&](eRarity rarity) {
        ring.Their().Robot().m_CharacterDetailsRef->m_characterRarity = rarity;
        return RingMatch::Current()->ParryTime(false);
    };
    EXPECT_GT(timeAgainst(eRarity::STAR_1), timeAgainst(eRarity::STAR_5));
}

TEST(Ring, SeveralHitsInARowMakeAStreak) {
    TwoInTheRing ring;
    struct : engine::Tracked {
    } listener;
    int landed = 0, atStreak = 0, shown = 0;
    PanelGameNotificationEvents::OnUpdateComboEvent.Add(&listener, [&](int mine, int) { shown = mine; });
    ControlsScript::OnBlow.Add(&listener,
                               [&](const RingBlow& blow) { landed += blow.outcome == eRingOutcome::Landed; });
    PanelGameNotificationEvents::OnSlideDownEvent.Add(&listener,
                                                      [&](const std::string&, float) { atStreak = landed + 1; });
    bool hasStreak = ring.Until(
        [&] {
            ring.My().Press(eButton::TAP);
            return atStreak > 0;
        },
        20);
    EXPECT_TRUE(hasStreak);
    EXPECT_EQ(atStreak, RingTuning::Now().streak);
    EXPECT_EQ(shown, atStreak);
}

TEST(Ring, AGuardEndsAStreak) {
    TwoInTheRing ring;
    ring.My().Robot().m_ContenderRef->critPercent = 0;
    const float usually = std::exchange(RingTuning::Now().streakSeconds, 60.0f);
    auto strike = [&] {
        ring.SetHealth(ring.Their(), 1);
        ring.My().Press(eButton::TAP);
        ring.Run(1.5f);
        return 1 - ring.Their().Health();
    };
    const float usual = strike();
    for (int landed = 1; landed < RingTuning::Now().streak; ++landed) strike();
    EXPECT_GT(strike(), usual * 1.05f);
    ring.Their().Press(eButton::BLOCK);
    ring.Run(0.5f);
    EXPECT_LT(strike(), usual);
    ring.Their().Release(eButton::BLOCK);
    ring.Run(1);
    EXPECT_NEAR(strike(), usual, usual * 0.01f);
    RingTuning::Now().streakSeconds = usually;
}

// A held robot that answers in time becomes the holder, and pays less than the card usually costs. The answer is lost
// if it comes before the screen asks for it, or too soon after that for anybody to have seen it.
TEST(Ring, AHoldCanOnlyBeAnsweredWhileTheScreenAsksForIt) {
    enum Answer { InTime, Hasty, Guessed, Never };
    TwoInTheRing ring;
    float grasp = std::exchange(RingTuning::Now().grasp, 0.8f);
    for (Answer answer : {InTime, Hasty, Guessed, Never}) {
        for (ControlsScript* robot : {&ring.My(), &ring.Their()}) robot->Energy().fillEnergy();
        ring.My().Press(eButton::MOVE_3);
        ASSERT_TRUE(ring.Until([&] { return ring.Their().Role() == eRingRole::Held; }, 3));
        ASSERT_TRUE(ring.Until([&] { return answer == Hasty || ring.Exchange().IsAsking(); }, 2));
        if (answer == Hasty) {
            ring.Their().Press(eButton::MOVE_3);
            EXPECT_FALSE(ring.Exchange().IsTooEarly()) << "the press was meant for what came before the hold";
            ring.Run(0.5f);
        }
        if (answer == Never) {
            EXPECT_FALSE(ring.Exchange().IsTooLate());
            EXPECT_TRUE(ring.Until([&] { return ring.Exchange().IsTooLate(); }, 2));
        } else if (answer != InTime) {
            ring.Their().Press(eButton::MOVE_3);
            EXPECT_TRUE(ring.Exchange().IsTooEarly());
            ring.Run(0.5f);
            EXPECT_FALSE(ring.Exchange().IsAsking());
        } else {
            ring.Run(0.2f);
            float energy = ring.Their().Energy().Value(), price = ring.Their().CardOf(eButton::MOVE_3)->m_cost;
            ring.Their().Press(eButton::MOVE_3);
            ASSERT_TRUE(ring.Until([&] { return ring.My().Role() == eRingRole::Held; }, 1));
            EXPECT_LT(energy - ring.Their().Energy().Value(), price * 0.9f);
        }
        EXPECT_TRUE(ring.Until([&] { return ring.My().IsFree() && ring.Their().IsFree(); }));
        ring.My().Push(ring.My().Distance() - ring.My().Room() - 0.4f, 0.2f);
        ring.Run(0.5f);
    }
    RingTuning::Now().grasp = grasp;
    EXPECT_EQ(ring.Their().tally.answered, 1);
    EXPECT_EQ(ring.Their().tally.done + ring.My().tally.done, 4);
}

// A charge costs nothing, so a lucky answer to one must not win half of the match.
TEST(Ring, ACardHurtsLessAsAnAnswerToAChargeThanToAnotherCard) {
    auto costs = [](eButton grip) {
        Random::Game.Seed(5);
        TwoInTheRing ring;
        for (ControlsScript* robot : {&ring.My(), &ring.Their()}) robot->Energy().fillEnergy();
        ring.Their().Press(grip);
        EXPECT_TRUE(ring.Until([&] { return ring.Exchange().IsAsking(); }, 4));
        ring.Run(0.3f);
        ring.My().Press(eButton::MOVE_1);
        EXPECT_TRUE(ring.Until([&] { return ring.Their().Role() == eRingRole::Held; }, 1));
        EXPECT_TRUE(ring.Until([&] { return !ring.Exchange().IsOn(); }, 30));
        return 1 - ring.Their().Health();
    };
    float toCharge = costs(eButton::CHARGE), toCard = costs(eButton::MOVE_3);
    EXPECT_GT(toCharge, 0.05f);
    EXPECT_LT(toCharge, toCard * 0.6f);
}

// The clip of a special move counts its own hits, which must not replace those on the screen.
TEST(Ring, TheHitCounterNeverGoesBackDuringASpecialMove) {
    TwoInTheRing ring;
    struct : engine::Tracked {
    } eyes;
    int shown = 0;
    PanelGameNotificationEvents::OnUpdateComboEvent.Add(&eyes, [&](int hits, int) {
        EXPECT_GE(hits, shown);
        shown = hits;
    });
    for (int blows = 0; blows < 6; ++blows) {
        ring.My().Press(eButton::TAP);
        ring.Run(1);
    }
    ASSERT_GE(shown, 5);
    Blows& clip = ring.My().Robot().blows;
    clip.ResetMyComboHitCounter();
    for (int hits = 0; hits < 4; ++hits) clip.IncrementMyComboCount();
    clip.CheckForComboHit();
}

TEST(Ring, APressWaitsUntilItsMoveCanBegin) {
    TwoInTheRing ring;
    auto done = [&] { return ring.My().tally.strikes + ring.My().tally.charges + ring.My().tally.cards; };
    struct {
        const char* name;
        eButton theirs, mine;  // pressed before, to bring the robot into this state
        eRingRole until;
        float rests;  // seconds until the press that is tested
    } moments[] = {{"hit", eButton::TAP, eButton::MAX, eRingRole::Reeling, 0},
                   {"knocked down", eButton::MAX, eButton::MAX, eRingRole::Down, 0.2f},
                   {"dodging", eButton::MAX, eButton::DASH_BACK, eRingRole::Dodging, 0},
                   {"taunting", eButton::MAX, eButton::TAUNT, eRingRole::Taunting, 0.7f}};
    for (const auto& moment : moments)
        for (eButton button : {eButton::TAP, eButton::RIGHT_SWIPE, eButton::CHARGE, eButton::MOVE_3}) {
            ring.My().Energy().fillEnergy(), ring.SetHealth(ring.Their(), 1);
            ring.Their().Press(moment.theirs), ring.Run(0.1f);
            ring.My().Press(moment.mine);
            if (moment.until == eRingRole::Down) ring.My().StandUp();
            ASSERT_TRUE(ring.Until([&] { return ring.My().Role() == moment.until; }, 2)) << moment.name;
            ring.Run(moment.rests);
            int before = done();
            ring.My().Press(button);
            EXPECT_TRUE(ring.Until([&] { return done() > before; }, 2)) << moment.name << " " << NameOf(button);
            ring.Their().Release(eButton::BLOCK);
            ring.Until([&] { return ring.My().IsFree() && ring.Their().IsFree(); });
            ring.My().Push(ring.My().Distance() - ring.My().Room() - 0.4f, 0.2f);
            ring.Run(1);
        }
    for (eButton blow : {eButton::RIGHT_SWIPE, eButton::DASH_FORWARD_FAR}) {  // near the opponent, both mean a blow
        int before = done();
        ring.Their().StandUp(), ring.Run(0.3f);
        ring.My().Press(blow);
        EXPECT_TRUE(ring.Until([&] { return done() > before; }, 2));
        EXPECT_NE(ring.Their().Role(), eRingRole::Down) << NameOf(blow);
        ring.Run(2);
        ring.My().Push(ring.My().Distance() - ring.My().Room() - 0.4f, 0.2f);
        ring.Run(1);
    }
    ring.My().Press(eButton::MOVE_3);
    ASSERT_TRUE(ring.Until([&] { return ring.My().Role() == eRingRole::Holding; }, 2));
    ring.My().Press(eButton::BLOCK);
    EXPECT_TRUE(ring.Until([&] { return ring.My().Role() == eRingRole::Guarding; }));
}

// The opponent gets up and strikes before the player's special attack (card) can begin.
TEST(Ring, ACardThatWouldBeStoppedIsForgottenAndCostsNothing) {
    TwoInTheRing ring;
    ring.My().Energy().fillEnergy();
    ring.Their().StandUp();
    ASSERT_TRUE(ring.Until([&] { return ring.Their().IsFree(); }));
    ring.My().Press(eButton::MOVE_3);
    ring.Run(0.4f);
    ring.Their().Press(eButton::TAP);
    ring.Run(1);
    EXPECT_EQ(ring.My().tally.cards, 0);
    EXPECT_TRUE(ring.My().Energy().IsFull());
}

// This also holds if the opponent was far away, or lay on the floor.
TEST(Ring, NoBlowComesLongAfterItsKeyWasPressed) {
    for (bool isFar : {false, true})
        for (bool isFloored : {false, true})
            for (int gap : {6, 8, 10, 14}) {
                SCOPED_TRACE(fmt::format("far {} floored {} every {} frames", isFar, isFloored, gap));
                TwoInTheRing ring;
                if (isFar) ring.My().Push(-2, 0.2f), ring.Run(1);
                if (isFloored) ring.Their().StandUp(1), ring.Run(0.1f);
                int blows = 0, pressed = 0;
                for (int frame = 0; frame < 200; ++frame) {
                    if (frame % gap == 0 && frame <= 2 * gap) ring.My().Press(eButton::TAP), pressed = frame;
                    ring.fight.Step();
                    bool hasBegun = std::exchange(blows, ring.My().Blows()) != ring.My().Blows();
                    EXPECT_LT(hasBegun ? frame - pressed : 0, 45);
                }
                EXPECT_TRUE(blows > 0 || isFloored);
            }
}

// After a light blow that hits, the next light one is sure. After a heavy blow, the opponent can guard what follows.
TEST(Ring, AHeavyBlowEndsACombo) {
    for (eButton blow : {eButton::TAP, eButton::RIGHT_SWIPE}) {
        TwoInTheRing ring;
        ring.My().Press(blow);
        ASSERT_TRUE(ring.Until([&] { return ring.Their().Role() == eRingRole::Reeling; }, 2));
        ring.Their().Press(eButton::BLOCK);
        if (blow == eButton::RIGHT_SWIPE) ring.Run(0.25f);
        ring.My().Press(eButton::TAP);
        ASSERT_TRUE(ring.Until([&] { return ring.My().Blows() == 2 && ring.My().LandsIn() < 0; }, 2));
        EXPECT_EQ(ring.Their().HasJustGuarded(), blow == eButton::RIGHT_SWIPE);
    }
}

// The next blow is pressed just before the guard stops the first one, or just after. It isn't carried out.
TEST(Ring, AGuardEndsACombo) {
    for (bool isBefore : {true, false}) {
        TwoInTheRing ring;
        ring.Their().Press(eButton::BLOCK);
        ring.My().Press(eButton::TAP);
        if (isBefore) ring.Run(0.05f), ring.My().Press(eButton::TAP);
        ASSERT_TRUE(ring.Until([&] { return ring.My().Robot().blows.isOpen; }, 2));
        if (!isBefore) ring.My().Press(eButton::TAP);
        EXPECT_TRUE(ring.Until([&] { return ring.My().IsFree(); }, 2));
        ring.Run(0.1f);
        EXPECT_TRUE(ring.My().IsFree()) << isBefore;
    }
}

TEST(Ring, TheScreenSaysForHowLongARobotIsOpen) {
    for (eButton blow : {eButton::TAP, eButton::RIGHT_SWIPE})
        for (int guarded = 1; guarded <= RingNumbers().gotBlockedExploitCounterMax; ++guarded) {
            TwoInTheRing ring;
            float told = 0, open = 0;
            struct : engine::Tracked {
            } listener;
            PanelGameNotificationEvents::OnOpenEvent.Add(&listener, [&](int, float seconds) { told = seconds; });
            ring.Their().Press(eButton::BLOCK);
            for (int i = 0; i < guarded; ++i) {
                ring.Until([&] { return ring.My().IsFree(); });
                told = 0, ring.My().Press(blow);
                ASSERT_TRUE(ring.Until([&] { return told > 0; }, 2));
            }
            for (; !ring.My().IsFree(); open += 1.0f / 60) ring.Run(1.0f / 60);
            EXPECT_NEAR(told, open, 0.05f) << guarded;
        }
}

TEST(Ring, ACardPressedDuringTheLastBlowOfAComboFollowsIt) {
    for (int frames = 4; frames <= 40; frames += 4) {
        TwoInTheRing ring;
        ring.My().Energy().fillEnergy();
        for (int between : {17, 17, frames}) ring.My().Press(eButton::TAP), ring.Run(float(between) / 60);
        ring.My().Press(eButton::MOVE_3);
        EXPECT_TRUE(ring.Until([&] { return ring.My().tally.cards > 0; }, 2)) << frames;
    }
}

TEST(Ring, AKeyPressIsForgottenAfterAHitOrAfterAWhile) {
    TwoInTheRing ring;
    ring.Their().Press(eButton::BLOCK);
    ring.My().Press(eButton::TAP);
    ASSERT_TRUE(ring.Until([&] { return ring.Their().HasJustGuarded(); }, 2));
    ring.My().Press(eButton::RIGHT_SWIPE);
    ring.Run(1.5f);
    ring.Their().Release(eButton::BLOCK);
    ring.My().Press(eButton::TAUNT), ring.Run(0.1f);
    ring.My().Press(eButton::TAP);  // waits for the end of the taunt
    ring.Their().Press(eButton::TAP);
    ring.Run(2.5f);
    EXPECT_LT(ring.My().Health(), 1);
    EXPECT_EQ(ring.My().tally.strikes, 1);
}

// Nobody can see which of two fists was first. So both hit, and a grab holds nobody. But a blow stops a charge, and a
// blow of the player also stops a card.
TEST(Ring, AttacksThatLandInTheSameMomentBothHit) {
    constexpr eButton buttons[] = {eButton::TAP, eButton::CHARGE, eButton::MOVE_3};
    auto takes = [](eButton button, bool isMine) {  // frames from the press to the hit
        TwoInTheRing ring;
        ControlsScript& robot = isMine ? ring.My() : ring.Their();
        robot.Energy().fillEnergy();
        robot.Press(button);
        int frames = 0;
        ring.Until([&] { return ++frames, robot.Other().Health() < 1; }, 2);
        return frames;
    };
    for (eButton mine : buttons)
        for (eButton theirs : buttons)
            for (int later : {-2, 0, 2}) {  // frames by which the opponent's attack lands later
                SCOPED_TRACE(fmt::format("{} and {}, {} later", NameOf(mine), NameOf(theirs), later));
                int first = takes(mine, true), second = takes(theirs, false) - later;
                bool isStopped = mine == eButton::TAP && theirs != eButton::TAP;
                bool isMineStopped = mine == eButton::CHARGE && theirs == eButton::TAP;
                TwoInTheRing ring;
                for (ControlsScript* robot : {&ring.My(), &ring.Their()}) robot->Energy().fillEnergy();
                struct : engine::Tracked {
                } listener;
                int landed = 0;
                ControlsScript::OnBlow.Add(&listener, [&](const RingBlow& blow) { landed += !blow.isGrip; });
                PanelGameNotificationEvents::OnWordEvent.Add(&listener, [&](int, const std::string& word, bool) {
                    EXPECT_TRUE(isStopped || isMineStopped || word != Localize("k_RING_STOPPED"));
                });
                for (int frame = 0; frame <= 60 && landed == 0; ++frame) {
                    if (frame == std::max(second - first, 0)) ring.My().Press(mine);
                    if (frame == std::max(first - second, 0)) ring.Their().Press(theirs);
                    ring.fight.Step();
                }
                EXPECT_EQ(ring.My().Health() < 1, !isStopped);
                EXPECT_EQ(ring.Their().Health() < 1, !isMineStopped);
                EXPECT_EQ(landed, isStopped || isMineStopped ? 1 : 2) << "each fist counts once";
                ring.Run(0.5f);
                EXPECT_FALSE(ring.Exchange().IsOn());
            }
}

TEST(Ring, ThePlayerHasTimeToReactToEachAttack) {
    constexpr int SeesAndActs = 18;  // frames
    int hits = 0;
    for (unsigned seed : {1, 2, 3, 4, 5, 6}) {
        Random::Game.Seed(seed);
        FightSetup setup = SetupOf(eMatchType::ELIMINATION);
        setup.aiDifficulty = 90;
        HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, setup, FightHands::Nothing());
        int frame = 0, since = 0;
        std::pair<bool, int> before;
        struct : engine::Tracked {
        } eyes;
        ControlsScript::OnBlow.Add(&eyes, [&](const RingBlow& blow) {
            if (blow.striker->IsPlayer() || blow.outcome != eRingOutcome::Landed) return;
            ++hits;
            EXPECT_GE(frame - since, SeesAndActs) << blow.striker->Playing().m_key;
        });
        fight.onStep = [&] {
            RingMatch* ring = RingMatch::Current();
            if (!ring || ring->IsDecided()) return;
            if (!ring->Player().Get<RingHands>())
                ring->Player().Object().Add<RingHands>(RingHands::OfSkill(0.3f), seed);
            ++frame;
            const ControlsScript& other = ring->Opponent();
            bool isComing = other.Role() == eRingRole::Striking || other.Role() == eRingRole::Gripping;
            std::pair now(isComing, other.Chain() > 1 ? other.Blows() : 0);
            if (std::exchange(before, now) != now) since = frame;
        };
        EXPECT_TRUE(fight.Run(400));
    }
    EXPECT_GT(hits, 50);
}

// A melee ends when its clock runs out. In an elimination, a robot without health is counted out even if nobody pins
// it.
TEST(Ring, AMatchEndsEvenIfThePlayerNeverLowersTheGuard) {
    for (eMatchType match : {eMatchType::MELEE, eMatchType::ELIMINATION}) {
        TwoInTheRing ring(match);
        if (match == eMatchType::ELIMINATION) ring.SetHealth(ring.My(), 0);
        ring.My().Press(eButton::BLOCK);
        EXPECT_TRUE(ring.Until([] { return RingMatch::Current()->IsDecided(); }, 250)) << int(match);
    }
}
TEST(Ring, TheMatchEndsInTimeEvenIfThePlayerStrikesOn) {
    TwoInTheRing ring(eMatchType::MELEE);
    auto strike = [&] {
        ring.My().Press(eButton::TAP);
        return RingMatch::Current()->IsDecided();
    };
    EXPECT_TRUE(ring.Until(strike, RingNumbers().FIGHT_TIMER_MELEE * 2));
}

TEST(Ring, WhenTimeIsUpTheHealthierRobotWins) {
    for (eMatchType match : {eMatchType::MELEE, eMatchType::SPECIAL_8})
        for (float mine : {0.5f, 0.4f, 0.3f}) {
            TwoInTheRing ring(match);
            ring.SetHealth(ring.My(), mine), ring.SetHealth(ring.Their(), 0.4f);
            ASSERT_TRUE(ring.Until([] { return RingMatch::Current()->IsDecided(); }, 100));
            EXPECT_EQ(Fight::Current().IsWonInRing(), mine == 0.5f) << "the result is settled";
            ASSERT_TRUE(ring.Until([&] { return ring.fight.HasEnded(); }, 100));
            EXPECT_EQ(ring.fight.PlayerWon(), mine == 0.5f) << mine;
        }
}

// No robot falls at zero health, because it has to be pinned. Its last chance comes after the count of two.
TEST(Ring, ARobotWithoutHealthIsCountedOut) {
    TwoInTheRing ring;
    struct : engine::Tracked {
    } eyes;
    FightEffectEvents::OnLastBlow.Add(&eyes,
                                      [](AnimationController*, float) { ADD_FAILURE() << "the fight is not over"; });
    bool isMuffled = false;
    FightSoundEvents::OnPinAudio.Add(&eyes, [&](bool on, float) { isMuffled = on; });
    ring.SetHealth(ring.My(), 0);
    std::vector<std::pair<bool, bool>> pins;  // whether the robot was counted out, and kept down
    RingExchange::OnPinEnds.Add(&eyes, [&](const ControlsScript& pinning, bool isCountOut, bool success) {
        EXPECT_TRUE(pinning.IsPlayer());
        pins.emplace_back(isCountOut, success);
    });
    ring.Run(2);
    EXPECT_FALSE(RingMatch::Current()->IsDecided());
    ring.My().Energy().fillEnergy();
    ring.SetHealth(ring.Their(), 0.01f);
    ring.My().Press(eButton::MOVE_3);
    ASSERT_TRUE(ring.Until([&] { return ring.Exchange().IsPinning(); }));
    EXPECT_TRUE(isMuffled);
    EXPECT_TRUE(ring.Until([&] { return ring.fight.HasEnded(); }, 20));
    EXPECT_FALSE(isMuffled) << "the victory is heard in full";
    EXPECT_TRUE(ring.fight.PlayerWon());
    EXPECT_EQ(pins, (std::vector{std::pair{true, true}}));
    auto& robot = *Fight::Current().teams.GetActivePlayerControlScript();
    EXPECT_GE(robot.m_HealthManager->FactorHealth(), 0.1f) << "the winner has health left";
}

// A robot with a last chance is hard to keep down. An ability of the robot that pins it makes that easier.
TEST(Ring, AbilitiesMakePinsEasierOrHarderAndPreventAnswersToHolds) {
    auto zoneOf = [](eCharacterAbility mine, eCharacterAbility theirs) {
        FightSetup setup = SetupOf(eMatchType::ELIMINATION);
        setup.playerLevel = 9;  // from level 10 on, some opponents have a last chance by themselves
        TwoInTheRing ring(setup);
        if (mine != eCharacterAbility::NONE) ring.Give(ring.My(), mine)->StartAbilityForced(1);
        if (theirs != eCharacterAbility::NONE) ring.Give(ring.Their(), theirs)->StartAbilityForced(2);
        ring.SetHealth(ring.Their(), 0.25f);
        ring.Hold();
        const QTEMeter* meter = nullptr;
        ring.Until([&] {
            ring.SetHealth(ring.Their(), 0.2f);
            return (meter = ring.Exchange().GameAs<QTEMeter>());
        });
        return meter ? meter->ZoneSize() : 0;
    };
    using A = eCharacterAbility;
    float usual = zoneOf(A::NONE, A::NONE);
    EXPECT_LT(zoneOf(A::NONE, A::PIN_2_LAST_CHANCE), usual);
    EXPECT_GT(zoneOf(A::PIN_EARLY, A::NONE), usual);

    TwoInTheRing ring;
    ring.Their().Energy().fillEnergy();
    ring.Give(ring.My(), A::STUN)->StartAbilityForced(1);
    ring.Hold();
    EXPECT_FALSE(ring.Until([&] { return ring.Exchange().IsAsking(); }, 1)) << "a dazed robot can't answer";
}

TEST(Ring, AbilitiesOfTheOpponentCannotTakeAwayTheCardThatWins) {
    using A = eCharacterAbility;
    for (eMatchType match : {eMatchType::ELIMINATION, eMatchType::MELEE}) {
        TwoInTheRing ring(match);
        for (A ability : {A::DECK_NO_SIGNATURE, A::DECK_INCREASE_COST})
            ring.Give(ring.Their(), ability)->StartAbilityForced(2);
        ring.My().SetOpponent(ring.Their());
        ring.My().Energy().fillEnergy();
        EXPECT_TRUE(ring.My().CanPay(*ring.My().CardOf(eButton::MOVE_1)));
        EXPECT_EQ(bool(ring.My().CardOf(eButton::MOVE_2)), match == eMatchType::MELEE)
            << "this card throws the opponent out";
    }
}

// An ability can answer holds by itself, even without energy, but then only with the cheapest card. If both robots have
// that ability, the hold still ends.
TEST(Ring, AnAutomaticAnswerWithoutEnergyUsesTheCheapestCard) {
    for (bool canPay : {false, true}) {
        TwoInTheRing ring;
        ring.Give(ring.Their(), eCharacterAbility::AUTO_REVERSE_ALL)->StartAbilityForced(2);
        if (canPay) ring.Their().Energy().fillEnergy();
        ring.Hold();
        ASSERT_TRUE(ring.Until([&] { return ring.My().Role() == eRingRole::Held; }, 3));
        EXPECT_EQ(ring.Exchange().HeldWith().m_specialTier, canPay ? eCardTier::SP_SUPER : eCardTier::SP_SHARED);
    }
    TwoInTheRing ring;
    for (ControlsScript* robot : {&ring.My(), &ring.Their()})
        ring.Give(*robot, eCharacterAbility::AUTO_REVERSE_ALL)->StartAbilityForced(robot->IsPlayer() ? 1 : 2);
    ring.Hold();
    EXPECT_TRUE(ring.Until([&] { return !ring.Exchange().IsOn(); }, 40));
}

TEST(Ring, FullEnergyStartsTheAbilityThatWaitsForIt) {
    TwoInTheRing ring;
    auto ability = ring.Give(ring.My(), eCharacterAbility::DAMAGE);
    ability->m_eTriggerType = eAbilityTriggerType::FULL_ENERGY;
    ability->SetDynamicProbability();
    ring.My().Energy().SetEnergy(ring.My().Energy().EnergyMax() - 0.3f);
    ring.My().Press(eButton::TAP);
    ring.Run(1);
    EXPECT_TRUE(ability->IsActive());
}

TEST(Ring, EnergyAbilitiesThatNeverEndAddToTheUsualGainOfEnergy) {
    using A = eCharacterAbility;
    auto gained = [](A mine, A theirs) {
        TwoInTheRing ring;
        for (auto [robot, name] : {std::pair(&ring.My(), mine), {&ring.Their(), theirs}}) {
            if (name == A::NONE) continue;
            ring.Give(*robot, name)->SetDuration(-1);
            robot->Robot().m_ContenderRef->m_MyAbilities[name]->StartAbilityForced(robot->IsPlayer() ? 1 : 2);
        }
        ring.My().Energy().SetEnergy(5);
        ring.Run(2);
        float byTime = ring.My().Energy().Value() - 5;
        ring.My().Press(eButton::TAP);
        ring.Until([&] { return ring.Their().Role() == eRingRole::Reeling; }, 2);
        return std::pair(byTime, ring.My().Energy().Value() - 5 - byTime);
    };
    auto [usual, byBlow] = gained(A::NONE, A::NONE);
    EXPECT_GT(gained(A::ENERGY_GAIN, A::NONE).first, usual + 0.1f);
    auto [drained, byBlowThen] = gained(A::NONE, A::ENERGY_BLEED);
    EXPECT_LT(drained, usual - 0.1f);
    EXPECT_GT(byBlowThen, byBlow / 2) << "blows still earn energy";
}

TEST(Ring, AbilitiesReadTheEnergyOfTheRingFight) {
    TwoInTheRing ring;
    for (float share : {0.2f, 0.9f}) {
        ring.My().Energy().SetEnergy(share * ring.My().Energy().EnergyMax());
        ring.Run(0.1f);
        EXPECT_NEAR(ring.My().Robot().Energy() / ring.My().Robot().MostEnergy(), share, 0.02f);
    }
}

TEST(Ring, AnAbilityThatStrengthensACardAlsoStrengthensItsHold) {
    using A = eCharacterAbility;
    auto healthAfter = [](A ability) {
        Random::Game.Seed(3);
        TwoInTheRing ring(eMatchType::SUBMISSION);
        if (ability != A::NONE) ring.Give(ring.My(), ability)->StartAbilityForced(1);
        ring.My().Energy().fillEnergy();
        ring.My().Press(eButton::MOVE_2);
        EXPECT_TRUE(ring.Until([&] { return ring.My().Role() == eRingRole::Pinning; }, 5));
        ring.Run(1.5f);
        return ring.Their().Health();
    };
    float usual = healthAfter(A::NONE);
    EXPECT_LT(healthAfter(A::DAMAGE_SPECIAL), usual);
    EXPECT_EQ(healthAfter(A::DAMAGE_CHARGE), usual) << "this ability is for another card";
}

// The player without health goes on striking. It must not take the AI long to end the fight.
TEST(Ring, ARobotWithoutHealthIsThrownOutSoon) {
    for (eMatchType match : {eMatchType::MELEE, eMatchType::SPECIAL_8}) {
        float sum = 0;
        for (unsigned seed : {1, 2, 3, 4}) {
            Random::Game.Seed(seed);
            FightSetup setup = SetupOf(match);
            setup.aiDifficulty = 60;
            HeadlessFight fight(TwoInTheRing::Team(1), TwoInTheRing::Team(1), setup, FightHands::Nothing());
            int frames = 0;
            fight.onStep = [&] {
                RingMatch* ring = RingMatch::Current();
                if (!ring || ring->IsDecided()) return;
                ring->Player().Robot().m_HealthManager->SetCurrentHealth(0);
                if (++frames % 6 == 0) ring->Player().Press(eButton::TAP);
            };
            EXPECT_TRUE(fight.Run(400));
            sum += float(frames) / 60;
        }
        EXPECT_LT(sum / 4, 25) << NameOf(match) << ", in seconds";
    }
}

// Even in a match in which energy runs dry, a card stays lit for long enough.
TEST(Ring, ACardThatHasLitUpCanBePressedInTime) {
    TwoInTheRing ring(eMatchType::MELEE);
    const Card& card = *ring.My().CardOf(eButton::MOVE_2);
    ring.My().Energy().SetEnergy(card.m_cost + 0.01f);
    ring.Run(0.6f);
    EXPECT_TRUE(ring.My().CanPay(card));
    ring.Run(0.4f);
    EXPECT_FALSE(ring.My().CanPay(card));
}

TEST(Ring, AnUndisturbedTauntFillsTheEnergyForAWhile) {
    auto gained = [](eMatchType match) {
        TwoInTheRing ring(match);
        ring.My().Robot().m_ContenderRef->InitializeCharAbilities();
        ring.My().Energy().SetEnergy(5);
        ring.My().Press(eButton::TAUNT);
        ring.Run(1);
        float before = ring.My().Energy().Value();
        ring.Run(3);
        return ring.My().Energy().Value() - before;
    };
    EXPECT_GT(gained(eMatchType::ELIMINATION), 0.8f);
    EXPECT_GT(gained(eMatchType::MELEE), 0) << "energy runs dry by itself there";
}

TEST(Ring, TheEffectOfATauntWaitsDuringAHold) {
    TwoInTheRing ring;
    ring.My().Robot().m_ContenderRef->InitializeCharAbilities();
    AbilityBase& crowd = *ring.My().Robot().m_ContenderRef->m_TauntAbility;
    crowd.StartAbilityForced(1);
    float full = crowd.Timer();
    ring.Run(0.2f);
    EXPECT_LT(crowd.Timer(), full);
    ring.Hold();
    float left = crowd.Timer();
    ring.Run(0.5f);
    EXPECT_TRUE(ring.Exchange().IsOn());
    EXPECT_EQ(crowd.Timer(), left) << "nothing fills the energy during a hold";
}

TEST(Ring, ARobotWithoutHealthCannotPullAtTheLadder) {
    TwoInTheRing ring(eMatchType::LADDER);
    ring.SetHealth(ring.My(), 0);
    RingMatch::Current()->FillLadder(10, false);
    EXPECT_TRUE(ring.Until([] { return RingMatch::Current()->IsDecided(); }, 6));
}

// The climber slips even if the opponent has no health left.
TEST(Ring, AClimberWhoMissesTheFirstKickSlips) {
    TwoInTheRing ring(eMatchType::LADDER);
    ring.SetHealth(ring.Their(), 0);
    RingMatch::Current()->FillLadder(10, false);
    ASSERT_TRUE(ring.Until([&] { return ring.Exchange().GameAs<QTECircle>(); }));
    EXPECT_TRUE(ring.Until([&] { return !ring.Exchange().IsOn(); }));
    EXPECT_FALSE(RingMatch::Current()->IsDecided());
    EXPECT_EQ(RingMatch::Current()->Ladder(), 0) << "the way to the ladder begins again";
}

TEST(Ring, EachKickFromTheLadderLandsAndAHealthierOpponentNeedsMoreKicks) {
    auto blowsAt = [](float hisHealth) {
        TwoInTheRing ring(eMatchType::LADDER);
        ring.SetHealth(ring.Their(), hisHealth);
        RingMatch::Current()->FillLadder(10, false);
        EXPECT_TRUE(ring.Until([&] { return ring.Exchange().GameAs<QTECircle>(); }));
        int blows = 0;
        for (float health = ring.Their().Health(); auto* rings = ring.Exchange().GameAs<QTECircle>();) {
            if (std::abs(rings->Radius() - rings->Target()) < 0.01f) ring.Exchange().Tap();
            ring.Run(1.0f / 60);
            blows += std::exchange(health, ring.Their().Health()) > ring.Their().Health();
        }
        return blows;
    };
    EXPECT_EQ(blowsAt(0.5f), RingNumbers().CIRCLE_COUNT_LADDER);
    EXPECT_GT(blowsAt(0.8f), RingNumbers().CIRCLE_COUNT_LADDER);
}

// Each row of arrows makes the hold longer.
TEST(Ring, AHoldDoesNotLastForEver) {
    auto lasts = [](int framesAnArrow) {
        QTEMatch hold = QTEMatch::OfSubmission(false);
        int frame = 0;
        for (; !hold.IsOver() && frame < 3600; ++frame) {
            if (frame % framesAnArrow == 0) hold.Swipe(hold.Wanted());
            hold.Step(1.0f / 60);
        }
        return frame / 60;
    };
    int slow = lasts(60), quick = lasts(18);
    EXPECT_LT(slow, quick);
    EXPECT_LT(quick, 40);
}

// No row appears that nobody could finish in time.
TEST(Ring, EachRowOfArrowsLeavesEnoughTime) {
    for (bool isPlayerHeld : {false, true})
        for (int framesAnArrow : {9, 14, 25}) {
            QTEMatch hold = QTEMatch::OfSubmission(isPlayerHeld);
            int stands = 0, shortest = 99, rows = -1;
            for (int frame = 1; !hold.IsOver(); ++frame) {
                if (frame % framesAnArrow == 0) hold.Swipe(hold.Wanted());
                bool isNew = std::exchange(rows, hold.Rows()) != hold.Rows();
                if (isNew) stands = 0;
                hold.Step(1.0f / 60);
                stands += !hold.Row().empty();
                if (hold.IsOver() && stands > 0) shortest = stands;
            }
            EXPECT_GE(shortest, 40) << framesAnArrow;
            EXPECT_TRUE(hold.Row().empty());
        }
}

// The robot gives up even if the card has no hold that makes robots give up.
TEST(Ring, ARobotWithoutHealthGivesUpAfterASpecialMove) {
    TwoInTheRing ring(eMatchType::SUBMISSION);
    ring.SetHealth(ring.Their(), 0.02f);
    ring.Hold();
    ASSERT_FALSE(ring.Exchange().HeldWith().IsSubmission());
    EXPECT_TRUE(ring.Until([&] { return ring.fight.HasEnded(); }, 30));
    EXPECT_TRUE(ring.fight.PlayerWon());
    EXPECT_EQ(ring.My().tally.cards, 1);
}

// A tap at the right moment makes a twist hurt the opponent more. If the player's robot is held, it makes the twist
// hurt less.
TEST(Ring, SomeHoldsHurtTwistByTwist) {
    auto healthAfter = [](bool isPlayers, bool taps) {
        Random::Game.Seed(3);
        TwoInTheRing ring(eMatchType::SUBMISSION);
        ControlsScript &holder = isPlayers ? ring.My() : ring.Their(), &held = holder.Other();
        for (ControlsScript* robot : {&holder, &held})
            robot->Robot().m_CharacterDetailsRef->m_characterColors = eCharacterColors::UNDERGROUND;
        holder.SetOpponent(held);
        holder.Energy().fillEnergy();
        holder.Press(eButton::MOVE_2);
        EXPECT_TRUE(ring.Until([&] { return holder.Role() == eRingRole::Pinning; }, 5));
        bool hasEnded = ring.Until(
            [&] {
                auto* rings = ring.Exchange().GameAs<QTECircle>();
                bool isDue = !rings || std::abs(rings->Radius() - rings->Target()) < 0.01f;
                if (taps && isDue) ring.Exchange().Tap();
                return holder.IsFree();
            },
            40);
        EXPECT_TRUE(hasEnded);
        return held.Health();
    };
    for (bool isPlayers : {true, false}) {
        float idle = healthAfter(isPlayers, false), busy = healthAfter(isPlayers, true);
        EXPECT_LT(idle, 1);
        EXPECT_EQ(busy < idle, isPlayers) << busy << " " << idle;
    }
}

static PanelGameInput* ShowHands() {
    auto* hands = Layout::Create<PanelGameInput>("03_UI_Assets/Prefabs/Game/PanelGameInput", &UIRoot::Get().Object());
    hands->Initialize(true);
    hands->Enable(true);
    Destroy(hands->Object().GetInChildren<PanelGameRingLesson>(true));  // a lesson would slow the fight down
    return hands;
}

// One finger guards while another one strikes.
TEST(Ring, OnlyTheFingerThatHoldsTheGuardLowersIt) {
    TwoInTheRing ring;
    PanelGameInput* hands = ShowHands();
    auto guards = [&] { return ring.My().Role() == eRingRole::Guarding; };
    ring.Run(0.5f);
    UITouch::Down(1, {-800, 0});
    EXPECT_TRUE(ring.Until(guards));
    UITouch::Down(2, {100, 100});
    ring.Run(0.05f);
    UITouch::Up(2, {100, 100});
    ring.Run(1);
    UITouch::Up(1, {-800, 0});
    ring.Run(1);
    EXPECT_FALSE(guards());
    Destroy(&hands->Object());
}

// Between the blow that fills the ladder and the climb no key has an effect, so the screen asks for none.
TEST(Ring, NoKeyIsLitJustBeforeTheClimb) {
    TwoInTheRing ring(eMatchType::LADDER);
    PanelGameInput* hands = ShowHands();
    ring.SetHealth(ring.Their(), 0);
    ring.My().Energy().fillEnergy();
    auto read = [&] { return hands->Object().FindChild("labelAnswer")->Get<UILabel>()->Text(); };
    ring.Run(0.1f);
    EXPECT_EQ(read(), ControlText("k_RING_TO_LADDER"));
    ring.My().Press(eButton::TAP);
    ASSERT_TRUE(ring.Until([&] { return ring.My().Role() == eRingRole::Striking; }));
    RingMatch::Current()->FillLadder(10, false);
    ring.Run(0.05f);
    EXPECT_FALSE(ring.Exchange().IsOn());
    EXPECT_EQ(read(), Localize("k_RING_CLIMB"));
    for (auto* card : hands->Object().GetAllInChildren<PanelGameSpecialObject>())
        EXPECT_FALSE(card->Object().FindChild("spriteGlow")->IsActive());
    Destroy(&hands->Object());
}

// The advice is to strike, and then to throw the opponent out. After the blow it is only half done.
TEST(Ring, TheAdviceToThrowTheOpponentOutStaysAfterTheBlow) {
    TwoInTheRing ring(eMatchType::MELEE);
    PanelGameInput* hands = ShowHands();
    ring.SetHealth(ring.Their(), 0.1f);
    ring.My().Energy().fillEnergy();
    auto isRead = [words = hands->Object().FindChild("objAnswer"), text = hands->Object().FindChild("labelAnswer")] {
        return words->IsActive() && text->Get<UILabel>()->Text() == ControlText("k_RING_WEAK_OUT");
    };
    ring.Run(0.1f);
    EXPECT_TRUE(isRead());
    ring.My().Press(eButton::TAP);
    ASSERT_TRUE(ring.Until([&] { return ring.Their().Role() == eRingRole::Reeling; }));
    ring.Run(0.05f);
    EXPECT_TRUE(isRead());
    Destroy(&hands->Object());
}

// The card is announced even to a player who is just being hit, because there is still time to guard.
TEST(Ring, ACardOfTheAIIsAnnouncedInTime) {
    for (bool isHit : {false, true}) {
        TwoInTheRing ring;
        struct : engine::Tracked {
        } listener;
        std::string said;
        double saidAt = 0;
        PanelGameNotificationEvents::OnWordEvent.Add(
            &listener, [&](int, const std::string& word, bool) { said += word, saidAt = engine::Time::Now(); });
        ring.Their().Energy().fillEnergy();
        ring.Their().ShowBlowsFor(0.4f);
        if (isHit) ring.Their().Press(eButton::TAP);
        ASSERT_TRUE(!isHit || ring.Until([&] { return ring.My().Role() == eRingRole::Reeling; }));
        ring.Their().Press(eButton::MOVE_3);
        ASSERT_TRUE(ring.Until([&] { return ring.My().Role() == eRingRole::Held; }));
        EXPECT_EQ(said, Localize("k_INGAME_GUARD_IT")) << isHit;
        EXPECT_GT(engine::Time::Now() - saidAt, 0.37) << isHit << ": time to read it";
    }
}

TEST(Ring, ABlowStopsAChargeAsLongAsTheScreenWarnsOfIt) {
    int tried = 0;
    for (bool stands = true; stands; ++tried) {
        TwoInTheRing ring;
        struct : engine::Tracked {
        } listener;
        bool isTold = false;
        PanelGameNotificationEvents::OnWordEvent.Add(&listener, [&](int, const std::string& word, bool) {
            isTold = word.starts_with(Localize("k_RING_CHARGE"));
        });
        PanelGameNotificationEvents::OnWordOverEvent.Add(&listener, [&](int) { isTold = false; });
        ring.Their().Press(eButton::CHARGE);
        ASSERT_TRUE(ring.Until([&] { return isTold; }, 1));
        for (int left = tried; left > 0; --left) ring.fight.Step();
        if (stands = isTold; !stands) break;
        ring.My().Press(eButton::TAP);
        ring.Run(1);
        EXPECT_EQ(ring.My().tally.stops, 1) << tried << " frames later";
    }
    EXPECT_GE(tried, 20) << "frames to read it and to act";
}

// A blow that has already begun when the other robot charges is no answer to the charge.
TEST(Ring, OnlyABlowThatAnswersAChargeDoesMoreDamage) {
    auto damage = [](eButton theirs, int framesLater) {  // of a blow that begins so many frames after their move
        TwoInTheRing ring;
        for (int frame = -10; frame < 60; ++frame) {
            if (frame == 0) ring.Their().Press(theirs);
            if (frame == framesLater) ring.My().Press(eButton::TAP);
            ring.fight.Step();
        }
        EXPECT_EQ(ring.My().tally.stops, theirs == eButton::CHARGE) << framesLater;
        return 1 - ring.Their().Health();
    };
    const float usual = damage(eButton::MAX, 0);
    EXPECT_NEAR(damage(eButton::CHARGE, -5), usual, 1e-4f);
    EXPECT_NEAR(damage(eButton::CHARGE, 5), usual, 1e-4f);
    EXPECT_GT(damage(eButton::CHARGE, 12), 2 * usual);
}

TEST(Ring, ATapCountsWhileTheShrinkingCircleTouchesItsMark) {
    TwoInTheRing ring(eMatchType::LADDER);
    PanelGameInput* hands = ShowHands();
    ring.SetHealth(ring.Their(), 0.9f);
    RingMatch::Current()->FillLadder(10, false);
    ASSERT_TRUE(ring.Until([&] { return ring.Exchange().GameAs<QTECircle>(); }));
    auto edge = [&](const char* sprite, float ofPicture) {
        return hands->Object().FindChild(sprite)->Get<UISprite>()->Size().x * ofPicture / 220;
    };
    int touching = 0, frames = 0;
    for (const QTECircle* rings; (rings = ring.Exchange().GameAs<QTECircle>()) && !rings->IsOver(); ++frames) {
        ring.Run(1.0f / 60);
        if (rings->IsResting()) continue;
        bool touches =
            edge("meshCircle", 101) <= edge("meshTarget", 109) && edge("meshCircle", 109) >= edge("meshTarget", 82);
        float beside = std::abs(rings->Radius() - rings->Target()) - QTECircle::Threshold();
        bool isClear = std::abs(beside) > rings->Speed() / 50;
        EXPECT_TRUE(touches == (beside < 0) || !isClear) << rings->Radius();
        touching += touches;
    }
    EXPECT_GE(touching, 6) << "of " << frames;
    Destroy(&hands->Object());
}

// The player taps for more damage during a special move. The last taps come after it, and must not count as a try to
// pin.
TEST(Ring, TapsForASpecialMoveDoNotCountForThePin) {
    TwoInTheRing ring;
    PanelGameInput* hands = ShowHands();
    ring.SetHealth(ring.Their(), 0.2f);
    ring.My().Energy().fillEnergy();
    ring.My().Press(eButton::MOVE_3);
    auto tap = [&] {
        for (bool down : {true, false}) engine::Input::FeedKey(engine::Key::Space, down), ring.Run(4.0f / 60);
    };
    auto mark = [&] { return ring.Exchange().GameAs<QTEMeter>(); };
    for (int left = 150; left-- && !mark();) tap();
    ASSERT_TRUE(ring.Exchange().IsPinning());
    for (int left = 5; left--;) tap();
    EXPECT_TRUE(mark() && !mark()->IsOver());
    Destroy(&hands->Object());
}

// The player presses the guard key while still tapping for more damage, and holds it.
TEST(Ring, AGuardKeyHeldDuringASpecialMoveRaisesTheGuardAfterIt) {
    TwoInTheRing ring;
    PanelGameInput* hands = ShowHands();
    ring.My().Energy().fillEnergy();
    ring.My().Press(eButton::MOVE_3);
    ASSERT_TRUE(ring.Until([] { return QTEventManager::IsActive(); }, 20));
    engine::Input::FeedKey(engine::Key::L, true);
    EXPECT_TRUE(ring.Until([&] { return ring.My().Role() == eRingRole::Guarding; }, 20));
    engine::Input::FeedKey(engine::Key::L, false);
    Destroy(&hands->Object());
}

// The circles on the screen get faster, but never so fast that only luck would meet them.
TEST(Ring, EachCircleOfAClimbTouchesItsMarkLongEnoughToTap) {
    QTECircle rings = QTECircle::OfLadder(1);
    for (int frames = 0; !rings.IsOver();) {
        rings.Step(1.0f / 60);
        bool isMet = !rings.IsResting() && std::abs(rings.Radius() - rings.Target()) <= QTECircle::Threshold();
        if (isMet) ++frames;
        else if (frames > 0) ADD_FAILURE() << "only for " << frames << " frames, after " << rings.Hits();
        if (frames == 4) rings.Tap(), frames = 0;
    }
    EXPECT_TRUE(rings.IsDone());
}

// To the eye, two circles meet a little before they really do.
TEST(Ring, ATapCountsJustBeforeTheCircleTouchesItsMark) {
    for (auto [framesBefore, isMet] : {std::pair{2, true}, {6, false}}) {
        QTECircle rings = QTECircle::OfLadder(1);
        float touchesAt = rings.Target() + QTECircle::Threshold() + framesBefore * rings.Speed() / 60;
        while (rings.Radius() > touchesAt) rings.Step(1.0f / 600);
        rings.Tap();
        EXPECT_EQ(rings.Hits() > 0, isMet) << framesBefore;
    }
}

TEST(Ring, TheFirstCircleToTapWaitsUntilThePlayerStopsHammering) {
    QTECircle rings(QTEGame::EventType::LADDER_OFFENSE);
    auto wait = [&](float seconds, bool taps) {
        for (int frame = 0; frame < int(seconds * 60); ++frame) {
            rings.Step(1.0f / 60);
            if (taps && frame % 9 == 0) rings.Tap();
        }
    };
    wait(1.8f, true);
    EXPECT_TRUE(rings.IsResting() && !rings.IsOver());
    wait(0.7f, false);
    EXPECT_FALSE(rings.IsResting() || rings.IsOver());
}

// The key arrives in the frame after that picture.
TEST(Ring, ATapCountsForThePictureThatThePlayerSaw) {
    for (int late : {1, 2}) {
        QTECircle rings(QTEGame::EventType::LADDER_OFFENSE);
        while (!rings.IsPast()) rings.Step(1.0f / 60);  // the circle wasn't past its mark in the frame before
        for (int more = 1; more < late; ++more) rings.Step(1.0f / 60);
        rings.Tap();
        EXPECT_EQ(rings.Hits(), late == 1);
        EXPECT_NE(rings.IsOver(), late == 1);

        QTEMeter bar = QTEMeter::OfDamageBar(1, 0, false);
        auto isPerfect = [&] { return bar.Marker() < bar.Zone() + bar.ZoneSize() / 2; };
        while (isPerfect()) bar.Step(1.0f / 60);
        for (int more = 1; more < late; ++more) bar.Step(1.0f / 60);
        bar.Tap();
        EXPECT_EQ(bar.Result() == QTEGame::EventResult::CRITICAL, late == 1);
    }
}

TEST(Ring, APayableCardStaysLitWhileTheOpponentIsDown) {
    TwoInTheRing ring(eMatchType::MELEE);
    const Card& card = *ring.My().CardOf(eButton::MOVE_3);
    ring.SetHealth(ring.Their(), 0.3f);
    ring.My().Energy().SetEnergy(card.m_cost + 0.1f);
    ring.Their().StandUp(0.9f);
    ring.Run(1.8f);
    EXPECT_TRUE(ring.My().CanPay(card));
    ASSERT_TRUE(ring.Until([&] { return !ring.Their().StandsFirm(); }, 3));
    EXPECT_TRUE(ring.Until([&] { return !ring.My().CanPay(card); }, 6)) << "energy runs dry in a melee";
}

// In each kind of match, every key on the screen works for a robot that is free and can pay. While it holds the
// opponent, no card is lit.
TEST(Ring, EveryKeyOnTheScreenWorks) {
    using enum eMatchType;
    for (eMatchType match : {ELIMINATION, SUBMISSION, MELEE, SPECIAL_8, LADDER, SPECIAL_9}) {
        std::size_t tried = 0, shown = 1;
        for (; tried < shown; ++tried) {
            TwoInTheRing ring(match);
            PanelGameInput* hands = ShowHands();
            ring.My().Energy().fillEnergy();
            ring.Run(0.1f);
            std::vector<KeyCap*> caps = hands->Object().GetAllInChildren<KeyCap>();
            shown = caps.size();
            std::string letter = caps[tried]->Object().FindChild("labelKey")->Get<UILabel>()->Text();
            auto key = ParseEnum<engine::Key>(letter);
            engine::Input::FeedKey(key, true);
            EXPECT_TRUE(ring.Until([&] { return ring.My().Role() != eRingRole::Free; }, 0.5f))
                << NameOf(match) << " " << letter;
            engine::Input::FeedKey(key, false);
            bool isHolding = ring.Until([&] { return ring.My().Role() == eRingRole::Holding; }, 1);
            ring.My().Energy().fillEnergy();
            ring.Run(0.05f);
            for (auto* card : hands->Object().GetAllInChildren<PanelGameSpecialObject>())
                EXPECT_FALSE(isHolding && card->Object().FindChild("spriteGlow")->IsActive());
            Destroy(&hands->Object());
        }
        EXPECT_EQ(shown, 8u);
    }
}

TEST(Ring, TapsJustAfterASpecialMoveDoNothing) {
    TwoInTheRing ring;
    PanelGameInput* hands = ShowHands();
    auto tap = [&] {
        ring.My().Energy().fillEnergy();
        engine::Input::FeedKey(engine::Key::Space, true), engine::Input::FeedKey(engine::Key::Space, false);
        ring.Run(0.1f);
        return ring.My().IsAsked() || ring.My().Role() == eRingRole::Gripping;
    };
    ring.Hold();
    ASSERT_TRUE(ring.Until([] { return QTEventManager::IsActive(); }));
    for (int left = 200; left > 0 && !ring.My().IsFree(); --left) EXPECT_FALSE(tap());
    ASSERT_TRUE(ring.My().IsFree());
    for (int i = 0; i < 3; ++i) EXPECT_FALSE(tap());
    ring.Run(0.3f);
    EXPECT_TRUE(tap()) << "this press counts for the fight again";
    Destroy(&hands->Object());
}

// The player goes on with the arrows of a hold for a little longer than it lasts.
TEST(Ring, ArrowKeysJustAfterAHoldDoNotMoveTheRobot) {
    TwoInTheRing ring(eMatchType::SUBMISSION);
    PanelGameInput* hands = ShowHands();
    ring.My().Energy().fillEnergy();
    ring.My().Press(eButton::MOVE_2);
    ASSERT_TRUE(ring.Until([&] { return ring.Exchange().GameAs<QTEMatch>(); }));
    auto press = [&] {
        engine::Input::FeedKey(engine::Key::A, true), engine::Input::FeedKey(engine::Key::A, false);
        ring.Run(0.1f);
        return ring.My().Role() == eRingRole::Dodging;
    };
    for (int left = 200; left > 0 && !ring.My().IsFree(); --left) EXPECT_FALSE(press());
    ASSERT_TRUE(ring.My().IsFree());
    for (int i = 0; i < 3; ++i) EXPECT_FALSE(press());
    ring.Run(0.3f);
    EXPECT_TRUE(press()) << "this press counts for the fight again";
    Destroy(&hands->Object());
}

// The guard key and the heavy key are pressed or released during a pause, a blow and a special move.
TEST(Ring, KeysHeldDuringAPauseOrASpecialMoveWorkAfterIt) {
    TwoInTheRing ring;
    PanelGameInput* hands = ShowHands();
    auto press = [&](bool down) {
        engine::Input::FeedKey(engine::Key::L, down);
        ring.Run(0.2f);
    };
    press(true);
    EXPECT_EQ(ring.My().Role(), eRingRole::Guarding);
    GameStateMachine::SetPauseStateActive(true);
    ring.Run(0.1f);
    press(false);
    GameStateMachine::SetPauseStateActive(false);
    ring.Run(0.2f);
    EXPECT_EQ(ring.My().Role(), eRingRole::Free);
    GameStateMachine::SetPauseStateActive(true);
    ring.Run(0.1f);
    press(true);
    GameStateMachine::SetPauseStateActive(false);
    ring.Run(0.2f);
    EXPECT_EQ(ring.My().Role(), eRingRole::Guarding) << "the key is still down";
    press(false);
    ring.Run(0.5f);

    for (bool isFloored : {false, true}) {
        if (isFloored) ring.Their().StandUp(1);
        else ring.My().Press(eButton::TAP);
        ring.Run(0.1f);
        engine::Input::FeedKey(engine::Key::K, true);
        if (isFloored) ring.Run(0.5f), ring.Their().StandUp(1);  // longer than a press would wait
        EXPECT_TRUE(ring.Until([&] { return ring.My().IsWindingUp(); }, 2))
            << "a held heavy key charges as soon as the robot is free";
        ring.Run(0.1f);
        engine::Input::FeedKey(engine::Key::K, false);
        ASSERT_TRUE(ring.Until([&] { return ring.My().IsFree() && ring.Their().IsFree(); }));
        ring.Run(1);
        EXPECT_EQ(ring.My().tally.charges, 1 + isFloored);
    }

    ring.Hold();
    press(true);
    ASSERT_TRUE(ring.Until([] { return QTEventManager::IsActive(); }));
    EXPECT_TRUE(InputBuffer::bIsSwipeEnable);
    press(false);
    ASSERT_TRUE(ring.Until([&] { return ring.My().IsFree(); }));
    ring.Run(0.2f);
    EXPECT_EQ(ring.My().Role(), eRingRole::Free);
    Destroy(&hands->Object());
}

// Only later is it known whether the key press becomes a blow or a charge.
TEST(Ring, TheHeavyKeyDrawsTheArmBackAtOnce) {
    for (bool isHeld : {true, false}) {
        TwoInTheRing ring;
        PanelGameInput* hands = ShowHands();
        auto* body = ring.My().Robot().Object().Add<RobotBody>("k7r");
        auto hand = [&] { return body->Joint(RobotSkeleton::RHand)->transform.Position(); };
        ring.Run(1);
        glm::vec3 before = hand();
        engine::Input::FeedKey(engine::Key::K, true);
        ring.Run(0.1f);
        EXPECT_GT(glm::distance(hand(), before), 0.08f);  // more than the robot moves while it waits
        if (isHeld) ring.Run(0.1f);
        engine::Input::FeedKey(engine::Key::K, false);
        float moved = 0;  // longest way in a frame; a movement that starts again would jump
        for (int frame = 0; frame < 20; ++frame) {
            glm::vec3 last = hand();
            ring.fight.Step();
            moved = std::max(moved, glm::distance(hand(), last));
        }
        EXPECT_TRUE(moved < 0.15f || !isHeld) << moved;
        ring.Run(0.6f);
        EXPECT_EQ(ring.My().tally.charges, isHeld);
        EXPECT_EQ(ring.My().tally.strikes, !isHeld);
        Destroy(&hands->Object());
    }
}

// The last press counts, even if an earlier key is still held.
TEST(Ring, ABlowReplacesAChargeThatHasNotBegun) {
    using engine::Key;
    TwoInTheRing ring;
    PanelGameInput* hands = ShowHands();
    engine::Input::FeedKey(Key::K, true);
    ring.Run(0.1f);
    engine::Input::FeedKey(Key::J, true);
    ring.Run(0.5f);
    for (Key key : {Key::J, Key::K}) engine::Input::FeedKey(key, false);
    ring.Run(0.5f);
    EXPECT_EQ(ring.My().tally.strikes, 1);
    EXPECT_EQ(ring.My().tally.charges, 0);
    Destroy(&hands->Object());
}

// A player who sees a blow coming during a charge can guard against it until it lands.
TEST(Ring, AChargeCanBeTakenBackToGuardAgainstABlow) {
    using engine::Key;
    for (float left : {0.2f, 0.03f}) {
        TwoInTheRing ring;
        PanelGameInput* hands = ShowHands();
        engine::Input::FeedKey(Key::K, true);
        ASSERT_TRUE(ring.Until([&] { return ring.My().IsWindingUp(); }, 1));
        ring.Their().Press(eButton::TAP);
        ASSERT_TRUE(ring.Until([&] { return ring.Their().IsAttacking() && ring.Their().LandsIn() < left; }, 1));
        ASSERT_TRUE(ring.My().IsWindingUp());
        engine::Input::FeedKey(Key::L, true);
        ASSERT_TRUE(ring.Until([&] { return ring.Their().LandsIn() < 0; }, 1));
        EXPECT_TRUE(ring.My().HasJustGuarded());
        ring.Run(1);
        EXPECT_EQ(ring.My().Role(), eRingRole::Guarding) << "the heavy key is still down, but no longer counts";
        EXPECT_EQ(ring.My().tally.charges, 1);
        for (Key key : {Key::K, Key::L}) engine::Input::FeedKey(key, false);
        Destroy(&hands->Object());
    }
}

TEST(Ring, AChargeCanBeTakenBackUntilItLands) {
    using engine::Key;
    TwoInTheRing ring;
    PanelGameInput* hands = ShowHands();
    engine::Input::FeedKey(Key::K, true);
    ASSERT_TRUE(ring.Until([&] { return ring.My().IsWindingUp(); }, 1));
    ASSERT_TRUE(ring.Until([&] { return !ring.My().IsWindingUp() && ring.My().LandsIn() < 0.08f; }, 1));
    engine::Input::FeedKey(Key::L, true);
    ring.Run(0.3f);
    EXPECT_FALSE(ring.Exchange().IsOn());
    EXPECT_EQ(ring.My().Role(), eRingRole::Guarding);
    for (Key key : {Key::K, Key::L}) engine::Input::FeedKey(key, false);
    Destroy(&hands->Object());
}

// The time counts from the press of the key.
TEST(Ring, ChargesOfThePlayerAndTheAITakeEquallyLong) {
    int frames[2]{};
    for (bool isPlayers : {true, false}) {
        TwoInTheRing ring;
        PanelGameInput* hands = ShowHands();
        if (isPlayers) engine::Input::FeedKey(engine::Key::K, true);
        else ring.Their().Press(eButton::CHARGE);
        EXPECT_TRUE(ring.Until([&] { return ++frames[isPlayers], ring.Exchange().IsOn(); }, 2));
        engine::Input::FeedKey(engine::Key::K, false);
        Destroy(&hands->Object());
    }
    EXPECT_NEAR(frames[0], frames[1], 1);
}

// A player who hammers the key while being counted out doesn't waste the last chance. At the count of two, the screen
// announces that chance.
TEST(Ring, APlayerWhoIsCountedOutHasALastChance) {
    TwoInTheRing ring;
    ring.SetHealth(ring.My(), 0.01f);
    ring.Their().Energy().fillEnergy();
    ring.Their().Press(eButton::MOVE_3);
    ASSERT_TRUE(ring.Until([&] {
        ring.Exchange().Tap();
        return ring.Exchange().IsLastChance();
    }));
    EXPECT_EQ(ring.Exchange().Count(), 2);
    ring.Exchange().Tap();
    const QTEMeter* meter = nullptr;
    ASSERT_TRUE(ring.Until([&] {
        meter = ring.Exchange().GameAs<QTEMeter>();
        return meter && meter->Marker() >= meter->Zone();
    }));
    ring.Exchange().Tap();
    EXPECT_TRUE(ring.Until([&] { return ring.My().IsFree(); }, 5));
    EXPECT_FALSE(RingMatch::Current()->IsDecided());
}

// The rule doesn't apply in versus, where each map has only one fight.
TEST(Ring, TheLastOpponentOfAMapHasALastChance) {
    for (auto [mode, isLast, chances] : {std::tuple(eGameMode::STORY_MODE, true, 1),
                                         {eGameMode::STORY_MODE, false, 0},
                                         {eGameMode::PVP_EVENT, true, 0}}) {
        FightSetup setup = SetupOf(eMatchType::ELIMINATION);
        setup.mode = mode, setup.isLastNode = isLast;
        TwoInTheRing ring(setup);
        EXPECT_EQ(ring.Their().LastChanceNum(), chances) << NameOf(mode);
    }
}

// A team mate comes in for a robot that asks for it, and for one that is beaten. The match ends with the last robot.
TEST(Ring, ATeamMateReplacesARobotThatAsksForItOrIsBeaten) {
    TwoInTheRing ring(eMatchType::ELIMINATION, 2);
    ZELTTagManager& teams = Fight::Current().teams;
    ring.My().Press(eButton::TAG);
    ring.Run(3);
    EXPECT_EQ(teams.GetActivePlayerIndex(), 0) << "a change costs energy";
    ring.My().Energy().fillEnergy();
    ring.My().Press(eButton::BLOCK);
    ASSERT_TRUE(ring.Until([&] { return ring.My().Role() == eRingRole::Guarding; }, 1))
        << "a robot can leave from its guard";
    ring.My().Press(eButton::TAG);
    ASSERT_TRUE(ring.Until([&] { return teams.GetActivePlayerIndex() == 1 && ring.My().IsFree(); }, 3));
    EXPECT_GT(ring.My().Energy().Value(), 5) << "the energy belongs to the team";
    EXPECT_TRUE(ring.Until([&] { return ring.My().Role() == eRingRole::Guarding; }, 1)) << "the key is still down";
    ring.My().Release(eButton::BLOCK);

    for (int beaten = 0; beaten < 2; ++beaten) {
        ring.Run(2);
        Destroy(ring.Their().Get<BrakkaRandomAI>());
        ring.Their().Release(eButton::BLOCK);
        ring.SetHealth(ring.Their(), 0.01f);
        ASSERT_TRUE(ring.Until([&] {
            ring.My().Energy().fillEnergy();
            ring.My().Press(eButton::MOVE_3);
            return ring.Exchange().IsPinning();
        }));
        EXPECT_TRUE(ring.Until([&] { return !ring.Exchange().IsPinning() || ring.fight.HasEnded(); }, 20));
        EXPECT_EQ(teams.GetActiveOpponentIndex(), 1);
    }
    EXPECT_TRUE(ring.Until([&] { return ring.fight.HasEnded(); }, 20));
    EXPECT_TRUE(ring.fight.PlayerWon());
}

// In a ladder match no robot falls at zero health, so its team can still change it.
TEST(Ring, InALadderMatchARobotWithoutHealthCanStillBeReplaced) {
    TwoInTheRing ring(eMatchType::LADDER, 2);
    ZELTTagManager& teams = Fight::Current().teams;
    for (int i : {0, 1}) teams.OpponentTagTeam()->GetPlayerAtIndex(i)->m_HealthManager->SetCurrentHealth(0);
    ring.SetHealth(ring.My(), 0);
    ring.My().Energy().fillEnergy();
    ring.My().Press(eButton::TAG);
    EXPECT_TRUE(ring.Until([&] { return teams.GetActivePlayerIndex() == 1 && ring.My().IsFree(); }, 5));
    RingMatch::Current()->FillLadder(10, false);
    EXPECT_TRUE(ring.Until([&] { return ring.Exchange().GameAs<QTECircle>(); })) << "the fight goes on";
}

// This also holds if the press of a card waits meanwhile, or if a robot without health draws its arm back.
TEST(Ring, EveryChangeOfRobotsIsCompleted) {
    for (bool isBeaten : {false, true}) {
        TwoInTheRing ring(eMatchType::LADDER, 2);
        RingMatch& match = *RingMatch::Current();
        const ZELTTagManager& teams = Fight::Current().teams;
        ring.My().Press(eButton::TAP);
        ASSERT_TRUE(ring.Until([&] { return ring.My().Role() == eRingRole::Striking; }, 1));
        ring.My().Energy().fillEnergy(), ring.Their().Energy().fillEnergy();
        ring.My().Press(eButton::MOVE_3), ring.Their().Press(eButton::TAG);
        ASSERT_TRUE(ring.Until([&] { return match.IsChanging(); }, 1));
        for (int i : {0, 1})
            if (isBeaten) teams.PlayerTagTeam()->GetPlayerAtIndex(i)->m_HealthManager->SetCurrentHealth(0);
        EXPECT_TRUE(ring.Until([&] {
            ring.My().DrawBack(isBeaten);
            return !match.IsChanging();
        }));
        EXPECT_EQ(teams.GetActiveOpponentIndex(), 1);
        EXPECT_EQ(ring.My().tally.cards, 0) << "the press was meant for the robot that has left";
        ring.Run(1);
        EXPECT_EQ(GameStateMachine::State, ZELTGameState::Fight_With_AI) << "nobody has won";
    }
}

// Here the ladder is up at the moment of the change. The team mate comes in before the climb begins.
TEST(Ring, NobodyClimbsWhileRobotsChange) {
    TwoInTheRing ring(eMatchType::LADDER, 2);
    ring.My().Energy().fillEnergy();
    ring.My().Press(eButton::TAG);
    RingMatch::Current()->FillLadder(10, false);
    ring.fight.Step();
    EXPECT_TRUE(RingMatch::Current()->IsChanging());
    EXPECT_FALSE(ring.Exchange().IsOn());
    EXPECT_TRUE(ring.Until([&] { return ring.Exchange().Game(); }));
    EXPECT_EQ(Fight::Current().teams.GetActivePlayerIndex(), 1);
}

// The ability starts as the robot's strongest move begins, or when the move has landed.
TEST(Ring, ASignatureMoveStartsItsAbility) {
    constexpr auto name = eCharacterAbility::CRITICAL_ALL;
    for (bool isAtStart : {true, false}) {
        TwoInTheRing ring;
        auto ability = ring.Give(ring.My(), name);
        ability->SetDynamicProbability();
        Contender& robot = *ring.My().Robot().m_ContenderRef;
        robot.m_MyAbilities.clear();  // so that nothing else starts the ability
        auto atSuccess = ring.Give(ring.My(), eCharacterAbility::DAMAGE);
        atSuccess->SetDynamicProbability();
        robot.m_MySigMoveAbilities[name] = ability;
        robot.robot->m_SigMoveAbility1.abilityName = name, robot.robot->m_SigMoveAbility1.triggerAtStart = isAtStart;
        ring.My().Energy().fillEnergy();
        ring.My().Press(eButton::MOVE_1);
        ASSERT_TRUE(ring.Until([&] { return ring.My().Role() == eRingRole::Performing; }));
        ring.Run(0.1f);
        EXPECT_EQ(ability->IsActive(), isAtStart);
        atSuccess->m_eTriggerType = eAbilityTriggerType::ALL;
        ASSERT_TRUE(ring.Until([&] { return ring.My().Role() != eRingRole::Performing; }, 20));
        EXPECT_TRUE(ability->IsActive());
        EXPECT_TRUE(atSuccess->IsActive());
    }
}

TEST(Ring, AbilitiesOfASpecialMoveStartAfterThePin) {
    TwoInTheRing ring;
    auto ability = ring.Give(ring.My(), eCharacterAbility::DAMAGE);
    ability->SetDynamicProbability();
    ability->m_eTriggerType = eAbilityTriggerType::SPECIAL_SUCCESS;
    auto ofWeak = ring.Give(ring.Their(),
                            eCharacterAbility::DAMAGE);  // starts at low health, but must wait for the end of the pin
    ofWeak->SetDynamicProbability();
    ofWeak->m_eTriggerType = eAbilityTriggerType::LOW_HEALTH;
    ring.SetHealth(ring.Their(), 0.25f);
    ring.My().Energy().fillEnergy();
    ring.My().Press(eButton::MOVE_3);
    ASSERT_TRUE(ring.Until([&] { return ring.Exchange().IsPinning(); }, 20));
    EXPECT_FALSE(ability->IsActive());
    EXPECT_FALSE(ofWeak->IsActive());
    ASSERT_TRUE(ring.Until([&] { return !ring.Exchange().IsPinning(); }, 20));
    EXPECT_TRUE(ability->IsActive());
    EXPECT_TRUE(ofWeak->IsActive());
}

TEST(Ring, AbilitiesOfAKickFromTheLadderStartAfterTheFall) {
    TwoInTheRing ring(eMatchType::LADDER);
    auto ability = ring.Give(ring.Their(), eCharacterAbility::DAMAGE);
    ability->SetDynamicProbability();
    ability->m_eTriggerType = eAbilityTriggerType::LOW_HEALTH;
    ring.SetHealth(ring.Their(), 0.2f);
    RingMatch::Current()->FillLadder(10, false);
    ASSERT_TRUE(ring.Until([&] { return ring.Exchange().GameAs<QTECircle>(); }));
    const float health = ring.Their().Health();
    ASSERT_TRUE(ring.Until([&] {
        auto* rings = ring.Exchange().GameAs<QTECircle>();
        if (rings && rings->Hits() == 0 && std::abs(rings->Radius() - rings->Target()) < 0.01f) ring.Exchange().Tap();
        return ring.Their().Health() < health;
    }));
    EXPECT_FALSE(ability->IsActive());
    ASSERT_TRUE(ring.Until([&] { return !ring.Exchange().IsOn(); }, 60));
    EXPECT_TRUE(ability->IsActive());
}

TEST(Ring, AbilitiesOfARobotThatAnswersAHoldStartAfterItsMove) {
    TwoInTheRing ring;
    auto ability = ring.Give(ring.Their(), eCharacterAbility::DAMAGE);
    ability->SetDynamicProbability();
    ability->m_eTriggerType = eAbilityTriggerType::REVERSE_SUCCESS;
    ring.Their().Energy().fillEnergy();
    ring.Hold();
    ASSERT_TRUE(ring.Until([&] { return ring.Exchange().IsAsking(); }, 4));
    ring.Run(0.3f);
    ring.Their().Press(eButton::MOVE_3);
    ASSERT_TRUE(ring.Until([&] { return ring.Their().Role() == eRingRole::Performing; }));
    EXPECT_FALSE(ability->IsActive());
    ASSERT_TRUE(ring.Until([&] { return ring.Their().IsFree(); }, 20));
    EXPECT_TRUE(ability->IsActive());
}

TEST(Ring, AHoldThatBeatsARobotStartsTheAbilitiesOfASpecialMove) {
    TwoInTheRing ring(eMatchType::SUBMISSION, 2);
    auto ability = ring.Give(ring.My(), eCharacterAbility::DAMAGE);
    ability->SetDynamicProbability();
    ability->m_eTriggerType = eAbilityTriggerType::SPECIAL_SUCCESS;
    ring.My().Energy().fillEnergy();
    ring.My().Press(eButton::MOVE_2);
    ASSERT_TRUE(ring.Until([&] { return ring.My().Role() == eRingRole::Pinning; }, 5));
    ring.SetHealth(ring.Their(), 0.001f);
    EXPECT_TRUE(ring.Until([&] { return Fight::Current().teams.GetActiveOpponentIndex() == 1; }, 30));
    EXPECT_TRUE(ability->IsActive());
}

// A robot that holds the other one may call a team mate, who strikes once and leaves again.
TEST(Ring, TheCalledTeamMateStrikesTheHeldRobot) {
    TwoInTheRing ring(eMatchType::ELIMINATION, 3);
    AnimationController& partner = *Fight::Current().teams.PlayerTagTeam()->GetPlayerAtIndex(2);
    ring.My().Energy().fillEnergy();
    ring.My().Press(eButton::MOVE_3);
    ASSERT_TRUE(ring.Until([&] { return ring.My().Role() == eRingRole::Holding; }, 3));
    Fight::Current().rules.SwapPlayer(2);  // as a tap on the team mate's portrait does
    ASSERT_TRUE(ring.Until([&] { return partner.Object().IsActiveInScene(); }, 2));
    float before = ring.Their().Health();
    EXPECT_TRUE(ring.Until([&] { return !partner.Object().IsActiveInScene(); }, 2));
    EXPECT_LT(ring.Their().Health(), before);
    EXPECT_EQ(Fight::Current().teams.GetActivePlayerIndex(), 0);
    ring.Run(0.2f);
    float energy = ring.My().Energy().Value();
    ring.My().Press(eButton::TAG);
    EXPECT_EQ(ring.My().Energy().Value(), energy) << "no team mate comes during the move";
}

TEST(Ring, ATeamMateWhoIsCalledDuringAStunDoesNotComeLater) {
    TwoInTheRing ring(eMatchType::ELIMINATION, 3);
    ring.My().Stun(3);
    Fight::Current().rules.SwapPlayer(2);
    ASSERT_TRUE(ring.Until([&] { return ring.My().IsFree(); }, 5));
    ring.My().Energy().fillEnergy();
    ring.My().Press(eButton::TAG);
    ASSERT_TRUE(ring.Until([&] { return Fight::Current().teams.GetActivePlayerIndex() != 0; }, 3));
    EXPECT_EQ(Fight::Current().teams.GetActivePlayerIndex(), 1);
}

TEST(Ring, EachKindOfMatchEndsAndIsTheSameWithTheSameSeed) {
    auto play = [](eMatchType match, unsigned seed) {
        Random::Game.Seed(seed);
        HeadlessFight fight({HeadlessFight::Robot()}, {HeadlessFight::Robot()}, SetupOf(match), FightHands::Nothing());
        ControlsScript::Tally mine, theirs;
        fight.onStep = [&] {
            RingMatch* ring = RingMatch::Current();
            if (!ring || ring->IsDecided()) return;
            if (!ring->Player().Get<RingHands>())
                ring->Player().Object().Add<RingHands>(RingHands::OfSkill(0.6f), seed);
            mine = ring->Player().tally, theirs = ring->Opponent().tally;
        };
        EXPECT_TRUE(fight.Run(400)) << NameOf(match);
        EXPECT_EQ((fight.PlayerWon() ? mine : theirs).pins > 0, match == eMatchType::ELIMINATION) << NameOf(match);
        return fmt::format("{} {} {} {} {}", fight.PlayerWon(), mine.strikes, mine.held, theirs.strikes, theirs.held);
    };
    for (eMatchType match : {eMatchType::ELIMINATION, eMatchType::SUBMISSION, eMatchType::MELEE, eMatchType::SPECIAL_8,
                             eMatchType::LADDER, eMatchType::SPECIAL_9}) {
        std::string first = play(match, 5);
        EXPECT_NE(first, play(match, 6));
        EXPECT_EQ(first, play(match, 5));
    }
}

// Blows in the ring start the same abilities as in any fight.
TEST(Ring, EveryBlowStartsItsAbilities) {
    using T = eAbilityTriggerType;
    struct Case {
        T trigger;
        eButton button, theirs = eButton::MAX;
    };
    for (Case c : {Case{T::ATTACK_PRESSED, eButton::TAP},
                   {T::LIGHT_ATTACK_SUCCESS, eButton::TAP},
                   {T::JAB_SUCCESS, eButton::TAP},
                   {T::HEAVY_ATTACK_SUCCESS, eButton::RIGHT_SWIPE},
                   {T::HEAVY_ATTACK_MISS, eButton::RIGHT_SWIPE, eButton::BLOCK},
                   {T::LIGHT_ATTACK_MISS, eButton::TAP, eButton::BLOCK},
                   {T::HEAVY_COUNTER_HIT, eButton::TAP, eButton::RIGHT_SWIPE}}) {
        TwoInTheRing ring;
        ring.My().Push(ring.My().Distance() - ring.My().Room() - 0.4f, 0.2f);
        ring.Run(0.3f);
        auto ability = ring.Give(ring.My(), eCharacterAbility::DAMAGE);
        ability->m_eTriggerType = c.trigger;
        ability->SetDynamicProbability();
        if (c.theirs != eButton::MAX) ring.Their().Press(c.theirs), ring.Run(0.05f);
        ring.My().Press(c.button);
        EXPECT_TRUE(ring.Until([&] { return ability->IsActive(); }, 2)) << NameOf(c.trigger);
    }
}

TEST(Ring, AbilitiesThatStrengthenBlowsDoNotStrengthenCharges) {
    TwoInTheRing ring;
    const Contender& robot = *ring.My().Robot().ContenderRef();
    Deck deck = Deck::Of(robot, robot, eMatchType::ELIMINATION);
    auto damages = [&] {
        return std::pair(deck.GetCardsOfType(eMoveType::TAP)[0].GetDamage(Card::Part::Move, robot),
                         deck.GetCardsOfType(eCardTier::SP_CHARGE)[0].GetDamage(Card::Part::Move, robot));
    };
    auto [blow, charge] = damages();
    auto strike = ring.Give(ring.My(), eCharacterAbility::DAMAGE_T2T);
    strike->StartAbilityForced(1);
    EXPECT_FLOAT_EQ(damages().first, blow * (1 + strike->Param1()));
    EXPECT_FLOAT_EQ(damages().second, charge);
    ring.Give(ring.My(), eCharacterAbility::DAMAGE_CHARGE)->StartAbilityForced(1);
    EXPECT_GT(damages().second, charge);
}

// An ability dazes the opponent when its last health is gone. After that, the opponent fights on.
TEST(Ring, AHitDoesNotEndADaze) {
    TwoInTheRing ring;
    ring.SetHealth(ring.Their(), 0.001f);
    Ptr<AbilityBase> stun = ring.Give(ring.My(), eCharacterAbility::STUN_LOW_HEALTH);
    stun->SetDynamicProbability(), stun->SetDuration(1.5f);
    ring.My().Robot().m_ContenderRef->m_StunAbility = stun;
    auto isOpen = [&] { return ring.Their().Role() == eRingRole::Open; };
    ring.My().Press(eButton::TAP);
    ASSERT_TRUE(ring.Until(isOpen, 1)) << "the last health is gone";
    ring.Run(0.1f);
    ring.My().Press(eButton::TAP);
    ASSERT_TRUE(ring.Until([&] { return ring.Their().Role() == eRingRole::Reeling; }, 1));
    ASSERT_TRUE(ring.Until([&] { return ring.Their().Role() != eRingRole::Reeling; }, 1));
    EXPECT_TRUE(isOpen());
    EXPECT_TRUE(ring.Until([&] { return ring.Their().IsFree(); }, 3));
}

// Neither the hit that starts the ability ends the stun, nor the next one.
TEST(Ring, AStunLastsAsLongAsItsAbilityDespiteHits) {
    using T = eAbilityTriggerType;
    for (T trigger : {T::LIGHT_ATTACK_SUCCESS, T::HIT_SUCCESS, T::TIME_INTERVAL}) {
        TwoInTheRing ring;
        Ptr<AbilityBase> stun = ring.Give(ring.My(), eCharacterAbility::STUN);
        stun->m_eTriggerType = trigger, stun->SetDuration(1.5f);
        stun->SetDynamicProbability();
        if (trigger == T::TIME_INTERVAL) ring.My().Raise(trigger);
        ring.My().Press(eButton::TAP);
        ASSERT_TRUE(ring.Until([&] { return ring.Their().Role() == eRingRole::Reeling; }, 1));
        ASSERT_TRUE(stun->IsActive());
        ASSERT_TRUE(ring.Until([&] { return ring.Their().Role() != eRingRole::Reeling; }, 1));
        EXPECT_EQ(ring.Their().Role(), eRingRole::Open) << engine::NameOf(trigger);
        EXPECT_TRUE(ring.Until([&] { return ring.Their().IsFree(); }, 3));
        EXPECT_FALSE(stun->IsActive()) << engine::NameOf(trigger);
    }
}

TEST(Ring, AHitOnARobotWithoutHealthStartsLowHealthAbilities) {
    TwoInTheRing ring;
    ring.SetHealth(ring.Their(), 0);
    auto ability = ring.Give(ring.Their(), eCharacterAbility::DAMAGE);
    ability->m_eTriggerType = eAbilityTriggerType::LOW_HEALTH;
    ability->SetDynamicProbability();
    ring.My().Push(ring.My().Distance() - ring.My().Room() - 0.4f, 0.2f);
    ring.Run(0.3f);
    ring.My().Press(eButton::TAP);
    EXPECT_TRUE(ring.Until([&] { return ability->IsActive(); }, 2));
}

// In a ladder match a robot fights on without health, and the screen says why.
TEST(Ring, TheScreenSaysThatOnlyTheBeltWinsALadderMatch) {
    TwoInTheRing ring(eMatchType::LADDER);
    ring.SetHealth(ring.Their(), 0);
    std::string told;
    struct : engine::Tracked {
    } listener;
    PanelGameNotificationEvents::OnUpdateActionEvent.Add(&listener,
                                                         [&](int, const std::string& text, float) { told += text; });
    ring.My().Press(eButton::TAP);
    EXPECT_TRUE(ring.Until([&] { return told.find("BELT") != std::string::npos; }, 2));
}

// The climb begins even if the player never stops pressing keys.
TEST(Ring, ARobotClimbsAsSoonAsTheLadderIsUp) {
    TwoInTheRing ring(eMatchType::LADDER);
    RingMatch::Current()->FillLadder(1000, false);
    EXPECT_TRUE(ring.Until([&] {
        ring.My().Press(eButton::CHARGE);
        return ring.Exchange().GameAs<QTECircle>() || ring.Exchange().GameAs<QTEMatch>();
    }));
}

// The AI must not answer a press before a person could have seen its effect.
TEST(Ring, TheAISeesThePlayersMovesWithADelay) {
    TwoInTheRing ring;
    OpponentEyes eyes;
    constexpr int late = 15;
    ring.My().Press(eButton::MOVE_3);
    ring.My().Press(eButton::TAP);
    int frames = 0;
    ring.Until([&] {
        ++frames;
        eyes.Watch(ring.My(), late * Time::FrameSeconds);
        return eyes.Seen().blows > 0;
    });
    EXPECT_GE(frames, late);
    EXPECT_LE(frames, late + 3);
}

TEST(Ring, TheAILearnsAPatternThatThePlayerRepeats) {
    auto sureness = [](std::vector<eMoveType> row) {
        OpponentHabits habits;
        for (int i = 0; i < 20; ++i) habits.Note(row[std::size_t(i) % row.size()]);
        return habits.Next().move == row[20 % row.size()] ? habits.Next().sure : 0;
    };
    using enum eMoveType;
    EXPECT_EQ(sureness({TAP}), 1);
    EXPECT_EQ(sureness({TAP, CHARGE, TAP, BLOCK}), 1);
    EXPECT_LT(sureness({TAP, TAP, SWIPE, TAP, CHARGE, TAP, TAP, BLOCK, TAP, TAP, TAP}), 0.8f);
    OpponentHabits habits;  // after a guard, this player mostly charges
    for (eMoveType move : {BLOCK, CHARGE, BLOCK, TAP, BLOCK, CHARGE, BLOCK, CHARGE, BLOCK}) habits.Note(move);
    EXPECT_GT(habits.Worth(TAP), 0);
    EXPECT_LT(habits.Worth(BLOCK), 0);
    OpponentHabits inTurn;  // this player charges after every other guard
    for (int i = 0; i < 5; ++i)
        for (eMoveType move : {TAP, BLOCK, CHARGE, BLOCK}) inTurn.Note(move);
    EXPECT_EQ(inTurn.Share(CHARGE), 0);
    for (eMoveType move : {TAP, BLOCK}) inTurn.Note(move);
    EXPECT_EQ(inTurn.Share(CHARGE), 1);
}

TEST(Ring, TheAINoticesAPlayerWhoMostlyCharges) {
    auto insists = [](std::vector<eMoveType> moves) {
        OpponentHabits habits;
        for (eMoveType move : moves) habits.Note(move);
        return habits.Insists(eMoveType::CHARGE);
    };
    using enum eMoveType;
    EXPECT_EQ(insists({CHARGE}), 0) << "once is no habit";
    EXPECT_GT(insists({CHARGE, BLOCK, CHARGE, TAUNT, CHARGE}), 0.5f);
    EXPECT_EQ(insists({TAP, TAP, CHARGE, TAP, SWIPE, BLOCK, CHARGE, TAP}), 0);
    EXPECT_EQ(insists({CHARGE, CHARGE, CHARGE, TAP, TAP, SWIPE, TAP, TAP, TAP, SWIPE, TAP}), 0)
        << "the player has changed";
}

TEST(Ring, TheAILearnsWhenChargesAreTakenBack) {
    OpponentHabits habits;  // this player takes back a charge after a blow, but not after a guard
    using enum eMoveType;
    for (int i = 0; i < 4; ++i) {
        for (eMoveType move : {TAP, CHARGE}) habits.Note(move);
        habits.NoteEnd(true);
        for (eMoveType move : {BLOCK, TAUNT, CHARGE}) habits.Note(move);
        // The second charge is stopped, so it doesn't show whether the player would have taken it back.
        if (i != 1) habits.NoteEnd(false);
    }
    EXPECT_GT(habits.Worth(BLOCK), 0) << "a blow follows that charge";
    habits.Note(TAP);
    EXPECT_EQ(habits.TakesBack(), 1);
    EXPECT_LT(habits.Worth(TAP), 0) << "the player only guards then";
    habits.Note(TAUNT);
    EXPECT_EQ(habits.TakesBack(), 0);
}

// The AI must not wait in its guard for a player who doesn't attack.
TEST(Ring, OnlyAPlayerWhoAttacksWithoutPausesSeemsHasty) {
    for (eMoveType move : {eMoveType::TAP, eMoveType::BLOCK}) {
        OpponentHabits habits;
        for (int i = 0; i < 20; ++i) habits.Note(move), habits.NoteRest(0);
        EXPECT_EQ(habits.Haste(), move == eMoveType::TAP);
    }
}

// A robot that has learned to steal can play the opponent's signature move besides its own.
TEST(Ring, ARobotThatCanStealMovesAlsoHasTheOpponentsSignatureMove) {
    const Contender thief(HeadlessFight::Robot()), victim(HeadlessFight::Robot());
    thief.robot->m_characterColors = eCharacterColors::COMBAT;
    victim.robot->m_characterColors = eCharacterColors::HITECH;
    auto signatures = [&] {
        return Deck::Of(thief, victim, eMatchType::ELIMINATION).GetCardsOfType(eCardTier::SP_SIGNATURE);
    };
    EXPECT_EQ(signatures().size(), 1u);
    thief.robot->m_iCountAppliedStealSkill = 1;
    auto cards = signatures();
    ASSERT_EQ(cards.size(), 2u);
    const Card& stolen = cards[cards[1].isStolenSignature];
    EXPECT_EQ(stolen.m_class, eCharacterColors::HITECH);
    float weak = stolen.GetDamage(Card::Part::Move, thief);
    thief.robot->m_iCountAppliedStealSkill = 10;
    EXPECT_GT(stolen.GetDamage(Card::Part::Move, thief), weak * 1.2f);
}

// These chips make the robot's own second special move stronger.
TEST(Ring, StyleChipsDoNothingForAStolenSignatureMove) {
    auto costs = [](bool isStolen, int chips) {
        Random::Game.Seed(5);
        TwoInTheRing ring;
        CharacterDetails& robot = *ring.My().Robot().ContenderRef()->robot;
        robot.m_iCountAppliedStealSkill = 1, robot.m_iCountAppliedStyleSkill = chips;
        ring.My().SetOpponent(ring.Their());
        if (ring.My().CardOf(eButton::MOVE_2)->isStolenSignature != isStolen) ring.My().PayFor(eButton::MOVE_2, 0);
        EXPECT_EQ(ring.My().CardOf(eButton::MOVE_2)->isStolenSignature, isStolen);
        ring.My().Energy().fillEnergy();
        ring.My().Press(eButton::MOVE_2);
        EXPECT_TRUE(ring.Until([&] { return ring.Their().Role() == eRingRole::Performing; }, 9));
        EXPECT_TRUE(ring.Until([&] { return ring.My().Role() != eRingRole::Performing; }, 30));
        return 1 - ring.Their().Health();
    };
    EXPECT_GT(costs(false, 10), costs(false, 0) * 1.1f);
    EXPECT_NEAR(costs(true, 10), costs(true, 0), 0.002f);
}

TEST(Ring, BonusesForChargesAlsoStrengthenTheirGrab) {
    Contender robot(HeadlessFight::Robot());
    const CARD_DAMAGE_DATA& n = GameVariables::Instance().CardDamageVariables;
    const Card &charge = *CardCollection::Get().GetCardBy(eMyButton::Charge_1),
               &other = *CardCollection::Get().GetCardBy(eMyButton::Shared_Combat);
    robot.robot->m_PreferredMove = ePreferredMove::NONE;
    robot.m_enhanceDamageCharge = 2, robot.m_enhanceDamageSpecial = 3;
    EXPECT_FLOAT_EQ(charge.GetDamage(Card::Part::Grab, robot), 2 * n.DAMAGE_CHARGE);
    EXPECT_FLOAT_EQ(other.GetDamage(Card::Part::Grab, robot), n.DAMAGE_SP_INIT);
}

// The word stands for a moment before the winner is shown.
TEST(Ring, TheScreenSaysHowTheMatchHasEnded) {
    auto wordOf = [](eMatchType match, auto end) {
        TwoInTheRing ring(match);
        struct : engine::Tracked {
        } eyes;
        std::vector<std::string> words;
        PanelGameNotificationEvents::OnLastWordEvent.Add(&eyes,
                                                         [&](const std::string& word) { words.push_back(word); });
        ring.My().Energy().fillEnergy();
        end(ring);
        EXPECT_TRUE(ring.Until([&] { return !words.empty(); }, 60)) << NameOf(match);
        EXPECT_NE(GameStateMachine::State, ZELTGameState::Win_Animation);
        EXPECT_TRUE(ring.Until([] { return GameStateMachine::State == ZELTGameState::Win_Animation; }, 3));
        EXPECT_EQ(words.size(), 1u);
        return words.empty() ? "" : words[0];
    };
    auto grip = [](eButton card) {
        return [card](TwoInTheRing& ring) {
            ring.SetHealth(ring.Their(), 0.001f);
            ring.My().Press(card);
        };
    };
    EXPECT_EQ(wordOf(eMatchType::ELIMINATION, grip(eButton::MOVE_3)), "PINNED");
    EXPECT_EQ(wordOf(eMatchType::SUBMISSION, grip(eButton::MOVE_2)), "THEY GAVE UP");
    EXPECT_EQ(wordOf(eMatchType::SUBMISSION,
                     [](TwoInTheRing& ring) {
                         ring.SetHealth(ring.My(), 0);
                         ring.Their().Energy().fillEnergy();
                         ring.Their().Press(eButton::MOVE_2);
                     }),
              "YOU GAVE UP");
    EXPECT_EQ(wordOf(eMatchType::MELEE, grip(eButton::MOVE_2)), "OUT!");
    EXPECT_EQ(wordOf(eMatchType::LADDER,
                     [](TwoInTheRing& ring) {
                         ring.SetHealth(ring.My(), 0);
                         RingMatch::Current()->FillLadder(10, false);
                     }),
              "THE BELT!");
    EXPECT_EQ(wordOf(eMatchType::MELEE, [](TwoInTheRing& ring) { ring.Run(RingNumbers().FIGHT_TIMER_MELEE - 2); }),
              "TIME IS UP");
}

TEST(Ring, ATallRobotStandsALittleTallerBesideAShortOne) {
    TwoInTheRing ring;
    ring.My().Robot().ContenderRef()->robot->m_heightClass = 2;
    ring.Their().Robot().ContenderRef()->robot->m_heightClass = 0;
    Fight::Current().rules.Face(ring.My().Robot(), ring.Their().Robot());
    EXPECT_FLOAT_EQ(ring.My().Robot().transform().LocalScale().y, 1.02f);
    EXPECT_FLOAT_EQ(ring.Their().Robot().transform().LocalScale().y, 0.98f);
}
