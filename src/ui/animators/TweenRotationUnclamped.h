#pragma once
#include "engine/widgets/UITween.h"

// A turn that may run past its ends, as its curve says.
class TweenRotationUnclamped : public engine::TweenRotation {
protected:
    void Apply(float factor) override;
};
