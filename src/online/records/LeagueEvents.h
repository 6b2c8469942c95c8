#pragma once
#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_League;

// Events that the records of leagues and of the player raise. `QV_AsyncLeagues` derives from this class.
struct LeagueEvents {
    static inline Event<Ptr<QV_League>> OnLeagueStatusChangedEvent;
    static inline Event<> OnLeagueTimeOverEvent;  // a league has begun or ended by the clock

    // The player's list of leagues or of live events has changed, and the profile must be saved.
    static inline Event<bool /*the list of live events, too*/> OnLeaguesUnsavedEvent;
    static inline Event<const Callback<bool>& /*saved*/> OnEventsUnsavedEvent;
    // The alliance's progress in live events has changed and must be saved.
    static inline Event<> OnClanEventsUnsavedEvent;
};
