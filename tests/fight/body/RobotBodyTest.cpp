#include "fight/body/RobotBody.h"
#include "fight/body/RobotDebris.h"

#include <glm/glm.hpp>

#include "Test.h"
#include "core/CharacterState.h"
#include "core/MoveTypes.h"
#include "engine/base/Files.h"
#include "engine/render/Mesh.h"
#include "fight/body/ArmRoom.h"
#include "fight/body/FloatingParts.h"
#include "fight/body/RobotLook.h"
#include "fight/body/RobotMotion.h"
#include "fight/body/RobotTearing.h"
#include "fight/body/WeaponScript.h"
#include "fight/camera/KnockOutShot.h"
#include "fight/fighter/NormalRobotConfig.h"
#include "fight/fighter/QuickCharacterController.h"
#include "fight/view/FightLens.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "robots/Outfits.h"

namespace {

// Where a joint is at a moment of a clip, for a robot at the origin.
glm::vec3 JointAt(RobotBody& body, std::string_view clip, float seconds, int bone) {
    body.Show(clip, seconds);
    return body.Joint(bone)->transform.Position();
}

}  // namespace

TEST(RobotBody, NoMoveOfTheFightLooksLikeTheStance) {
    const PoseBook& book = PoseBook::Get();
    for (eZELTMoveName move : EnumValues<eZELTMoveName>()) {
        std::string name(NameOf(move));
        if (name == "None" || name == "MAX" || name == "Common_Stance") continue;
        EXPECT_NE(book.Find(name), book.Find("Common_Stance")) << name;
    }
}

TEST(RobotBody, EveryRobotHasAllPartsEvenWithoutAWindow) {
    int robots = 0;
    for (const std::string& file : Files::List(Files::ContentFolder() + "/robots")) {
        auto text = Files::Read(Files::ContentFolder() + "/robots/" + file);
        if (!text || text->find("\nrobot ") == text->npos) continue;
        ++robots;
        auto look = RobotLook::Find(file.substr(0, file.size() - 4));
        std::set<int> bones;
        for (auto& piece : look->pieces) bones.insert(piece.bone);
        for (int bone : {RobotSkeleton::Spine2, RobotSkeleton::Head, RobotSkeleton::LHand, RobotSkeleton::RHand,
                         RobotSkeleton::LFoot, RobotSkeleton::RFoot})
            EXPECT_TRUE(bones.contains(bone)) << file << " lacks " << RobotSkeleton::Name(bone);
    }
    EXPECT_EQ(robots, 31);
}

// A wrong word in an outfit is logged as an error, which makes the test fail.
TEST(RobotBody, EveryRobotHasTwoOutfitsThatFit) {
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection) {
        if (robot->m_prefabName == "platzhalter") continue;
        auto outfits = Outfits::Of(robot->m_prefabName);
        EXPECT_GE(outfits.size(), 2u) << robot->m_prefabName;
        for (auto outfit : outfits)
            EXPECT_FALSE(RobotLook::Find(Outfits::LookOf(robot->m_prefabName, outfit))->pieces.empty());
    }
}

TEST(RobotBody, PunchesStretchTheArmAndBeatenRobotsLieOnTheFloor) {
    auto* body = SceneObject::New("Robot")->Add<RobotBody>("k7r");
    float height = body->Look().height, arm = body->Look().skeleton.armLength;
    EXPECT_LT(JointAt(*body, "Common_T2T_LeftPunch_action", 0, RobotSkeleton::LHand).z, arm * 0.9f);
    EXPECT_GT(JointAt(*body, "Common_T2T_LeftPunch_action", 0.22f, RobotSkeleton::LHand).z, arm * 1.1f);
    EXPECT_GT(JointAt(*body, "Common_T2T_RightPunch_action", 0.30f, RobotSkeleton::RHand).z, arm * 1.1f);
    EXPECT_LT(JointAt(*body, "Common_FallDown", 1.2f, RobotSkeleton::Head).y, height * 0.2f);
    EXPECT_GT(JointAt(*body, "Common_GetUp", 0.8f, RobotSkeleton::Head).y, height * 0.7f);
    EXPECT_NEAR(JointAt(*body, "Common_Stance", 0, RobotSkeleton::LFoot).y, body->Look().skeleton.footHeight, 0.02f);
}

