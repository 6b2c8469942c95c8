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
    float cost = 1e6f;  // how much of the robots the text hides, and how far it is from the usual position
};
Room RoomFor(const BodiesSeen& robots, glm::vec2 size);

}  // namespace KnockOutShot
