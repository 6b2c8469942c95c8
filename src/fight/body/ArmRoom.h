#pragma once
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

struct Pose;
class RobotLook;

// Moves a robot's arms out of its own trunk and head, however wide it is built.
struct ArmRoom {
    // `gap`: the distance between a fist and the trunk, as a share of the height.
    static void Apply(Pose& pose, const RobotLook& look, float gap = 0.012f);
    // If an arm hides the face from a camera in the direction `toCamera`, lowers its elbow and leans the chest to its
    // side. `arms`: how far the left and the right arm may be lowered, from 0 to 1.
    static void LowerShoulder(Pose& pose, const RobotLook& look, glm::vec3 toCamera, glm::vec2 arms);
    // Lowers arms that hide the robot's own face from a camera in the direction `toCamera`. `strikes`: how far the left
    // and the right hand are in an attack, from 0 to 1; a hand that strikes stays where it is.
    // `widest`: the largest radius of a fist with what it holds that counts, as a share of the height.
    static void ShowFace(Pose& pose, const RobotLook& look, glm::vec3 toCamera, glm::vec2 strikes = glm::vec2(0),
                         float widest = 0.085f);
};
