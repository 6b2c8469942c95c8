#pragma once
#include "engine/scene/Component.h"

class AnimationController;
enum class CharacterState : int;

// Hears of both fighters: the AI of the opponent's active robot is set on the two of them.
class AnimationControllerObserver : public Component {
public:
    virtual void StateSet(CharacterState state, AnimationController* objAC) = 0;  // after every change of state
    virtual void Collided() = 0;                                                  // root motion ran into something
    virtual void OnHitFrame(AnimationController* objAC) = 0;
    virtual bool RipCondition() = 0;  // true: the AI rips the player's last robot apart, no plain knock-out follows
    virtual void CheckHitStatus(CharacterState newState) = 0;
    virtual void ResetDecisions() = 0;
};
