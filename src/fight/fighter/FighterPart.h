#pragma once
#include "engine/base/Ref.h"

class AnimationController;

// One part of what a fighter does. It has access to the fighter and to the opponent.
class FighterPart {
public:
    explicit FighterPart(AnimationController& fighter) : me(fighter) {}
    FighterPart(const FighterPart&) = delete;
    FighterPart& operator=(const FighterPart&) = delete;

protected:
    Ref<AnimationController> Other() const;

    AnimationController& me;
};
