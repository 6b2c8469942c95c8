// A blow must hit exactly when it is seen to touch, because a player judges by that.
#include <glm/glm.hpp>
#include <set>

#include "DrawnGuard.h"
#include "Test.h"
#include "engine/base/Random.h"
#include "fight/ai/NewAIController.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/camera/BodiesSeen.h"
#include "fight/fighter/AnimationController.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/HeadlessFight.h"
#include "fight/tag/ZELTTagManager.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

using enum CharacterState;

namespace {

// Two robots of the catalogue that only do what the test says.
struct Touching : testing::Test {
    void Begin(const char* first, const char* second, float distance) {
        fight.reset();
        GameStateMachine::Reset();
        Random::Game.Seed(1);
        auto robot = [](const char* name) { return HeadlessFight::Team{HeadlessFight::RobotLike(name, 5000)}; };
        fight = std::make_unique<HeadlessFight>(robot(first), robot(second), FightSetup{},
                                                [](AnimationController&) { return FightControls{}; });
        while (!fight->IsFighting()) ASSERT_TRUE(fight->Step());
        one = Fight::Current().teams.GetCurrentPlayer(), two = Fight::Current().teams.GetCurrentOpponent();
        two->m_objAIComponent->SetEnabled(false);
        one->observer = two->observer = nullptr;
        one->Object().Add<RobotBody>(first);
        two->Object().Add<RobotBody>(second)->SetMirrored(true);
        one->transform().SetPosition({-distance / 2, 0, 0}), two->transform().SetPosition({distance / 2, 0, 0});
        Step(20);  // until the robots have made room for each other
    }
    void Step(int frames) {
        while (frames-- > 0) fight->Step();
    }
    // How close the fists come to the other robot when the blow lands, as seen from the side.
    float Nearest() {
        while (one->IsInOffense() && one->SecondsUntilHit() > 0.02f) Step(1);
        float least = Apart();
        for (int frame = 0; frame < 4; ++frame) Step(1), least = std::min(least, Apart());
        return least;
    }
    float Apart() {
        BodiesSeen bodies(*one->Get<RobotBody>(), two->Get<RobotBody>(), 0.06f);
        float least = 9;
        for (auto hand : {BodiesSeen::LeftHand, BodiesSeen::RightHand})
            for (auto part : {BodiesSeen::Trunk, BodiesSeen::Head, BodiesSeen::Limb}) {
                bool isMet = part != BodiesSeen::Limb || two->IsInBlock();
                if (isMet) least = std::min(least, bodies.Apart(hand, part, {1, 1, 0}));
            }
        return least;
    }

    std::unique_ptr<HeadlessFight> fight;
    AnimationController *one = nullptr, *two = nullptr;
};

}  // namespace

TEST_F(Touching, ABlowHitsOnlyWhenItIsSeenToTouch) {
    constexpr std::pair<const char*, const char*> pairs[] = {
        {"k7r", "k41"}, {"k7r", "tavro"}, {"marshal410", "bulwark"}, {"hopsy", "solmadd"}, {"thecrow", "zada"}};
    int counted = 0, missed = 0;
    for (auto [first, second] : pairs)
        for (CharacterState blow : {LeftPunch, RightPunch, LeftLowercut, LeftUppercut, PowerfulRightHook})
            for (float distance : {1.6f, 2.0f, 2.4f, 2.8f, 3.2f}) {
                Begin(first, second, distance);
                one->SetState(blow, 0.1f);
                float apart = Nearest();
                bool counts = two->IsInAttackReaction();
                ++(counts ? counted : missed);
                SCOPED_TRACE(testing::Message()
                             << first << ' ' << NameOf(blow) << ' ' << second << " from " << distance);
                if (counts) EXPECT_LT(apart, 0.2f);
                else EXPECT_GT(apart, 0.05f);
            }
    EXPECT_GT(std::min(counted, missed), 30);
}

