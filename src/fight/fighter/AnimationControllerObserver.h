#pragma once
#include "engine/scene/Component.h"

class AnimationController;
enum class CharacterState : int;

// Receives events of both robots in the ring.
class AnimationControllerObserver : public Component {
public:
    virtual void StateSet(CharacterState state, AnimationController* objAC) = 0;
    virtual void Collided() = 0;  // one of the robots has reached a wall
    virtual void OnHitFrame(AnimationController* objAC) = 0;
    virtual bool RipCondition() = 0;  // true: the AI tears the player's last robot apart, instead of a normal knock-out
    virtual void CheckHitStatus(CharacterState newState) = 0;
    virtual void ResetDecisions() = 0;
};
