#pragma once
#include <string_view>

#include "fight/body/RobotPose.h"

class RobotLook;

// A robot's pose at a moment of a clip.
class RobotMotion {
public:
    // `length`: how long the whole clip takes; 0: as long as the movement itself.
    static Pose At(std::string_view clip, float seconds, float length, const RobotLook& look, bool mirrored);
    // Turns a fighting robot halfway towards the camera, which is at its right side.
    static void FaceOut(Pose& pose);
    // The robot breathes, and shifts its weight. `atRest`: how much of its idle movement is visible.
    static void Breathe(Pose& pose, double time, const RobotLook& look, float atRest = 1);
};