// All movements are shown on the same body, so that only they make a difference.
TEST(RobotBody, NoTwoRobotsMoveAlike) {
    constexpr std::pair<std::string_view, float> moments[] = {{"Common_Stance", 0.1f},
                                                              {"Common_Forward", 0.35f},
                                                              {"Common_T2T_RightHook_action", 0.14f},
                                                              {"Common_T2T_LeftUppercut_action", 0.28f},
                                                              {"Common_T2T_LeftPunch_reaction", 0.05f}};
    auto* body = SceneObject::New("Robot")->Add<RobotBody>("k7r");
    std::map<std::string, std::vector<glm::vec3>> places;
    for (const std::string& file : Files::List(Files::ContentFolder() + "/robots")) {
        auto text = Files::Read(Files::ContentFolder() + "/robots/" + file);
        if (!text || text->find("\nmanner ") == text->npos) continue;
        auto look = RobotLook::Find(file.substr(0, file.size() - 4));
        for (auto& [clip, seconds] : moments) {
            body->SetPose(RobotMotion::At(clip, seconds, 0, *look, false));
            for (int bone = 0; bone < RobotSkeleton::BoneCount; ++bone)
                places[file].push_back(body->Joint(bone)->transform.Position());
        }
    }
    EXPECT_EQ(places.size(), 30u);
    for (auto one = places.begin(); one != places.end(); ++one)
        for (auto two = std::next(one); two != places.end(); ++two) {
            float apart = 0;
            for (std::size_t i = 0; i < one->second.size(); ++i)
                apart += glm::distance(one->second[i], two->second[i]) / float(one->second.size());
            EXPECT_GT(apart, 0.04f) << one->first << " moves as " << two->first;
        }
}

// The robot turns half towards the camera at its right, so that its eyes are seen in guards and blows.
TEST(RobotBody, FightsWithItsFaceToTheCamera) {
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection) {
        auto* body = SceneObject::New("Robot")->Add<RobotBody>(robot->m_prefabName);
        for (const char* clip : {"Stance", "Forward", "UpperBlock", "LeftPunch_action", "RightPunch_action",
                                 "RightHook_action", "PowerfulRightHook_action", "LeftPunch_reaction"})
            for (float seconds : {0.05f, 0.25f, 0.4f}) {
                Pose pose = RobotMotion::At(clip, seconds, 0, body->Look(), false);
                RobotMotion::FaceOut(pose);
                body->SetPose(pose);
                EXPECT_GT(body->Joint(RobotSkeleton::Head)->transform.Forward().x, 0.25f)
                    << robot->m_prefabName << " in " << clip << " at " << seconds;
            }
    }
}

// Some heads sit so low that the shoulder of the nearer arm would hide them while it strikes.
TEST(RobotBody, AStrikingShoulderLeavesTheFaceVisible) {
    const glm::vec3 toCamera = glm::normalize(glm::vec3(1, 0.05f, 0));
    for (auto [name, clip, seconds] : {std::tuple("tavro", "RightPunch_action", 0.28f),
                                       {"dioscur", "RightHook_action", 0.22f},
                                       {"krillo", "RightHook_action", 0.22f}}) {
        auto* body = SceneObject::New("Robot")->Add<RobotBody>(name);
        BodiesSeen seen(*body, nullptr, 0.04f);
        auto face = [&](const Pose& pose) {
            body->SetPose(pose);
            seen.Refresh();
            return seen.From(seen.Around(toCamera, 40, 1, {0.9f, 0.9f})).face[0];
        };
        Pose pose = RobotMotion::At(clip, seconds, 0, body->Look(), false);
        RobotMotion::FaceOut(pose);
        const float before = face(pose);
        ArmRoom::LowerShoulder(pose, body->Look(), toCamera, {0, 1});
        EXPECT_GT(face(pose), before + 0.15f) << name << " in " << clip;
    }
}

