#pragma once

struct Pose;
class RobotLook;

// Moves arms out of the trunk and the head, however wide a robot is built.
struct ArmRoom {
    static void Apply(Pose& pose, const RobotLook& look);
};
