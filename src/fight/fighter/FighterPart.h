#pragma once
#include "engine/base/Ref.h"

class AnimationController;

class FighterPart {
public:
    explicit FighterPart(AnimationController& fighter) : me(fighter) {}
    FighterPart(const FighterPart&) = delete;
    FighterPart& operator=(const FighterPart&) = delete;

protected:
    Ref<AnimationController> Other() const;

    AnimationController& me;
};
