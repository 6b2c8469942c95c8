#pragma once
#include "engine/base/Enum.h"

enum class ANALOG_STATE : int;

// A short game in the middle of a ring fight: its rules and its clock. Panels draw it, hands play it, and the exchange
// that began it reads how it ends.
class QTEGame {
public:
    MEMBER_ENUM(EventType, NULL_ = -1, PIN, PIN_FORCE_END, SUBMISSION, SUBMISSION_TAP, LADDER_OFFENSE, LADDER_DEFENSE,
                DAMAGE_BAR)
    MEMBER_ENUM(EventResult, NULL_, SUCCESS, CRITICAL, FAIL)

    QTEGame(EventType type, bool isPlayerHeld) : type(type), isPlayerHeld(isPlayerHeld) {}
    virtual ~QTEGame() = default;

    virtual void Step(float seconds) = 0;
    virtual void Tap() {}
    virtual void Swipe(ANALOG_STATE /*direction*/) {}
    bool IsOver() const { return isOver_; }

    const EventType type;
    const bool isPlayerHeld;  // it is the player whom this is done to

protected:
    static constexpr float FirstMoment = 0.3f;  // seconds: what is pressed then was meant for what came before
    bool isOver_ = false;
};
