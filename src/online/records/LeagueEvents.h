#pragma once
#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_League;

struct LeagueEvents {
    static inline Event<Ptr<QV_League>> OnLeagueStatusChangedEvent;
    static inline Event<> OnLeagueTimeOverEvent;  // a league has begun or ended by the clock

    static inline Event<const List<QV_League>&, bool /*their details may be new*/> OnLeaguesEvent;
    static inline Event<> OnListsOldEvent;  // the lists of leagues must be loaded again

    // The player's list of leagues or of live events has changed, and the profile must be saved.
    static inline Event<bool /*the list of live events, too*/> OnLeaguesUnsavedEvent;
    static inline Event<const Callback<bool>& /*saved*/> OnEventsUnsavedEvent;
    // The alliance's progress in live events has changed and must be saved.
    static inline Event<> OnClanEventsUnsavedEvent;
};
