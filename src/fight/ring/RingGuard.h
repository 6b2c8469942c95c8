#pragma once
#include <utility>

// The guard of a robot in the ring. All times are in seconds.
class RingGuard {
public:
    void Hold(bool mayParry) {
        isHeld_ = true, mayParry_ = mayParry;
        inARow_ = std::exchange(heldFor_, 0.0f) < Spam ? inARow_ + 1 : 0;
    }
    void LetGo() { isHeld_ = false; }
    void Block() { sinceBlock_ = 0; }
    void Step(float seconds, bool isUp) {
        heldFor_ += seconds, sinceBlock_ += seconds;
        if (isUp) seenFor_ += seconds, sinceLowered_ = 0;
        else if ((sinceLowered_ += seconds) >= Sinks) seenFor_ = 0;
    }

    bool IsHeld() const { return isHeld_; }
    float HeldFor() const { return heldFor_; }  // since the robot last asked for the guard
    float SeenFor() const { return seenFor_; }
    float SinceBlock() const { return sinceBlock_; }
    bool IsStillUp() const { return sinceLowered_ < Sinks / 2; }  // the arms are still more up than down
    // A guard may not parry if it was only in time by luck, or if the robot had asked for another one shortly before.
    bool MayParry() const { return mayParry_ && inARow_ == 0; }

private:
    static constexpr float Spam = 0.9f, Sinks = 0.1f;

    bool isHeld_ = false, mayParry_ = true;
    int inARow_ = 0;
    float heldFor_ = 0, seenFor_ = 0, sinceLowered_ = 9, sinceBlock_ = 9;
};
