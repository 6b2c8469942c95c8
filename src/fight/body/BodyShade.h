#pragma once

class RobotLook;

// How much light comes to each corner of a robot's solids, past those beside it: found once, when it is built, for
// pictures in which nothing else darkens its creases and joints.
void BakeShade(const RobotLook& look);
