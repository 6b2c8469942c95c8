#include "fight/body/RobotBody.h"

#include "Test.h"
#include "characters/CharMasterCollection.h"
#include "characters/Outfits.h"
#include "engine/base/Files.h"
#include "fight/CharacterState.h"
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

// A wrong word in an outfit is a logged error.
TEST(RobotBody, EveryRobotHasTwoOutfitsThatFit) {
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection) {
        if (robot->m_prefabName == "platzhalter") continue;
        auto outfits = Outfits::Of(robot->m_prefabName);
        EXPECT_GE(outfits.size(), 2u) << robot->m_prefabName;
        for (auto outfit : outfits)
            EXPECT_FALSE(RobotLook::Find(Outfits::LookOf(robot->m_prefabName, outfit))->pieces.empty());
    }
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

// In one and the same body, so that only the movement tells them apart.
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

// Half turned to those who look on, at the robot's right: so its eyes are seen in guards and blows.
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

TEST(RobotBody, TheLastBlowMeetsWhoeverItIs) {
    using enum CharacterState;
    for (auto [giver, taker] : {std::pair("k7r", "gourdhelm"), std::pair("hopsy", "kolos90"),
                                std::pair("kolos90", "hopsy"), std::pair("bulwark", "bulwark")})
        for (CharacterState blow : {LeftPunch, RightHook, LeftUppercut}) {
            auto* one = SceneObject::New("Giver")->Add<RobotBody>(giver);
            auto* two = SceneObject::New("Taker")->Add<RobotBody>(taker);
            two->transform().SetPosition({0, 0, 1.8f});
            two->transform().SetAngles({0, 180, 0});
            std::string move(NameOf(blow));
            two->Show(move + "_finished", 0.5f), one->Show(move + "_finish", 0.5f);
            Pose pose = RobotMotion::At(move + "_finish", 0.5f, 0, one->Look(), false);
            FistAim fists;
            fists.StretchOut(pose, *one, *two, blow);
            one->SetPose(pose);
            int hand = blow == RightHook ? RobotSkeleton::RHand : RobotSkeleton::LHand;
            float apart = glm::distance(one->Joint(hand)->transform.Position(), fists.Contact());
            EXPECT_LT(apart, one->Look().Depth(hand) + 0.1f) << giver << " strikes " << taker << " with " << move;
        }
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
