#pragma once

enum class CharacterState : int;

// What a robot does when the opponent's attack reaches it.
struct CollisionController {
    static CharacterState GetReactionState(CharacterState opponentState, CharacterState myState);
    static bool CanGuardStop(CharacterState attack);
};
