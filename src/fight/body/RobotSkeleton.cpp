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

// A limb with two segments that reaches from `from` towards `to`. Its middle joint is on the side of `bend`.
struct Reach {
    glm::quat upper, lower;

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

namespace {

struct Joints {
    const RobotSkeleton& build;
    const Pose& pose;
    glm::quat whole = Turn({0, pose.Get(Pose::Extra).z, 0}), chest = whole * Turn(pose.Get(Pose::Chest));
    std::array<glm::quat, B::BoneCount> turns{};
    std::array<glm::vec3, B::BoneCount> places{};

    void Place(int bone) {
        int parent = B::Parent(bone);
        places[bone] = places[parent] + turns[parent] * build.rest[bone];
    }

    glm::vec3 Ankle(bool left) const {
        glm::vec3 foot = pose.Get(left ? Pose::LeftFoot : Pose::RightFoot) * build.legLength;
        float heel = glm::clamp(pose.Get(left ? Pose::LeftToes : Pose::RightToes).x / 15, 0.0f, 5.99f);
        auto step = std::size_t(heel);
        float lift = glm::mix(build.heelLifts[step], build.heelLifts[step + 1], heel - float(step));
        return foot + glm::vec3(0, build.footHeight + lift, 0);
    }

    // The hips sink if a foot on the floor is far away.
    glm::vec3 Hips() const {
        constexpr float OnFloor = 0.015f, Widest = 0.45f;  // in leg lengths
        glm::vec3 hips = build.rest[B::Pelvis] + pose.Get(Pose::Hips) * build.legLength;
        for (int side : {-1, 1}) {
            glm::vec3 off = Ankle(side < 0) - hips - glm::vec3(build.rest[side < 0 ? B::LThigh : B::RThigh].x, 0, 0);
            bool stands = pose.Get(side < 0 ? Pose::LeftFoot : Pose::RightFoot).y < OnFloor;
            float apart = std::min(std::hypot(off.x, off.z) / build.legLength, Widest);
            if (stands) hips.y += std::min(std::sqrt(1 - apart * apart) * build.legLength + off.y, 0.0f);
        }
        return hips;
    }

    void SolveTrunk() {
        glm::quat hips = whole * Turn(pose.Get(Pose::HipTurn)), head = whole * Turn(pose.Get(Pose::Head));
        places[B::Pelvis] = whole * Hips();
        turns[B::Pelvis] = hips;
        for (int i = 1; i <= 3; ++i) {
            Place(B::Pelvis + i);
            turns[B::Pelvis + i] = glm::slerp(hips, chest, i / 3.0f);
        }
        Place(B::Neck), turns[B::Neck] = glm::slerp(chest, head, 0.5f);
        Place(B::Head), turns[B::Head] = head;
    }

    // `side`: -1 left, 1 right. Returns the hand's position.
    glm::vec3 SolveArm(int side) {
        bool left = side < 0;
        int arm = left ? B::LClavicle : B::RClavicle;
        glm::vec3 hand = pose.Get(left ? Pose::LeftHand : Pose::RightHand), limbs = pose.Get(Pose::Limbs);
        glm::vec3 pull = glm::clamp(hand, glm::vec3(-1), glm::vec3(1));
        Place(arm);
        turns[arm] = chest * Turn({0, -side * pull.z * 14.0f, side * std::max(pull.y, -0.2f) * 14.0f});
        Place(arm + 1);
        glm::vec3 shoulder = places[arm + 1], upper = build.rest[arm + 2], lower = build.rest[arm + 3];
        float lift = glm::radians(left ? limbs.x : limbs.y);
        glm::vec3 bend = whole * glm::vec3(side * (0.35f + std::sin(lift)), -std::cos(lift), -0.45f);
        Reach reach(shoulder, shoulder + whole * (hand * build.armLength), -upper.y, -lower.y, bend, false);
        turns[arm + 1] = reach.upper, turns[arm + 2] = reach.lower;
        turns[arm + 3] =
            reach.lower * Turn(pose.Get(left ? Pose::LeftWrist : Pose::RightWrist) * glm::vec3(1, side, side));
        return shoulder + reach.upper * upper + reach.lower * lower;
    }

    // A foot that is too far away is moved nearer, at the same height.
    glm::vec3 InReach(glm::vec3 hip, glm::vec3 foot) const {
        glm::vec3 way = foot - hip;
        float most = std::sqrt(std::max(build.legLength * build.legLength - way.y * way.y, 0.0f));
        float far = std::hypot(way.x, way.z), share = far > most ? most / far : 1;
        return hip + way * glm::vec3(share, 1, share);
    }

    void SolveLeg(int side) {
        bool left = side < 0;
        int leg = left ? B::LThigh : B::RThigh;
        Place(leg);
        glm::vec3 toes = pose.Get(left ? Pose::LeftToes : Pose::RightToes);
        glm::vec3 knee = whole * Turn({0, toes.y * 0.6f + side * pose.Get(Pose::Limbs).z, 0}) * glm::vec3(0, 0.15f, 1);
        Reach stride(places[leg], InReach(places[leg], whole * Ankle(left)), -build.rest[leg + 1].y,
                     -build.rest[leg + 2].y, knee, true);
        turns[leg] = stride.upper, turns[leg + 1] = stride.lower;
        turns[leg + 2] = whole * Turn(toes);
    }
};

}  // namespace

RobotSkeleton::Turned RobotSkeleton::Solve(const Pose& pose) const {
    Joints joints{*this, pose};
    Turned result;
    joints.SolveTrunk();
    result.pelvis = joints.places[Pelvis];
    for (int side : {-1, 1}) {
        result.hands[side > 0] = joints.SolveArm(side);
        joints.SolveLeg(side);
    }
    for (int bone = 0; bone < BoneCount; ++bone) {
        glm::quat turn = joints.turns[bone];
        result.turns[bone] = Parent(bone) == None ? turn : glm::inverse(joints.turns[Parent(bone)]) * turn;
    }
    return result;
}
