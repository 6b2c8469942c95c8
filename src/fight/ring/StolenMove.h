#pragma once
#include <string>

class AnimationController;
enum class CharacterState : int;

// The clips of a special move that a robot has stolen from the other one, and plays on it.
struct StolenMove {
    static StolenMove Learn(AnimationController& thief, AnimationController& owner, CharacterState move);
    std::string action, reaction;
};
