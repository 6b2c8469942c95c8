#pragma once
#include "engine/scene/Component.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/MoveSetScriptZELT.h"

// A routine waits until the robot's clip has come to that second, or is over: longer where it stands still in a blow.
struct ClipAt : Until {
    ClipAt(AnimationController* robot, float seconds)
        : Until([robot, seconds] {
              const MoveSetScriptZELT& clips = *robot->myMoveSet;
              return clips.GetCurrentAnimationTime() >= seconds || !clips.IsAnimationPlaying();
          }) {}
};
