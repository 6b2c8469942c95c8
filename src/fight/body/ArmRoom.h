#pragma once

struct Pose;
class RobotLook;

// Arms lie before the trunk and the head, and never inside them, however wide the robot is built.
struct ArmRoom {
    static void Apply(Pose& pose, const RobotLook& look);
};
