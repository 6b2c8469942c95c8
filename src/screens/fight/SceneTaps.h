#pragma once
#include "engine/scene/Time.h"

// Whoever hammers a key because a scene asks for it doesn't stop with its last picture. What he still taps then is not
// meant for the fight.
class SceneTaps {
public:
    explicit SceneTaps(double behind = 0.5) : behind_(behind) {}  // seconds, in which the first of them comes
    bool Takes(bool isInScene) {
        double now = Time::Unscaled();
        if (isInScene) inScene_ = now;
        bool isTaken = now - inScene_ < behind_ || now - taken_ < Hammered;
        if (isTaken) taken_ = now;
        return isTaken;
    }

private:
    static constexpr double Hammered = 0.25;  // seconds between two taps
    double behind_, inScene_ = -9, taken_ = -9;
};
