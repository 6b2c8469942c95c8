#pragma once
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class EventData;

// What the live events' screen hears, without its widgets. `PanelMenuEvents` derives from it.
struct PanelMenuEventsEvents {
    static Event<> OnEventsRefreshEvent;                       // the list has changed
    static Event<Ptr<EventData>> OnSelectEventEvent;           // that card was pressed
    static Event<> OnEventsProgressResetEvent;                 // a difficulty begins anew: it is chosen again
    static Event<> OnEventsTimerCompletedEvent;                // the event that is played has ended
    static Event<int /*tab*/> OnAttemptEventsNavigationEvent;  // a category was pressed

    // After a fight: whether the map has something new to show, and at which node. -1: none.
    static inline bool nodeProgress = false;
    static inline int nodeProgressIndex = -1;
};
