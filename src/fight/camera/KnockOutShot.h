#pragma once
#include <string_view>

#include "fight/camera/BodiesSeen.h"

// How the blow that decides a fight is shown.
namespace KnockOutShot {

// Both stand in it for that long, in real time. Of many places for the lens it is the one from which the fist, the
// struck head and both faces are seen best, and large.
BodiesSeen::Lens Show(RobotBody& winner, RobotBody& beaten, std::string_view kind, float seconds, float shape);

// Where words of that size, in shares of the picture's half, cover no robot, or as little as can be.
struct Room {
    glm::vec2 place{0, -0.8f};
    float scale = 1;    // how large they can be there
    float cost = 1e6f;  // what they cover, and how far they are from where words belong
};
Room RoomFor(const BodiesSeen& robots, glm::vec2 size);

}  // namespace KnockOutShot
