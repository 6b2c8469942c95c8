#pragma once
#include "engine/scene/Component.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/MoveSetScriptZELT.h"

// Lets a routine wait until the robot's clip has played for `seconds`, or has ended.
struct ClipAt : Until {
    ClipAt(AnimationController* robot, float seconds)
        : Until([robot, seconds] {
              const MoveSetScriptZELT& clips = *robot->myMoveSet;
              return clips.GetCurrentAnimationTime() >= seconds || !clips.IsAnimationPlaying();
          }) {}
};
