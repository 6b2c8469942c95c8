#pragma once
#include "engine/input/Input.h"
#include "engine/scene/Time.h"

// Counts a held key as steady taps, for players who can't tap fast.
class SteadyTaps {
public:
    void Begin(Key key) { key_ = key, next_ = Time::Unscaled() + SecondsBeforeFirst; }
    // Returns the held key if another tap is due in this frame, otherwise None. `stick` is the button for the direction
    // in which the player holds the gamepad's stick.
    Key Due(Key stick = Key::None) {
        const bool isHeld = key_ != Key::None && (Input::IsHeld(key_) || key_ == stick);
        const bool isDue = isHeld && Time::Unscaled() >= next_;
        if (isDue) next_ = Time::Unscaled() + SecondsBetween;
        return isDue ? key_ : Key::None;
    }

private:
    static constexpr double SecondsBeforeFirst = 0.35, SecondsBetween = 0.2;
    Key key_ = Key::None;
    double next_ = 0;
};