// Hits don't depend on lost parts, so the rest of the hand must reach as far as the hook or claw did.
TEST_F(Touching, AHandThatHasLostItsHookStillTouches) {
    for (const char* first : {"marshal410", "kolos90", "krillo"})
        for (CharacterState blow : {LeftPunch, RightPunch, LeftUppercut, RightHook})
            for (float distance : {1.6f, 2.0f}) {
                Begin(first, "k41", distance);
                for (int hand : {RobotSkeleton::LHand, RobotSkeleton::RHand})
                    for (RobotPiece* piece : one->Get<RobotBody>()->Joint(hand)->GetAllInChildren<RobotPiece>())
                        piece->isLost = piece->loose > 0;
                one->SetState(blow, 0.1f);
                EXPECT_LT(Nearest(), 0.05f) << first << ' ' << NameOf(blow) << " from " << distance;
                EXPECT_TRUE(two->IsInAttackReaction());
            }
}

// An arm that stays bent would look as if the robot had held back.
TEST_F(Touching, ABlowThatMissesStretchesItsArmAndFallsShort) {
    auto stretch = [&] {
        const RobotBody& body = *one->Get<RobotBody>();
        auto at = [&](int joint) { return body.Joint(joint)->transform.Position(); };
        return std::max(glm::distance(at(RobotSkeleton::LHand), at(RobotSkeleton::LUpperArm)),
                        glm::distance(at(RobotSkeleton::RHand), at(RobotSkeleton::RUpperArm)));
    };
    int missed = 0;
    for (auto [first, second] : {std::pair("kolos90", "zada"), {"marshal410", "k41"}, {"k7r", "tavro"}})
        for (CharacterState blow : {LeftPunch, RightPunch, RightHook}) {
            float free = 0;
            for (float distance = 4.5f; distance > 1.8f; distance -= distance > 4 ? 1.5f : 0.1f) {
                Begin(first, second, distance);
                one->SetState(blow, 0.1f);
                while (one->SecondsUntilHit() > 0.01f) Step(1);
                float least = 9, most = 0;
                for (int frame = 0; frame < 4; ++frame)
                    Step(1), least = std::min(least, Apart()), most = std::max(most, stretch());
                if (two->IsInAttackReaction()) break;
                ++missed;
                if (free == 0) free = most;
                EXPECT_GT(most, 0.8f * free) << first << ' ' << NameOf(blow) << " from " << distance;
                EXPECT_GT(least, 0.1f) << first << ' ' << NameOf(blow) << " from " << distance;
            }
        }
    EXPECT_GT(missed, 20);
}

// Tries distances around the end of the blow's reach, in steps of two centimetres.
TEST_F(Touching, ABlowThatTouchesAGuardCountsAsGuarded) {
    int guarded = 0, missed = 0;
    for (auto [first, longer] : {std::pair("k7r", 0.0f), {"kolos90", 0.24f}})
        for (auto [blow, from] : {std::pair(AggressiveRightPunch, 3.46f), {LeftPunch, 2.51f}})
            for (int step = 0; step < 7; ++step) {
                float distance = from + longer + 0.02f * float(step);
                Begin(first, "k7r", distance);
                two->SetState(UpperBlock, 0);
                Step(10);
                one->SetState(blow, 0.1f);
                float apart = Nearest();
                bool counts = two->IsInBlockReaction();
                ++(counts ? guarded : missed);
                EXPECT_TRUE(counts || apart > 0.05f) << first << ' ' << NameOf(blow) << " from " << distance;
            }
    EXPECT_GT(std::min(guarded, missed), 5);
}

TEST_F(Touching, ABlowReachesAnOpenRobotFromUpToThreeMetres) {
    for (const char* second : {"k41", "tavro", "hopsy"})
        for (float distance : {1.6f, 2.3f, 3.0f}) {
            SCOPED_TRACE(testing::Message() << second << " at " << distance);
            Begin("k7r", second, distance);
            two->SetState(InfightTaunt, 0);
            two->blows.isOpen = true;
            one->SetState(LeftPunch, 0.1f);
            Nearest();
            EXPECT_TRUE(two->IsInAttackReaction());
        }
}

