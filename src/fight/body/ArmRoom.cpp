#include "fight/body/ArmRoom.h"

#include <cmath>
#include <glm/glm.hpp>
#include <utility>

#include "fight/body/RobotLook.h"

namespace {

using S = RobotSkeleton;
// A share of half the trunk's depth. An arm inside the trunk that is further than this behind its middle is moved out
// to the back, any other arm to the front.
constexpr float Behind = 0.6f;
// Share of the way from the trunk's middle to its surface. An arm that is nearer to the middle is moved out only in
// part, because it would jump from one side to the other.
constexpr float Through = 0.5f;

struct ArmJoints {
    std::array<glm::vec3, S::BoneCount> places;
    std::array<glm::quat, S::BoneCount> turns;

    ArmJoints(const Pose& pose, const RobotSkeleton& build) {
        S::Turned turned = build.Solve(pose);
        places[S::Pelvis] = turned.pelvis, turns[S::Pelvis] = turned.turns[S::Pelvis];
        for (int bone = S::Pelvis + 1; bone < S::BoneCount; ++bone) {
            int above = S::Parent(bone);
            places[bone] = places[above] + turns[above] * build.rest[bone];
            turns[bone] = turns[above] * turned.turns[bone];
        }
    }
};

struct Ball {
    glm::vec3 middle;
    float radius;
};

// How the ball has to move to leave this part of the body, at the same height.
glm::vec3 WayOut(const Ball& ball, const RobotLook::Bulk& bulk, float behind) {
    glm::vec3 off = ball.middle - bulk.middle;
    off.z += bulk.half.z * behind;
    glm::vec3 room = bulk.half * glm::vec3(1, 1, off.z > 0 ? 1 + behind : 1 - behind) + ball.radius;
    glm::vec3 share = glm::pow(glm::abs(off) / room, glm::vec3(3));  // the part's form is between a ball and a box
    float aside = share.x + share.z;
    if (aside + share.y >= 1 || aside < 1e-6f) return glm::vec3(0);
    float in = std::cbrt(aside / (1 - share.y));  // how far out the ball is: 0 in the middle, 1 at the surface
    return (1 / in - 1) * glm::smoothstep(0.0f, Through, in) * glm::vec3(off.x, 0, off.z);
}

struct Ways {
    glm::vec3 sum{0};
    float weight = 0;
    void Add(glm::vec3 way) { sum += way * glm::dot(way, way), weight += glm::dot(way, way); }
    glm::vec3 Mean() const { return weight > 0 ? sum / weight : sum; }
};

void Leave(Ways& ways, const Ball& ball, const ArmJoints& joints, const RobotLook& look) {
    for (int bone : {S::Pelvis, S::Spine, S::Spine1, S::Spine2, S::Neck, S::Head, S::LThigh, S::RThigh}) {
        const RobotLook::Bulk& bulk = look.BulkOf(bone);
        if (bulk.half.x * bulk.half.y * bulk.half.z <= 0) continue;
        Ball there{glm::inverse(joints.turns[bone]) * (ball.middle - joints.places[bone]), ball.radius};
        ways.Add(joints.turns[bone] * WayOut(there, bulk, bone <= S::Head ? Behind : 0));
    }
}

// How far the ball has to move down and forwards, as seen by the camera, until it no longer hides the face from the
// camera.
glm::vec3 WayOffFace(const Ball& ball, const Ball& face, glm::vec3 toCamera) {
    // Metres; a ball that is nearer to the camera than the face by this much is moved all the way.
    constexpr float Nearer = 0.06f;
    const glm::vec3 lower(0, -1.5f, 0.8f), off = ball.middle - face.middle;
    const glm::vec3 way = glm::normalize(lower - toCamera * glm::dot(lower, toCamera));
    const float before = glm::dot(off, toCamera), room = face.radius + ball.radius;
    const glm::vec3 seen = off - toCamera * before;
    const float along = glm::dot(seen, way), aside = glm::dot(seen, seen) - along * along;
    if (aside >= room * room) return glm::vec3(0);
    return way * (std::max(std::sqrt(room * room - aside) - along, 0.0f) * glm::smoothstep(-Nearer, Nearer, before));
}

Ball FaceOf(const ArmJoints& joints, const RobotLook& look) {
    const RobotLook::Bulk& head = look.BulkOf(S::Head);
    return {joints.places[S::Head] + joints.turns[S::Head] * head.middle,
            std::max(std::min(head.half.y, head.half.z), 0.065f * look.height)};
}

}  // namespace

