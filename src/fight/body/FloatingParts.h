#pragma once
#include <glm/vec3.hpp>
#include <vector>

class RobotLook;

// Solids that touch nothing else of a robot. Their place is relative to their joint, for a robot that is two metres
// tall, as in its file.
struct FloatingPart {
    int bone;
    int loose;  // the number of the part that comes off, or 0
    glm::vec3 at, size;
};

// Finds parts that hang in the air beside a robot, at least a centimetre away from it. Each loose part has to hold on
// to fixed ones, because other loose parts may have come off.
std::vector<FloatingPart> FindFloatingParts(const RobotLook& look);
