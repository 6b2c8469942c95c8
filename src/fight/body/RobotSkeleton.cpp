#include "fight/body/RobotSkeleton.h"

#include <glm/glm.hpp>

#include "fight/body/RobotPose.h"

namespace {

using B = RobotSkeleton;

constexpr struct {
    std::string_view name;
    int parent;
} Bones[B::BoneCount] = {
    {"Robot Pelvis", B::None},         {"Robot Spine", B::Pelvis},         {"Robot Spine1", B::Spine},
    {"Robot Spine2", B::Spine1},       {"Robot Neck", B::Spine2},          {"Robot Head", B::Neck},
    {"Robot L Clavicle", B::Spine2},   {"Robot L UpperArm", B::LClavicle}, {"Robot L Forearm", B::LUpperArm},
    {"Robot L Hand", B::LForearm},     {"Robot R Clavicle", B::Spine2},    {"Robot R UpperArm", B::RClavicle},
    {"Robot R Forearm", B::RUpperArm}, {"Robot R Hand", B::RForearm},      {"Robot L Thigh", B::Pelvis},
    {"Robot L Calf", B::LThigh},       {"Robot L Foot", B::LCalf},         {"Robot R Thigh", B::Pelvis},
    {"Robot R Calf", B::RThigh},       {"Robot R Foot", B::RCalf}};

glm::quat Turn(glm::vec3 degrees) {
    glm::vec3 r = glm::radians(degrees);
    return glm::angleAxis(r.y, glm::vec3(0, 1, 0)) * glm::angleAxis(r.x, glm::vec3(1, 0, 0)) *
           glm::angleAxis(r.z, glm::vec3(0, 0, 1));
}

// A limb of two stretches from `from` towards `to`, with its middle joint on the side of `bend`.
struct Reach {
    glm::quat upper, lower;  // in the same space as the points

    Reach(glm::vec3 from, glm::vec3 to, float first, float second, glm::vec3 bend, bool frontIsBend) {
        glm::vec3 way = to - from;
        float far = glm::clamp(glm::length(way), std::abs(first - second) + 0.01f, (first + second) * 0.9995f);
        way = glm::length(way) > 1e-5f ? glm::normalize(way) : glm::vec3(0, -1, 0);
        bend -= way * glm::dot(bend, way);
        bend = glm::length(bend) > 1e-4f ? glm::normalize(bend) : glm::vec3(0, 0, frontIsBend ? 1 : -1);
        float along = (far * far + first * first - second * second) / (2 * far);
        float out = std::sqrt(std::max(first * first - along * along, 0.0f));
        glm::vec3 middle = from + way * along + bend * out;
        glm::vec3 front = frontIsBend ? bend : -bend;
        upper = Aim(middle - from, front);
        lower = Aim(from + way * far - middle, front);
    }
    // The stretch runs down the joint's own -y; its front looks along `front`.
    static glm::quat Aim(glm::vec3 down, glm::vec3 front) {
        glm::vec3 y = -glm::normalize(down), x = glm::normalize(glm::cross(y, front));
        return glm::normalize(glm::quat_cast(glm::mat3(x, y, glm::cross(x, y))));
    }
};

}  // namespace

std::string_view RobotSkeleton::Name(int bone) { return Bones[bone].name; }
int RobotSkeleton::Find(std::string_view word) {
    auto isThat = [&](std::string_view name) {
        std::size_t at = 0;
        for (char letter : name.substr(std::string_view("Robot ").size()))
            if (letter != ' ' && (at >= word.size() || word[at++] != letter)) return false;
        return at == word.size();
    };
    for (int bone = 0; bone < BoneCount; ++bone)
        if (isThat(Bones[bone].name)) return bone;
    return None;
}
int RobotSkeleton::Parent(int bone) { return Bones[bone].parent; }

