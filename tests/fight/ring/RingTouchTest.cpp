// In ring fights, too, a blow must hit exactly when it is seen to touch.
#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "Test.h"
#include "engine/base/Random.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "fight/body/RobotBody.h"
#include "fight/body/RobotLook.h"
#include "fight/body/RobotSkeleton.h"
#include "fight/camera/BodiesSeen.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/FightHands.h"
#include "fight/match/GameStateMachine.h"
#include "fight/match/HeadlessFight.h"
#include "fight/match/MatchKinds.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/ai/BrakkaRandomAI.h"
#include "fight/view/FightEye.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

namespace {

// Two robots of the catalogue, with their bodies, that only do what the test says.
struct RingTouch : testing::Test {
    void Begin(const std::string& first, const std::string& second, eMatchType match = eMatchType::ELIMINATION) {
        fight.reset();
        GameStateMachine::Reset();
        Random::Game.Seed(1);
        FightSetup setup;
        setup.matchType = match;
        auto robot = [](const std::string& name) { return HeadlessFight::Team{HeadlessFight::RobotLike(name, 5000)}; };
        fight = std::make_unique<HeadlessFight>(robot(first), robot(second), setup, FightHands::Nothing());
        while (!RingMatch::Current()) fight->Step();
        one = &RingMatch::Current()->Player(), two = &RingMatch::Current()->Opponent();
        Destroy(two->Get<BrakkaRandomAI>());
        one->Object().Add<RobotBody>(first);
        two->Object().Add<RobotBody>(second)->SetMirrored(true);
        for (ControlsScript* side : {one, two}) side->Push(1.2f, 0.3f), side->Energy().fillEnergy();
        Step(40);
    }
    void Step(int frames) {
        while (frames-- > 0) fight->Step();
    }
    // How close the striker's hands are to the other robot, or to the arms of its guard, as seen from the side.
    static float Apart(const ControlsScript& striker) {
        BodiesSeen bodies(*striker.Get<RobotBody>(), striker.Other().Get<RobotBody>(), 0.06f);
        bool isGuarding = striker.Other().Role() == eRingRole::Guarding;
        float least = 9;
        for (auto hand : {BodiesSeen::LeftHand, BodiesSeen::RightHand})
            for (int part = 0; part < BodiesSeen::PartCount; ++part) {
                bool isBody = part == BodiesSeen::Trunk || part == BodiesSeen::Head;
                if (isBody || (isGuarding && part != BodiesSeen::Foot))
                    least = std::min(least, bodies.Apart(hand, BodiesSeen::Part(part), {1, 1, 0}));
            }
        return least;
    }
    std::unique_ptr<HeadlessFight> fight;
    ControlsScript *one = nullptr, *two = nullptr;
};

}  // namespace

// The robot that is seen to touch first must also hit first.
TEST_F(RingTouch, AFistTouchesInTheFrameInWhichItHits) {
    std::set<std::string> robots;
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection) robots.insert(robot->m_prefabName);
    robots.erase("platzhalter");
    constexpr eButton others[] = {eButton::TAP, eButton::RIGHT_SWIPE, eButton::MOVE_3};
    int round = 0;
    for (const std::string& name : robots)
        for (bool isPlayer : {true, false})
            for (eButton button : {eButton::CHARGE, others[++round % 3]}) {
                bool isGuarded = round / 3 % 2;
                SCOPED_TRACE(fmt::format("{} of {} as {}{}", NameOf(button), name, isPlayer ? "player" : "opponent",
                                         isGuarded ? " at a guard" : ""));
                Begin(isPlayer ? name : "k7r", isPlayer ? "k7r" : name);
                ControlsScript& striker = isPlayer ? *one : *two;
                if (!isPlayer) striker.ShowBlowsFor(0.4f);
                if (isGuarded) striker.Other().Press(eButton::BLOCK);
                Step(40);
                struct : engine::Tracked {
                } eyes;
                bool counts = false;
                ControlsScript::OnBlow.Add(&eyes, [&](const RingBlow&) { counts = true; });
                striker.Press(button);
                float before = 9, apart = 9, due = 9;
                for (int frame = 0; frame < 150 && !counts; ++frame) {
                    before = std::min(before, apart), due = striker.LandsIn();
                    Step(1);
                    apart = striker.LandsIn() < 0.1f ? Apart(striker) : 9;
                }
                EXPECT_TRUE(counts);
                EXPECT_LT(std::abs(due), 1.6f * Time::FrameSeconds)
                    << "`LandsIn` decides which attacks land in the same moment";
                EXPECT_GT(before, 0.01f);
                EXPECT_LT(apart, 0.26f);  // a fist stops before a head, so that the face stays visible
            }
}

// This also holds for a robot that has given up in a hold, and for one that still stood when time was up.
TEST_F(RingTouch, TheLoserLiesBesideTheWinner) {
    for (eMatchType match : {eMatchType::SUBMISSION, eMatchType::MELEE})
        for (const char* name : {"k7r", "orbita2", "tavro", "synthar"}) {
            SCOPED_TRACE(fmt::format("{} in {}", name, NameOf(match)));
            Begin(name, "hopsy", match);
            one->Robot().m_HealthManager->SetCurrentHealth(1);
            if (match == eMatchType::SUBMISSION) two->Press(eButton::MOVE_3);
            ASSERT_TRUE(fight->Run(200));
            ASSERT_FALSE(fight->PlayerWon());
            auto* eye = SceneObject::New("Eye")->Add<FightEye>();
            eye->MakeRoomBeside(&two->Object());
            eye->LayBeside(one->Robot());
            engine::RunFrames(5);
            const RobotBody& body = *one->Get<RobotBody>();
            for (int bone = 0; bone < RobotSkeleton::BoneCount; ++bone)
                EXPECT_LT(body.Joint(bone)->transform.Position().y, 0.35f * body.Look().height) << bone;
        }
}