void ArmRoom::LowerShoulder(Pose& pose, const RobotLook& look, glm::vec3 toCamera, glm::vec2 arms) {
    // In degrees; how far the arm must be in the way for that, as a share of the height; the elbow's lowest angle.
    constexpr float Most = 22, Fully = 0.035f, Lowest = 10;
    if (arms == glm::vec2(0)) return;
    const ArmJoints joints(pose, look.skeleton);
    const Ball face = FaceOf(joints, look);
    glm::vec3 limbs = pose.Get(Pose::Limbs);
    float lean = 0;
    for (int arm : {S::LUpperArm, S::RUpperArm}) {
        const glm::vec3 shoulder = joints.places[arm], elbow = joints.places[arm + 1], wrist = joints.places[arm + 2];
        float covers = 0;
        for (glm::vec3 middle : {shoulder, glm::mix(shoulder, elbow, 0.35f), glm::mix(shoulder, elbow, 0.7f), elbow,
                                 glm::mix(elbow, wrist, 0.5f)})
            covers = std::max(covers, glm::length(WayOffFace({middle, 0.06f * look.height}, face, toCamera)));
        const bool isLeft = arm == S::LUpperArm;
        const float share = (isLeft ? arms.x : arms.y) * std::min(covers / (Fully * look.height), 1.0f);
        lean += isLeft ? share : -share;
        float& lift = isLeft ? limbs.x : limbs.y;
        lift -= std::max(lift - Lowest, 0.0f) * share;
    }
    pose.Set(Pose::Chest, pose.Get(Pose::Chest) + glm::vec3(0, 0, Most * lean));
    pose.Set(Pose::Limbs, limbs);
}

void ArmRoom::ShowFace(Pose& pose, const RobotLook& look, glm::vec3 toCamera, glm::vec2 strikes, float widest) {
    const glm::quat whole = glm::angleAxis(glm::radians(pose.Get(Pose::Extra).z), glm::vec3(0, 1, 0));
    bool isHidden = true;
    // Repeated, because an elbow follows its hand only in part.
    for (int i = 0; i < 3 && std::exchange(isHidden, false); ++i) {
        const ArmJoints joints(pose, look.skeleton);
        const Ball face = FaceOf(joints, look);
        const float stands = glm::smoothstep(0.4f, 0.6f, face.middle.y / look.HeightOf(S::Head));
        for (int hand : {S::LHand, S::RHand}) {
            const glm::vec3 wrist = joints.places[hand], elbow = joints.places[hand - 1];
            const float half = look.Depth(hand) / 2, thick = std::max(look.Spread(hand - 1), look.height * 0.04f);
            const float fist = std::min(std::max(look.Spread(hand), half), widest * look.height);
            glm::vec3 move = WayOffFace({wrist + joints.turns[hand] * glm::vec3(0, -half, 0), fist}, face, toCamera);
            for (float part : {0.25f, 0.5f, 0.75f}) {
                const glm::vec3 off = WayOffFace({glm::mix(elbow, wrist, part), thick}, face, toCamera);
                if (glm::length(off) > glm::length(move)) move = off;
            }
            const Pose::Slot slot = hand == S::LHand ? Pose::LeftHand : Pose::RightHand;
            move *= 1 - (hand == S::LHand ? strikes.x : strikes.y);
            pose.Set(slot, pose.Get(slot) + glm::inverse(whole) * move * (stands / look.skeleton.armLength));
            isHidden |= move != glm::vec3(0);
        }
    }
}

void ArmRoom::Apply(Pose& pose, const RobotLook& look, float gap) {
    glm::quat whole = glm::angleAxis(glm::radians(pose.Get(Pose::Extra).z), glm::vec3(0, 1, 0));
    bool isInside = true;
    // Repeated, because the way out of one part may lead into the next.
    for (int i = 0; i < 4 && std::exchange(isInside, false); ++i) {
        ArmJoints joints(pose, look.skeleton);
        for (int hand : {S::LHand, S::RHand}) {
            glm::vec3 wrist = joints.places[hand], elbow = joints.places[hand - 1];
            float half = look.Depth(hand) / 2;
            Ball fist{wrist + joints.turns[hand] * glm::vec3(0, -half, 0), half + look.height * gap};
            Ball forearm{(wrist + elbow) / 2.0f, look.height * 0.035f};
            Ways ways;
            Leave(ways, fist, joints, look), Leave(ways, forearm, joints, look);
            Pose::Slot slot = hand == S::LHand ? Pose::LeftHand : Pose::RightHand;
            pose.Set(slot, pose.Get(slot) + glm::inverse(whole) * ways.Mean() / look.skeleton.armLength);
            isInside |= ways.weight > 0;
        }
    }
}
