#pragma once
#include <glm/vec3.hpp>

#include "fight/body/RobotPose.h"

namespace engine {
class Transform;
}
class AnimationController;
class RobotBody;

// Makes the fist of an attack meet the opponent if the attack hits, and stop before the opponent if it misses. This
// only changes the picture.
class FistAim {
public:
    // `struck`: the pose at the moment of the hit. `seconds`: the moment of the clip that is shown.
    void Apply(Pose& pose, const Pose& struck, const RobotBody& own, AnimationController& fighter, float seconds);
    // A robot that is lifted up lies in the opponent's hands, whatever the sizes of both.
    static void Lie(Pose& pose, float share, const RobotBody& own, const RobotBody& other);
    static float LandsAt(const AnimationController& fighter);  // seconds into the fighter's clip until the attack hits
    // How near the moment of the hit is: 1 when the attack hits, 0 more than 0.1 seconds before or 0.16 seconds after.
    static float Lands(const AnimationController& fighter, float seconds);
    static void Grip(Pose& pose, float share, const RobotBody& own, const RobotBody& other,
                     const PoseTrack::Grip& grip);
    // Keeps the winner at arm's length from the robot that it tears apart. `time`: seconds since the tearing began.
    static void StandBack(Pose& pose, float time, const RobotBody& own, const RobotBody& other);
    // Keeps the fists off the opponent and its guard until the attack hits, which is in `left` seconds.
    static void HoldBack(Pose& pose, float left, const RobotBody& own, const AnimationController& opponent);
    // A robot that has torn off a part holds it up while it celebrates.
    static void ShowTrophy(Pose& pose, const RobotBody& own);
    // `behind`: how many metres behind the middle of the head the fist lands, seen from the camera.
    void StretchOut(Pose& pose, const RobotBody& own, const RobotBody& other, float behind);
    // The point in the scene where a fist has touched the opponent most recently.
    glm::vec3 Contact() const { return contact_; }

private:
    glm::vec3 contact_{0, 0, 0}, met_{0, 0, 0};
    bool hasMet_ = false, isInReach_ = true;
};

// Shows two robots further apart than they are for the rules if their trunks would be inside each other.
class TrunkRoom {
public:
    void Apply(Pose& pose, const RobotBody& own, const RobotBody& other);
    void Keep(Pose& pose, const RobotBody& own) const;

private:
    float back_ = 0;  // metres by which the robot is moved back
};

// Keeps the feet where they have come down. If the robot moves away from them, they follow with single steps.
class FootPlant {
public:
    // `firm`: 1 while an attack hits; then no steps are visible.
    void Apply(Pose& pose, const engine::Transform& robot, float legLength, float firm = 0);

private:
    struct Foot {
        glm::vec3 place{0, 0, 0};
        float step = 1;
        bool stands = false;
    };
    Foot feet_[2];
};
