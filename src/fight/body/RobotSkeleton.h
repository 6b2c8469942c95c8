#pragma once
#include <array>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>
#include <string_view>

struct Pose;

// The joints of a robot. At rest it stands upright with its arms down, and each joint has the same axes as the robot.
struct RobotSkeleton {
    enum Bone {
        Pelvis,
        Spine,
        Spine1,
        Spine2,
        Neck,
        Head,
        LClavicle,
        LUpperArm,
        LForearm,
        LHand,
        RClavicle,
        RUpperArm,
        RForearm,
        RHand,
        LThigh,
        LCalf,
        LFoot,
        RThigh,
        RCalf,
        RFoot,
        BoneCount
    };
    static constexpr int None = -1;

    static std::string_view Name(int bone);  // for example "Robot L UpperArm"
    static int Find(std::string_view word);  // for example the bone of "LUpperArm", or None
    static int Parent(int bone);

    std::array<glm::vec3, BoneCount> rest{};
    float armLength = 1, legLength = 1, footHeight = 0.1f;
    std::array<float, 7> heelLifts{};  // how far the ankle rises with a raised heel, for each 15 degrees

    // Lengths, as shares of the whole height.
    struct Build {
        float leg = 0.47f, torso = 0.33f, neck = 0.04f, arm = 0.36f, shoulders = 0.27f, hips = 0.11f, foot = 0.05f;
    };
    void Make(float height, const Build& build);

    struct Turned {
        std::array<glm::quat, BoneCount> turns;
        glm::vec3 pelvis;
        glm::vec3 hands[2];  // in the robot's own space: left, right
    };
    Turned Solve(const Pose& pose) const;
};