// A quarter of a second before a blow lands, the fist must have moved far enough to be noticed in a small picture, too.
// A person needs that long to guard. If the player's robot can't guard anyway, a smaller movement is enough.
TEST_F(Touching, TheBlowsOfTheAICanBeSeenInTimeToGuard) {
    std::set<std::string> robots;
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection) robots.insert(robot->m_prefabName);
    robots.erase("platzhalter");
    for (const std::string& name : robots) {
        Begin("k7r", name.c_str(), 2.4f);
        NewAIController* ai = two->AIHandler();
        two->observer = ai, ai->m_DisableAIDecision = true;
        ai->SetEnabled(true);
        const RobotBody& body = *two->Get<RobotBody>();
        auto hand = [&](int bone) { return glm::vec2(body.Joint(bone)->transform.Position()); };
        constexpr CharacterState blows[] = {LeftPunch, RightPunch, RightHook, LeftLowercut, RightLowercut};
        for (int i = 0; i < 20; ++i) {
            CharacterState blow = blows[i % 5];
            bool isOutOfGuard = i / 5 % 2 == 1;
            one->m_isInStunAnim = i >= 10;
            if (isOutOfGuard) two->SetState(UpperBlock, 0.05f), Step(20);
            glm::vec2 left = hand(RobotSkeleton::LHand), right = hand(RobotSkeleton::RHand);
            std::vector<float> moved;  // how far a fist has moved, in each frame until the blow lands
            for (two->SetState(blow, 0.1f); two->SecondsUntilHit() > 0 && two->GetState() == blow; Step(1))
                moved.push_back(std::max(glm::distance(hand(RobotSkeleton::LHand), left),
                                         glm::distance(hand(RobotSkeleton::RHand), right)));
            ASSERT_GT(moved.size(), 15u);
            EXPECT_GT(moved[moved.size() - 15], (one->m_isInStunAnim ? 0.05f : 0.19f) * body.Look().height)
                << name << ' ' << NameOf(blow) << (isOutOfGuard ? " out of its guard" : "");
            Step(120);
        }
    }
}

// A person reacts to the warning after 18 frames, and needs five more to press the key twice.
TEST_F(Touching, ALeapBackAvoidsAnUnblockableBlow) {
    for (const char* first : {"zada", "k41", "tavro"})
        for (float distance : {1.4f, 2.0f, 2.8f})
            for (int frame : {10, 23, 33}) {
                SCOPED_TRACE(testing::Message() << first << " at " << distance << " after " << frame);
                Begin("k7r", first, distance);
                std::swap(one, two);
                one->SetState(PowerfulTurbo, 0.1f);
                two->SetState(UpperBlock, 0.1f);
                Step(frame);
                two->SetState(DashBackward, 0.1f);
                EXPECT_GT(Nearest(), 0.1f);
                EXPECT_FALSE(two->IsInReaction());
            }
}

TEST_F(Touching, AGuardStopsBlowsAsLongAsItIsVisible) {
    int guarded = 0;
    for (CharacterState next : {Stance, Forward})
        for (int frames = 1; frames < 6; ++frames) {  // frames from the end of the guard to the hit
            Begin("k7r", "k41", 1.5f);
            auto hand = [&] { return two->Get<RobotBody>()->Joint(RobotSkeleton::LHand)->transform.Position().y; };
            float low = hand();
            two->SetState(UpperBlock, 0);
            Step(10);
            float crossed = hand();
            one->SetState(LeftPunch, 0.1f);
            while (one->SecondsUntilHit() > (float(frames) - 0.5f) / 60) Step(1);
            two->SetBufferedState(next);
            float seen = crossed;
            while (!two->IsInReaction() && one->IsInOffense()) seen = hand(), Step(1);
            EXPECT_EQ(two->IsInBlockReaction(), seen > (low + crossed) / 2) << frames << " before " << NameOf(next);
            guarded += two->IsInBlockReaction();
        }
    EXPECT_GT(guarded, 3);
}

// The player's guard works at once, so its arms must be seen to rise at once, even if they were just hanging down.
TEST_F(Touching, AGuardThatStopsABlowIsVisible) {
    Begin("k41", "k7r", 1.5f);
    std::swap(one, two);
    two->SetState(InfightTaunt, 0);
    two->blows.isOpen = true;
    Step(10);
    one->SetState(RightPunch, 0.1f);
    while (one->SecondsUntilHit() > 0.01f) Step(1);
    two->SetState(UpperBlock, 0.1f);
    Step(5);
    ASSERT_TRUE(two->IsInBlockReaction());
    auto high = [&](int joint) { return two->Get<RobotBody>()->Joint(joint)->transform.Position().y; };
    EXPECT_GT(std::max(high(RobotSkeleton::LHand), high(RobotSkeleton::RHand)), high(RobotSkeleton::Spine2) + 0.1f);
}

