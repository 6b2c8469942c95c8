#pragma once

class RobotLook;

// Calculates how much light reaches each corner of a robot's solids past the other solids, and stores it in the
// corners. At low quality, there are no other shadows in creases and joints. Called once, when the robot is built.
void BakeShade(const RobotLook& look);
