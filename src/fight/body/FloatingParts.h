#pragma once
#include <glm/vec3.hpp>
#include <vector>

class RobotLook;

// `at` is relative to the joint. `at` and `size` are in metres for a robot that is two metres tall.
struct FloatingPart {
    int bone;
    int loose;  // the number of the part that comes off, or 0
    glm::vec3 at, size;
};

// Finds parts that hang in the air beside a robot.
std::vector<FloatingPart> FindFloatingParts(const RobotLook& look);
