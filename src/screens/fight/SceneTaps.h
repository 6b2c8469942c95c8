#pragma once
#include "engine/scene/Time.h"

// A player who taps fast because a scene asks for it doesn't stop at its last frame. This class filters out the taps
// that come too late, so that they don't act on the fight.
class SceneTaps {
public:
    // `behind`: seconds after the scene in which the first late tap can come.
    explicit SceneTaps(double behind = 0.5) : behind_(behind) {}
    bool Takes(bool isInScene) {
        double now = Time::Unscaled();
        if (isInScene) inScene_ = now;
        bool isTaken = now - inScene_ < behind_ || now - taken_ < Hammered;
        if (isTaken) taken_ = now;
        return isTaken;
    }

private:
    static constexpr double Hammered = 0.25;  // longest time in seconds between two taps of a series
    double behind_, inScene_ = -9, taken_ = -9;
};
