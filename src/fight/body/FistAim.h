#pragma once
#include <array>
#include <glm/vec3.hpp>

#include "fight/body/RobotPose.h"

namespace engine {
class Transform;
}
class AnimationController;
class RobotBody;
enum class CharacterState : int;

// Brings a blow's fist to whom it hits, whatever the two robots' builds, and lets no hand go into him. Only looks: who
// is hit is for the rules.
class FistAim {
public:
    // `struck`: the pose in which the blow lands. `seconds` of its clip are shown.
    void Apply(Pose& pose, const Pose& struck, const RobotBody& own, AnimationController& fighter, float seconds);
    // Who is lifted up lies in the hands of who lifts him, however tall the two are.
    static void Lie(Pose& pose, float share, const RobotBody& own, const RobotBody& other);
    static float LandsAt(const AnimationController& fighter);  // seconds into its clip
    // How near that moment is: 1 as it lands.
    static float Lands(const AnimationController& fighter, float seconds);
    // Both hands lie on joints of the other one.
    static void Grip(Pose& pose, float share, const RobotBody& own, const RobotBody& other,
                     const PoseTrack::Grip& grip);
    // No fist touches the other one, nor the arms of his guard, before its blow counts: so many seconds are left.
    static void HoldBack(Pose& pose, float left, const RobotBody& own, const AnimationController& opponent);
    // Who has torn something off holds it up while he celebrates.
    static void ShowTrophy(Pose& pose, const RobotBody& own);
    // The blow at its full stretch: he stands as far away as his arm is long, however the rules have placed him.
    // `behind`: how many metres behind the middle of the head it lands, as one looks on.
    void StretchOut(Pose& pose, const RobotBody& own, const RobotBody& other, float behind);
    // Where the last fist has met its opponent, in the world.
    glm::vec3 Contact() const { return contact_; }

private:
    glm::vec3 contact_{0, 0, 0}, met_{0, 0, 0};
    bool hasMet_ = false, isInReach_ = true;
};

// Two whose trunks would be inside one another stand further apart than the rules have them.
class TrunkRoom {
public:
    void Apply(Pose& pose, const RobotBody& own, const RobotBody& other);
    void Keep(Pose& pose, const RobotBody& own) const;  // as it stands by now

private:
    float back_ = 0;  // metres
};

// Feet stand where they have come down. When the robot is pushed or lunges away from them, they step after it, one at a
// time.
class FootPlant {
public:
    // `firm`: 1 for who stands in his blow; no step is seen then.
    void Apply(Pose& pose, const engine::Transform& robot, float legLength, float firm = 0);

private:
    struct Foot {
        glm::vec3 place{0, 0, 0};  // on the floor
        float step = 1;            // how much of its step is done
        bool stands = false;
    };
    Foot feet_[2];
};
