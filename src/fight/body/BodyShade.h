#pragma once

class RobotLook;

// Stores in each corner of a robot's solids how much light reaches it past the other solids.
void BakeShade(const RobotLook& look);
