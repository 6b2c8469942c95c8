#pragma once

struct Pose;
class RobotLook;

// Moves a robot's arms out of its own trunk and head, however wide it is built.
struct ArmRoom {
    static void Apply(Pose& pose, const RobotLook& look);
};
