#pragma once
#include <string>

class AnimationController;
enum class CharacterState : int;

// The clips of a special move that is played on the robot that it was stolen from. Both learn their parts of it.
struct StolenMove {
    static StolenMove Learn(AnimationController& thief, AnimationController& owner, CharacterState move);
    std::string action, reaction;
};