// Some robots have big shoulders and a low head. They guard with crossed fists, because raised arms would hide the
// face.
TEST(RobotBody, AGuardLeavesALowHeadVisible) {
    const glm::vec3 toCamera = glm::normalize(glm::vec3(1, 0.05f, 0.2f));
    for (const char* name : {"tavro", "bulwark", "solmadd", "cudgel", "karvanth"})
        for (const char* clip : {"UpperBlock", "RightPunchBlock_reaction"}) {
            auto* body = SceneObject::New("Robot")->Add<RobotBody>(name);
            Pose pose = RobotMotion::At(clip, 0.1f, 0, body->Look(), false);
            RobotMotion::FaceOut(pose);
            ArmRoom::LowerShoulder(pose, body->Look(), toCamera, {1, 1});
            ArmRoom::Apply(pose, body->Look());
            ArmRoom::ShowFace(pose, body->Look(), toCamera);
            body->SetPose(pose);
            BodiesSeen seen(*body, nullptr, 0.04f);
            EXPECT_GT(seen.From(seen.Around(toCamera, 40, 1, {0.9f, 0.9f})).face[0], 0.6f) << name << " in " << clip;
        }
}

// Robots with long thin legs must stand, too, also during blows that go up. Only one robot never touches the floor.
TEST(RobotBody, StandsOnTheFloorWhileItStrikes) {
    std::set<std::string> names;
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection) names.insert(robot->m_prefabName);
    for (const std::string& name : names) {
        auto* body = SceneObject::New("Robot")->Add<RobotBody>(name);
        auto soles = [&](std::string_view clip, float seconds) {
            body->Show(clip, seconds);
            float low = 9;
            for (int foot : {RobotSkeleton::LFoot, RobotSkeleton::RFoot})
                for (auto* piece : body->Joint(foot)->GetAll<RobotPiece>())
                    for (auto& solid : piece->solids)
                        for (auto& corner : solid.mesh->Vertices())
                            low = std::min(low, piece->transform().ToWorld(corner.place).y);
            return low;
        };
        float stands = std::max(soles("Stance", 0), 0.0f);
        for (auto [clip, lands] : {std::pair("LeftPunch_action", 0.2f), std::pair("RightHook_action", 0.22f),
                                   std::pair("LeftUppercut_action", 0.47f), std::pair("DoubleUppercut_action", 0.48f)})
            EXPECT_LT(soles(clip, lands), stands + 0.08f) << name << " in " << clip;
    }
}

TEST(RobotBody, NoRobotStandsOnItsHeels) {
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection) {
        auto* body = SceneObject::New("Robot")->Add<RobotBody>(robot->m_prefabName);
        body->Show("Stance", 0);
        for (int foot : {RobotSkeleton::LFoot, RobotSkeleton::RFoot})
            EXPECT_LT((body->Joint(foot)->transform.Rotation() * glm::vec3(0, 0, 1)).y, 0.1f)
                << robot->m_prefabName << (foot == RobotSkeleton::LFoot ? ", left" : ", right");
    }
}

// Each robot strikes two robots. The fist must be at the head, and both must be seen.
TEST(RobotBody, TheLastBlowReachesTheHeadOfEveryRobot) {
    std::set<std::string> names;
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection) names.insert(robot->m_prefabName);
    std::vector<RobotBody*> winners, beaten;
    for (const std::string& name : names)
        for (auto* bodies : {&winners, &beaten}) bodies->push_back(SceneObject::New("Robot")->Add<RobotBody>(name));
    for (std::size_t i = 0; i < winners.size(); ++i)
        for (std::size_t k : {i * 7 + 3, i * 5 + 11}) {
            RobotBody &one = *winners[i], &two = *beaten[k % beaten.size()];
            one.transform().SetAngles({0, 90, 0});
            two.transform().SetPosition({1.8f, 0, 0}), two.transform().SetAngles({0, -90, 0});
            two.SetMirrored(true);
            BodiesSeen::Lens lens =
                KnockOutShot::Show(one, two, std::array{"", "up", "hook", "leap"}[k % 4], 1, 16.0f / 9);
            BodiesSeen bodies(one, &two, 0.05f);
            BodiesSeen::Shares seen = bodies.From(lens);
            std::string who = one.Look().name + " strikes " + two.Look().name;
            EXPECT_LT(bodies.Apart(BodiesSeen::LeftHand, BodiesSeen::Head), 0.2f) << who;
            EXPECT_GT(seen.free[0][BodiesSeen::LeftHand], 0.1f) << who;
            EXPECT_GT(seen.free[1][BodiesSeen::Head], 0.4f) << who;
        }
}

