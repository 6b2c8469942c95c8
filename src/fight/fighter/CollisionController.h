#pragma once
#include "engine/scene/Component.h"

class AnimationController;
enum class CharacterState : int;

// What a robot does when the opponent's attack reaches it.
class CollisionController : public Component {
public:
    // Puts the robot into its reaction to the attack. Returns false if it doesn't react.
    bool CollisionDetection();
    static CharacterState GetReactionState(CharacterState opponentState, CharacterState myState,
                                           bool inBackward = false);
    static bool CanGuardStop(CharacterState attack);

    void Created() override;

    Ref<AnimationController> myAnimController;
};
