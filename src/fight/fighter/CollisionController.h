#pragma once

enum class CharacterState : int;

struct CollisionController {
    static CharacterState GetReactionState(CharacterState opponentState, CharacterState myState);
    static bool CanGuardStop(CharacterState attack);
};
