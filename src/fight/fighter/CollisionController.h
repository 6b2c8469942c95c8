#pragma once

class AnimationController;
enum class CharacterState : int;

// What a robot does when the opponent's attack reaches it.
struct CollisionController {
    // The state in which the robot takes the opponent's attack. None: the attack goes past it.
    static CharacterState CollisionDetection(const AnimationController& robot);
    static CharacterState GetReactionState(CharacterState opponentState, CharacterState myState);
    static bool CanGuardStop(CharacterState attack);
};