void RobotSkeleton::Make(float height, const Build& b) {
    footHeight = b.foot * height;
    legLength = b.leg * height - footHeight;
    armLength = b.arm * height;
    float torso = b.torso * height, half = b.shoulders * height / 2;
    rest[Pelvis] = {0, b.leg * height, 0};
    rest[Spine] = {0, torso * 0.15f, 0};
    rest[Spine1] = {0, torso * 0.25f, 0};
    rest[Spine2] = {0, torso * 0.25f, 0};
    rest[Neck] = {0, torso * 0.42f, 0};
    rest[Head] = {0, b.neck * height, 0};
    for (int side : {-1, 1}) {
        int arm = side < 0 ? LClavicle : RClavicle, leg = side < 0 ? LThigh : RThigh;
        rest[arm] = {side * half * 0.35f, torso * 0.28f, 0};
        rest[arm + 1] = {side * half * 0.65f, 0, 0};
        rest[arm + 2] = {0, -armLength * 0.5f, 0};
        rest[arm + 3] = {0, -armLength * 0.5f, 0};
        rest[leg] = {side * b.hips * height / 2, 0, 0};
        rest[leg + 1] = {0, -legLength * 0.5f, 0};
        rest[leg + 2] = {0, -legLength * 0.5f, 0};
    }
}

RobotSkeleton::Turned RobotSkeleton::Solve(const Pose& pose) const {
    std::array<glm::quat, BoneCount> world;  // in the robot's own space
    std::array<glm::vec3, BoneCount> place;
    Turned result;
    glm::vec3 extra = pose.Get(Pose::Extra), limbs = pose.Get(Pose::Limbs);
    glm::quat whole = Turn({0, extra.z, 0});
    glm::quat hips = whole * Turn(pose.Get(Pose::HipTurn)), chest = whole * Turn(pose.Get(Pose::Chest));

    result.pelvis = rest[Pelvis] + whole * (pose.Get(Pose::Hips) * legLength);
    place[Pelvis] = result.pelvis, world[Pelvis] = hips;
    auto place_ = [&](int bone) { place[bone] = place[Parent(bone)] + world[Parent(bone)] * rest[bone]; };
    for (int i = 1; i <= 3; ++i) {
        place_(Pelvis + i);
        world[Pelvis + i] = glm::slerp(hips, chest, i / 3.0f);
    }
    glm::quat head = whole * Turn(pose.Get(Pose::Head));
    place_(Neck), world[Neck] = glm::slerp(chest, head, 0.5f);
    place_(Head), world[Head] = head;

    for (int side : {-1, 1}) {
        bool left = side < 0;
        int arm = left ? LClavicle : RClavicle, leg = left ? LThigh : RThigh;
        glm::vec3 hand = pose.Get(left ? Pose::LeftHand : Pose::RightHand);
        // The shoulder follows the hand a little: forwards in a punch, up when the arm is raised.
        glm::vec3 pull = glm::clamp(hand * glm::vec3(1, 1, 1), glm::vec3(-1), glm::vec3(1));
        place_(arm);
        world[arm] = chest * Turn({0, -side * pull.z * 14.0f, side * std::max(pull.y, -0.2f) * 14.0f});
        place_(arm + 1);
        glm::vec3 target = place[arm + 1] + whole * (hand * armLength);
        float lift = glm::radians(left ? limbs.x : limbs.y);
        glm::vec3 bend = whole * glm::vec3(side * (0.35f + std::sin(lift)), -std::cos(lift), -0.45f);
        Reach reach(place[arm + 1], target, -rest[arm + 2].y, -rest[arm + 3].y, bend, false);
        world[arm + 1] = reach.upper, world[arm + 2] = reach.lower;
        world[arm + 3] =
            reach.lower * Turn(pose.Get(left ? Pose::LeftWrist : Pose::RightWrist) * glm::vec3(1, side, side));
        result.hands[!left] = place[arm + 1] + reach.upper * rest[arm + 2] + reach.lower * rest[arm + 3];

        place_(leg);
        glm::vec3 foot = pose.Get(left ? Pose::LeftFoot : Pose::RightFoot) * legLength;
        glm::vec3 toes = pose.Get(left ? Pose::LeftToes : Pose::RightToes);
        foot.y += footHeight;
        // A raised heel lifts the ankle.
        foot.y += std::max(std::sin(glm::radians(toes.x)), 0.0f) * footHeight * 1.6f;
        glm::vec3 knee = whole * Turn({0, toes.y * 0.6f + side * limbs.z, 0}) * glm::vec3(0, 0.15f, 1);
        Reach stride(place[leg], whole * foot, -rest[leg + 1].y, -rest[leg + 2].y, knee, true);
        world[leg] = stride.upper, world[leg + 1] = stride.lower;
        world[leg + 2] = whole * Turn(toes);
    }
    for (int bone = 0; bone < BoneCount; ++bone)
        result.turns[bone] = Parent(bone) == None ? world[bone] : glm::inverse(world[Parent(bone)]) * world[bone];
    return result;
}
