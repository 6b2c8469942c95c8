#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class EventData;

struct PanelMenuEventsEvents {
    static Event<> OnEventsRefreshEvent;
    static Event<Ptr<EventData>> OnSelectEventEvent;  // opens this event, as a press on its card does

    static inline Event<EventData&> OnEventChosen;  // raised before the player pays or enters
    static inline Event<EventData&, bool /*false: the player lacks suitable robots*/> OnEventEntered;
    static inline Event<EventData&> OnEventRunOut;  // the chosen event has ended

    // The `LeagueID` of the event that the screen should show when it opens.
    static inline std::string eventToShow;
    static inline bool entersShown = false;  // true: also opens `eventToShow`, as if the player had pressed its card
};
