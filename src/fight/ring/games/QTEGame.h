#pragma once
#include "engine/base/Enum.h"

enum class ANALOG_STATE : int;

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
    const bool isPlayerHeld;

protected:
    static constexpr float FirstMoment = 0.3f;  // seconds in which a press still belongs to what came before
    bool isOver_ = false;
};
