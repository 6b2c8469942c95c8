#pragma once
#include "engine/scene/Time.h"

// Whoever hammers a key because a scene asks for it doesn't stop with its last picture. What he still taps then is not
// meant for the fight.
class SceneTaps {
public:
    bool Takes(bool isInScene) {
        if (isInScene) last_ = Time::Unscaled();
        return Time::Unscaled() - last_ < Behind;
    }

private:
    static constexpr double Behind = 0.5;  // seconds
    double last_ = -Behind;
};
