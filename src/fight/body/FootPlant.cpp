#include "fight/body/FootPlant.h"

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/scene/Time.h"
#include "engine/scene/Transform.h"

namespace {

constexpr float StepSeconds = 0.14f, Farthest = 0.2f, TooFar = 1.2f;  // in leg's lengths

bool IsUpright(const Pose& pose) {
    glm::vec3 hips = pose.Get(Pose::Hips);
    return std::abs(pose.Get(Pose::HipTurn).x) < 40 && hips.y > -0.5f && hips.y < 0.06f;
}

}  // namespace

void FootPlant::Apply(Pose& pose, const engine::Transform& robot, float legLength) {
    float whole = glm::radians(pose.Get(Pose::Extra).z);
    glm::quat turn = glm::angleAxis(whole, glm::vec3(0, 1, 0));
    bool isUpright = IsUpright(pose) && std::abs(std::remainder(pose.Get(Pose::Extra).z, 360.0f)) < 3;
    for (int side : {0, 1}) {
        Foot &foot = feet_[side], &other = feet_[1 - side];
        Pose::Slot slot = side ? Pose::RightFoot : Pose::LeftFoot;
        glm::vec3 wanted = pose.Get(slot);
        glm::vec3 there = robot.ToWorld(turn * glm::vec3(wanted.x, 0, wanted.z) * legLength);
        glm::vec3 off = foot.place - there;
        float far = glm::length(off) / legLength;
        if (far > TooFar) off = {0, 0, 0}, foot.step = 1;
        bool isOnFloor = isUpright && wanted.y < 0.015f;
        bool mayStep = other.step >= 0.5f || far > 2 * Farthest;
        if (isOnFloor && foot.step >= 1 && far > Farthest && mayStep) foot.step = 0;
        if (!isOnFloor || !foot.stands || foot.step < 1) off *= std::exp(-Time::Delta() * 26);
        if (foot.step < 1) {
            foot.step = std::min(foot.step + Time::Delta() / StepSeconds, 1.0f);
            wanted.y += std::sqrt(std::sin(foot.step * glm::pi<float>())) * 0.07f;
        }
        foot.place = there + off, foot.stands = isOnFloor;
        glm::vec3 shift = glm::inverse(turn) * (glm::inverse(robot.Rotation()) * off) / legLength;
        pose.Set(slot, {wanted.x + shift.x, wanted.y, wanted.z + shift.z});
    }
}
