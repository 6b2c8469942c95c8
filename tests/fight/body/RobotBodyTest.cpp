#include "fight/body/RobotBody.h"

#include "Test.h"
#include "engine/base/Files.h"
#include "fight/body/RobotLook.h"
#include "fight/body/RobotMotion.h"
#include "fight/moves/MoveTypes.h"

namespace {

// Where a joint stands at a moment of a clip, in front of the robot's own place.
glm::vec3 JointAt(RobotBody& body, std::string_view clip, float seconds, int bone) {
    body.Show(clip, seconds);
    return body.Joint(bone)->transform.Position();
}

}  // namespace

TEST(RobotBody, EveryMoveOfTheFightHasItsOwnMovement) {
    const PoseBook& book = PoseBook::Get();
    for (eZELTMoveName move : EnumValues<eZELTMoveName>()) {
        std::string name(NameOf(move));
        if (name == "None" || name == "MAX" || name == "Common_Stance") continue;
        EXPECT_NE(book.Find(name), book.Find("Common_Stance")) << name;
    }
}

TEST(RobotBody, EveryRobotIsWholeAndNeedsNoWindow) {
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

TEST(RobotBody, BlowsReachAndBeatenRobotsLie) {
    auto* body = SceneObject::New("Robot")->Add<RobotBody>("k7r");
    float height = body->Look().height, arm = body->Look().skeleton.armLength;
    EXPECT_LT(JointAt(*body, "Common_T2T_LeftPunch_action", 0, RobotSkeleton::LHand).z, arm * 0.9f);
    EXPECT_GT(JointAt(*body, "Common_T2T_LeftPunch_action", 0.22f, RobotSkeleton::LHand).z, arm * 1.1f);
    EXPECT_GT(JointAt(*body, "Common_T2T_RightPunch_action", 0.30f, RobotSkeleton::RHand).z, arm * 1.1f);
    EXPECT_LT(JointAt(*body, "Common_FallDown", 1.2f, RobotSkeleton::Head).y, height * 0.2f);
    EXPECT_GT(JointAt(*body, "Common_GetUp", 0.8f, RobotSkeleton::Head).y, height * 0.7f);
    EXPECT_NEAR(JointAt(*body, "Common_Stance", 0, RobotSkeleton::LFoot).y, body->Look().skeleton.footHeight, 0.02f);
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
    body->Restore();
    EXPECT_EQ(shown(), whole);
}
