#pragma once
#include "fight/body/WeaponScript.h"

class AnimationController;

// Tears a part off a robot. The winner keeps the torn part in its hand, or the part falls down in pieces.
namespace RobotTearing {

void TearOff(AnimationController& robot, eRipOff part);
void LetGo();      // the winner drops the part
void ClearAway();  // removes the part in the winner's hand, and all parts that lie about

}  // namespace RobotTearing
