#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class EventData;

// What the live events' screen hears, without its widgets. `PanelMenuEvents` derives from it.
struct PanelMenuEventsEvents {
    static Event<> OnEventsRefreshEvent;              // the list has changed
    static Event<Ptr<EventData>> OnSelectEventEvent;  // that card was pressed

    static inline Event<EventData&> OnEventChosen;  // he may enter it; what he pays comes later, if anything
    static inline Event<EventData&, bool /*in, else his robots don't fit*/> OnEventEntered;  // the entry is paid
    static inline Event<EventData&> OnEventRunOut;                                           // while he was in it

    static inline std::string eventToShow;   // by league: the screen opens with its card, wherever he was before
    static inline bool entersShown = false;  // and he is led on, as by a press on that card
};
