#pragma once
#include <string>
#include <string_view>

#include "fight/body/RobotPose.h"

class RobotLook;

// Turns clips and their times into a robot's pose: the shared movements, in this robot's own temper.
class RobotMotion {
public:
    // `length` is that of the clip in the fight's data; 0: the movement's own.
    static Pose At(std::string_view clip, float seconds, float length, const RobotLook& look, bool mirrored);
    // Who fights shows himself to those who look on, at his right side: chest and face half turned there, that arm low.
    static void FaceOut(Pose& pose);
    // Small movement that never stops: it breathes, and its weight shifts.
    // `atRest`: how much of its own rhythm shows; none in a blow.
    static void Breathe(Pose& pose, double time, const RobotLook& look, float atRest = 1);
};
