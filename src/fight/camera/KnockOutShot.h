#pragma once
#include <string_view>

#include "fight/camera/BodiesSeen.h"

namespace KnockOutShot {

// Holds both robots for some seconds of real time. Returns a camera position that shows the fist and the faces.
BodiesSeen::Lens Show(RobotBody& winner, RobotBody& beaten, std::string_view kind, float seconds, float shape);

// A position where text of this size hides little of the robots. Sizes and positions are shares of half the picture.
struct Room {
    glm::vec2 place{0, -0.8f};
    float scale = 1;
    // Higher if the text hides more of the robots, is smaller, or is further from its usual position.
    float cost = 1e6f;
};
Room RoomFor(const BodiesSeen& robots, glm::vec2 size);

}  // namespace KnockOutShot
