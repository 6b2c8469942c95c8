#pragma once
#include <glm/vec3.hpp>
#include <vector>

class RobotLook;

// Solids that touch nothing else of a robot, as its file measures them: from their joint, for one two metres tall.
struct FloatingPart {
    int bone;
    int loose;  // the number of the part that comes off, or 0
    glm::vec3 at, size;
};

// What hangs in the air beside a robot, a centimetre off or more, whichever of its loose parts have come off: each of
// them has to hold on to what is fixed.
std::vector<FloatingPart> FindFloatingParts(const RobotLook& look);
