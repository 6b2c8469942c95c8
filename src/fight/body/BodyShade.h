#pragma once

class RobotLook;

// Stores in the corners of a robot's solids how much light reaches them past nearby solids.
void BakeShade(const RobotLook& look);
