#pragma once
#include "engine/scene/Time.h"

// Whoever hammers a key because a scene asks for it doesn't stop with its last picture. What he still taps then is not
// meant for the fight.
class SceneTaps {
public:
    bool Takes(bool isInScene) {
        double now = Time::Unscaled();
        if (isInScene) inScene_ = now;
        bool isTaken = now - inScene_ < Behind || now - taken_ < Hammered;
        if (isTaken) taken_ = now;
        return isTaken;
    }

private:
    static constexpr double Behind = 0.5, Hammered = 0.25;  // seconds, after the scene and between two taps
    double inScene_ = -Behind, taken_ = -Behind;
};
