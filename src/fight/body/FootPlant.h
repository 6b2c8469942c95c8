#pragma once
#include <glm/vec3.hpp>

#include "fight/body/RobotPose.h"

namespace engine {
class Transform;
}

// Feet stand where they have come down. When the robot is pushed or lunges away from them, they step after it, one at a
// time.
class FootPlant {
public:
    void Apply(Pose& pose, const engine::Transform& robot, float legLength);

private:
    struct Foot {
        glm::vec3 place{0, 0, 0};  // on the floor
        float step = 1;            // how much of its step is done
        bool stands = false;
    };
    Foot feet_[2];
};
