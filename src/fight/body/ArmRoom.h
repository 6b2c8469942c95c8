#pragma once
#include <glm/vec3.hpp>

struct Pose;
class RobotLook;

// Moves a robot's arms out of its own trunk and head, however wide it is built.
struct ArmRoom {
    static void Apply(Pose& pose, const RobotLook& look);
    // Lowers arms that hide the robot's own face from a camera in the direction `toCamera`.
    static void ShowFace(Pose& pose, const RobotLook& look, glm::vec3 toCamera);
};
