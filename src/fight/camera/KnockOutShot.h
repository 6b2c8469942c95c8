#pragma once
#include <string_view>

#include "fight/camera/BodiesSeen.h"

// The picture of the hit that decides a fight.
namespace KnockOutShot {

// Holds both robots in this picture for some seconds of real time. Of many camera positions, returns the one that shows
// the fist, the head that it hits and both faces best.
BodiesSeen::Lens Show(RobotBody& winner, RobotBody& beaten, std::string_view kind, float seconds, float shape);

// The place where text of this size hides the robots least. Sizes and places are shares of half the picture.
struct Room {
    glm::vec2 place{0, -0.8f};
    float scale = 1;    // by which the text can be larger
    float cost = 1e6f;  // how much of the robots it hides, and how far it is from the usual place
};
Room RoomFor(const BodiesSeen& robots, glm::vec2 size);

}  // namespace KnockOutShot
