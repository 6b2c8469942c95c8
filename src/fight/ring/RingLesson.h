#pragma once
#include "fight/ring/RingTypes.h"

// What a new player is asked to do, at the moment when it matters. Until he does it, nothing else that he presses
// counts; until it has come to its end, the opponent lets it happen, and neither clock nor energy runs.
class RingLesson {
public:
    void Ask(eButton button) { asked_ = button, isOn_ = isAsking_ = true, pause_ = 0; }  // MAX: only to read
    void StopAsking() { isAsking_ = false; }  // he has done it, or doesn't want to
    void Step(float seconds, bool isAtRest) {
        pause_ += seconds;
        if (!isAsking_ && isAtRest && pause_ > Pause) isOn_ = false;
        if (isAsking_ || !isAtRest) pause_ = 0;
    }

    bool IsOn() const { return isOn_; }
    bool IsAsking() const { return isAsking_; }
    eButton Asked() const { return asked_; }

private:
    static constexpr float Pause = 0.3f;  // seconds, in which both stand as before

    eButton asked_ = eButton::MAX;
    bool isOn_ = false, isAsking_ = false;
    float pause_ = 0;
};
