#pragma once
#include "engine/scene/Time.h"
#include "fight/ring/RingTypes.h"

// A lesson asks a new player for one move.
class RingLesson {
public:
    void Ask(eButton button) {
        asked_ = button, isOn_ = isAsking_ = true, wasHeld_ = wasPutOff_ = false, since_ = 0;
        askedAt_ = engine::Time::Unscaled();
    }
    void StopAsking() { isAsking_ = false; }  // the player has made the move, or doesn't want to
    void PutOff() { isOn_ = isAsking_ = false, wasPutOff_ = true; }
    void Step(float seconds, bool isHold, bool isAtRest) {
        if (isAsking_) return;
        since_ += seconds, wasHeld_ = wasHeld_ || isHold;
        float longest = asked_ == eButton::MAX ? Pause : asked_ == eButton::TAP ? Blow : Longest;
        bool isOver = since_ > longest || (isAtRest && since_ > Pause);
        if (wasHeld_ ? !isHold : isOver) isOn_ = false;
    }

    bool IsOn() const { return isOn_; }
    bool IsAsking() const { return isAsking_; }
    bool IsReading() const { return isAsking_ && asked_ == eButton::MAX; }
    eButton Asked() const { return asked_; }  // MAX: the player only has to read
    // A press comes too soon after the start of the lesson to be an answer to it.
    bool IsSurprise() const { return !IsReading() && engine::Time::Unscaled() - askedAt_ < Sight; }
    bool WasPutOff() const { return wasPutOff_; }

private:
    // Seconds after the player's press until a lesson ends at the latest, if no hold follows: one that is only read,
    // one that asks for a light blow, and any other.
    static constexpr float Pause = 0.3f, Blow = 0.5f, Longest = 1.6f;
    static constexpr double Sight = 0.25;

    eButton asked_ = eButton::MAX;
    bool isOn_ = false, isAsking_ = false, wasHeld_ = false, wasPutOff_ = false;
    float since_ = 0;
    double askedAt_ = 0;
};
