#pragma once

class RobotLook;

// Stores in the corners of a robot's solids how much light reaches them past the other solids.
void BakeShade(const RobotLook& look);
