#pragma once
#include "engine/base/Event.h"
#include "engine/base/Ref.h"

class AnimationController;
class Card;
class PanelGameQTEObject;
struct QTEInfo;

// The mini games that cards of the card fight bring. `PanelGameQTE` derives from it.
struct PanelGameQTEEvents {
    enum class EventType {
        NULL_ = -1,
        PIN,
        PIN_FORCE_END,
        SUBMISSION,
        SUBMISSION_TAP,
        LADDER_OFFENSE,
        LADDER_DEFENSE,
        DAMAGE_BAR
    };
    enum class EventResult { NULL_, SUCCESS, CRITICAL, FAIL };
    using QTECallback = Callback<EventType, EventResult, int /*pinCount*/>;

    static Event<const QTEInfo&> OnQTEInitEvent;  // one is about to come
    static Event<EventType, float /*the opponent's health, or seconds*/, const QTECallback&> OnQTEDisplayEvent;
    static Event<EventType, EventResult, int /*pinCount*/, bool /*the last one*/> OnQTEResultEvent;
    static Event<> OnQTEResetEvent;  // it is over
    static Event<PanelGameQTEObject*> OnQTESubmissionActiveEvent;
};

// Who has asked for which of them.
struct QTEInfo {
    using EventType = PanelGameQTEEvents::EventType;
    QTEInfo() = default;
    QTEInfo(AnimationController* fighter, EventType type);
    QTEInfo(AnimationController* fighter, const Card& card, bool forced);

    Ref<AnimationController> ControlScript;
    EventType QTE = EventType::NULL_;
    bool IsPlayerPin = false;
};