// The arms must be up in time, however late the guard begins.
TEST_F(Touching, TheArmsOfTheAIAreUpWhenAGuardStopsABlow) {
    for (CharacterState before : {Stance, RightHookReaction, InfightTaunt, Backward})
        for (int frames = 1; frames < 14; ++frames) {
            SCOPED_TRACE(testing::Message() << "guards for " << frames << " frames after " << NameOf(before));
            Begin("k7r", "k41", 1.5f);
            DrawnGuard guard(*two->Get<RobotBody>());
            two->SetState(UpperBlock, 0);
            Step(20);
            guard.IsUp();
            two->SetState(before, 0.1f);
            Step(10);
            one->SetState(RightPunch, 0.1f);
            while (one->SecondsUntilHit() > (float(frames) + 0.5f) / 60) Step(1);
            two->SetState(UpperBlock, 0.1f);
            float seen = 0;
            while (!two->IsInReaction() && one->IsInOffense()) seen = guard.Share(), Step(1);
            EXPECT_TRUE(two->IsInBlockReaction());
            EXPECT_GT(seen, 0.7f);
        }
}

// If there is time, the AI raises its arms slowly enough for the player to see it.
TEST_F(Touching, TheAIRaisesItsGuardVisibly) {
    for (CharacterState before : {Stance, Backward}) {
        Begin("k7r", "tavro", 1.5f);
        DrawnGuard guard(*two->Get<RobotBody>());
        two->SetState(UpperBlock, 0);
        Step(20);
        guard.IsUp();
        two->SetState(before, 0.1f);
        Step(20);
        two->SetState(UpperBlock, 0.1f);
        int frames = 0;
        for (; guard.Share() < 0.9f && frames < 30; ++frames) Step(1);
        EXPECT_GE(frames, 7) << NameOf(before);
        EXPECT_LE(frames, 12) << NameOf(before);
    }
}

// A second push would look like a second blow. Long arms might make one, because they aren't stretched yet when they
// hit a robot nearby.
TEST_F(Touching, AFistThatHasHitGoesNoFurther) {
    for (const char* first : {"bulwark", "kolos90", "k7r"})
        for (auto [blow, hand] : {std::pair(LeftPunch, RobotSkeleton::LHand), {RightPunch, RobotSkeleton::RHand}}) {
            Begin(first, "k7r", 1.5f);
            auto reaches = [&] {
                return one->transform().ToLocal(one->Get<RobotBody>()->Joint(hand)->transform.Position()).z;
            };
            one->SetState(blow, 0.1f);
            while (!two->IsInAttackReaction()) Step(1);
            while (one->blows.IsStoppedByBlow()) Step(1);
            float met = reaches(), furthest = met;
            for (; one->IsInOffense(); Step(1)) furthest = std::max(furthest, reaches());
            EXPECT_LT(furthest, met + 0.1f) << first << ' ' << NameOf(blow);
        }
}

TEST_F(Touching, EveryRobotShowsBothFistsInItsStance) {
    std::set<std::string> names;
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection) names.insert(robot->m_prefabName);
    names.erase("lanfeng");  // it holds a fan in front of its body
    for (const std::string& name : names) {
        Begin(name.c_str(), "k7r", 3);
        BodiesSeen body(*one->Get<RobotBody>(), nullptr, 0.03f);
        auto seen = body.From(body.Around({0, 0, -1}, 40, 1, {1, 1})).free[0];
        EXPECT_GT(std::min(seen[BodiesSeen::LeftHand], seen[BodiesSeen::RightHand]), 0.45f) << name;
    }
}

TEST_F(Touching, NoGuardHidesTheRobotsOwnFace) {
    std::set<std::string> names;
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection) names.insert(robot->m_prefabName);
    names.erase("lanfeng");  // it guards itself with a fan
    for (const std::string& name : names) {
        Begin("k7r", name.c_str(), 2);
        two->SetState(UpperBlock, 0);
        Step(30);
        BodiesSeen body(*two->Get<RobotBody>(), nullptr, 0.03f);
        EXPECT_GT(body.From(body.Around({0, 0, -1}, 40, 1, {1, 1})).face[0], 0.2f) << name;
    }
}
