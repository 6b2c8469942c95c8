#pragma once
#include <glm/vec3.hpp>

#include "fight/body/RobotPose.h"

class AnimationController;
class RobotBody;

// Brings a blow's fist to whom it hits, whatever the two robots' builds, and lets no hand go into him. Only looks: who
// is hit is for the rules.
class FistAim {
public:
    // `struck`: the pose in which the blow lands.
    void Apply(Pose& pose, const Pose& struck, const RobotBody& own, AnimationController& fighter);
    // Where the last fist has met its opponent, in the world.
    glm::vec3 Contact() const { return contact_; }

private:
    glm::vec3 contact_{0, 0, 0}, met_{0, 0, 0};
    bool hasMet_ = false;
};
