#pragma once
#include "fight/body/WeaponScript.h"

class AnimationController;

// Tears a part off a robot: sparks fly, its own part is hidden until the round is over, and what was there stays in the
// winner's hand, or falls as loose pieces.
namespace RobotTearing {

void TearOff(AnimationController& robot, eRipOff part);
void LetGo();  // the winner needs both hands

}  // namespace RobotTearing
