#pragma once
#include <string_view>

#include "fight/body/RobotPose.h"

class RobotLook;

// A robot's pose at a moment of a clip: the movement that all robots share, changed by this robot's own manner.
class RobotMotion {
public:
    // `length`: of the clip in the fight's data. 0: the movement's own length.
    static Pose At(std::string_view clip, float seconds, float length, const RobotLook& look, bool mirrored);
    // Turns a fighting robot halfway towards the camera, which is at its right side.
    static void FaceOut(Pose& pose);
    // The robot breathes, and shifts its weight. `atRest`: how much of its idle movement is visible.
    static void Breathe(Pose& pose, double time, const RobotLook& look, float atRest = 1);
};