TEST(RobotBody, ACameraComesCloserOnceAHeldObjectIsDestroyed) {
    auto* robot = SceneObject::New("Robot")->Add<RobotBody>("k7r");
    SceneObject* held = SceneObject::New("Held", robot->Joint(RobotSkeleton::RHand));
    held->Add<RobotPiece>()->solids = robot->Joint(RobotSkeleton::Head)->Get<RobotPiece>()->solids;
    held->transform.SetPosition({0, 5, 0});
    BodiesSeen shown(*robot, nullptr, 0.1f);
    auto distance = [&] { return -shown.Around({0, 0, -1}, 40, 1, {1, 1}).eye.z; };
    float before = distance();
    Destroy(held);
    engine::Frame();
    shown.Refresh();
    EXPECT_LT(distance(), before * 0.7f);
}

// How much light reaches a corner of the mesh is stored in its texture coordinate, which parts without a texture don't
// need otherwise.
TEST(RobotBody, IsDarkInItsCreasesAndLightOutside) {
    auto look = RobotLook::Find("k7r");
    float top = 0, crown = 0, neck = 1;
    for (const RobotLook::Piece& piece : look->pieces) {
        if (piece.paint->GetTexture("_MainTex")) continue;
        for (auto& corner : piece.mesh->Vertices()) {
            ASSERT_GE(corner.uv.x, 0);
            ASSERT_LE(corner.uv.x, 1);
            if (piece.bone == RobotSkeleton::Neck) neck = std::min(neck, corner.uv.x);
            if (piece.bone == RobotSkeleton::Head && corner.place.y > top) top = corner.place.y, crown = corner.uv.x;
        }
    }
    EXPECT_GT(crown, 0.95f);
    EXPECT_LT(neck, 0.4f);
}

TEST(RobotBody, LosesItsLoosePartsAndGetsThemBack) {
    auto* body = SceneObject::New("Robot")->Add<RobotBody>("karvanth");
    auto shown = [&] {
        int count = 0;
        for (RobotPiece* piece : body->Object().GetAllInChildren<RobotPiece>()) count += !piece->isLost;
        return count;
    };
    int whole = shown();
    body->SetHealth(0.1f);
    EXPECT_LT(shown(), whole);
    EXPECT_TRUE(FindAll<RobotDebris>().empty()) << "the robot has appeared without these parts";
    body->Restore();
    EXPECT_EQ(shown(), whole);
    body->SetHealth(0.1f);
    EXPECT_FALSE(FindAll<RobotDebris>().empty());

    RobotTearing::ClearAway();
    engine::RunFrames(1);
    EXPECT_TRUE(FindAll<RobotDebris>().empty()) << "parts would lie beside the winner on the page with the results";
}

TEST(RobotBody, IsWholeAgainInTheNextRound) {
    auto build = std::exchange(NormalRobotConfig::buildBody, [](RobotConfig& robot) {
        robot.Torso->Add<RobotBody>(robot.RobotInformation()->Look());
        robot.m_charController = robot.Torso->Add<QuickCharacterController>();
        robot.m_charController->Reset();
    });
    NormalRobotConfig robot(CharMasterCollection::Instance().m_CharCollection[0], eRobotType::OPPONENT_ROBOT);
    NormalRobotConfig::buildBody = build;
    QuickCharacterController& model = *robot.m_charController;
    const RobotPiece& head = *robot.Head->Get<RobotPiece>();
    model.StartRipOffAnimation("Torn_Head", eRipOff::Head);
    model.EnableRipOffBodyPart("Torn_Head");
    robot.L_Leg->SetActive(false);
    model.EnableDisableMeshRender(false);  // hides the robot for a moment, as for the winner's picture
    model.EnableDisableMeshRender(true);
    EXPECT_TRUE(head.isLost) << "the torn head hangs by its cables";
    robot.EnableAllRipOffBodyPart(), model.TakeBackTornParts();
    EXPECT_FALSE(head.isLost);
    EXPECT_TRUE(robot.L_Leg->IsActive());
    EXPECT_FALSE(model.FindWeapon("Torn_Head")->IsActive());
}

// Checks each outfit, also after parts have come off that carried others.
TEST(RobotBody, HasNoFloatingParts) {
    std::set<std::string> looks;
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection)
        for (auto outfit : Outfits::Of(robot->m_prefabName)) looks.insert(Outfits::LookOf(robot->m_prefabName, outfit));
    // This robot is a satellite with separate rings around it.
    std::erase_if(looks, [](auto& look) { return look.starts_with("orbita2"); });
    EXPECT_EQ(looks.size(), 58u);
    for (const std::string& look : looks)
        for (const FloatingPart& part : FindFloatingParts(*RobotLook::Find(look)))
            ADD_FAILURE() << fmt::format("{}, {} at {:.2f},{:.2f},{:.2f}{}", look, RobotSkeleton::Name(part.bone),
                                         part.at.x, part.at.y, part.at.z, part.loose ? ", loose" : "");
}

// A camera may have to leave more room at one edge, for texts.
TEST(RobotBody, ACameraKeepsAllPointsInTheFreePartOfThePicture) {
    constexpr float shape = 16.0f / 9, view = 0.4f;
    constexpr FightLens::Edges::Free free{0.8f, 0.84f, 0.5f};
    const std::vector<glm::vec3> points{{-1, 0.4f, 0}, {2, 1, 0.5f}, {0.3f, 4, 1}, {0.5f, 3, -0.6f}};
    FightLens::Edges edges(view, shape, free);
    for (glm::vec3 point : points) edges.Widen(point, 0), edges.Raise(point), edges.Lower(point);
    const glm::vec3 eye = edges.Nearest() * glm::vec3(1, 1, -1);
    float nearest = 0;
    for (glm::vec3 point : points) {
        const glm::vec3 way = point - eye;
        const glm::vec2 at = glm::vec2(way) / (way.z * view * glm::vec2(shape, 1));
        EXPECT_LE(std::abs(at.x), free.beside + 0.001f);
        EXPECT_LE(at.y, free.above + 0.001f);
        EXPECT_GE(at.y, -free.below - 0.001f);
        nearest = std::max(nearest, at.y / free.above);
    }
    EXPECT_GT(nearest, 0.99f) << "the camera is as near as it can be";
}

// The robots stand below the health bars and between the words at the sides, and aren't small.
TEST(RobotBody, TwoWaitingRobotsFillThePicture) {
    constexpr float shape = 16.0f / 9;
    for (auto [left, right] : {std::pair("k7r", "tavro"), {"hopsy", "kolos90"}, {"orbita2", "gravecaller"}})
        for (float apart : {1.4f, 2.6f, 4.5f}) {
            SCOPED_TRACE(fmt::format("{} and {}, {} m apart", left, right, apart));
            std::array<const RobotBody*, 2> robots{};
            for (std::size_t i : {0u, 1u}) {
                SceneObject* object = SceneObject::New("Robot");
                object->transform.SetPosition({(i ? 0.5f : -0.5f) * apart, 0, 0});
                object->transform.SetAngles({0, i ? -90 : 90, 0});
                auto* body = object->Add<RobotBody>(i ? right : left);
                body->Show("Stance", 0);
                robots[i] = body;
            }
            FightLens lens;
            lens.Follow(robots, shape);
            const float half = std::tan(glm::radians(FightLens::View / 2));
            auto seen = [&](const RobotBody& robot, int part) {
                glm::vec3 at = glm::inverse(lens.turn) * (robot.Joint(part)->transform.Position() - lens.eye);
                return glm::vec2(at.x / shape, at.y) / (at.z * half);
            };
            float tallest = 0;
            for (const RobotBody* robot : robots) {
                glm::vec2 head = seen(*robot, RobotSkeleton::Head);
                EXPECT_LT(head.y, 0.7f);
                EXPECT_LT(std::abs(head.x), 0.78f);
                tallest = std::max(tallest, head.y - seen(*robot, RobotSkeleton::Pelvis).y);
            }
            EXPECT_GT(tallest, 0.5f) << "from hip to head a quarter of the picture";
            for (const RobotBody* robot : robots) Destroy(&robot->Object());
        }
}
