#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class EventData;

// What the versus screen hears, without its widgets. `PanelMenuVersus` derives from it.
struct PanelMenuVersusEvents {
    static Event<bool /*season*/> OnVersusEventRefreshEvent;  // the events have changed, or the season
    // Of a live event; none: one against one.
    static Event<Ptr<EventData>> OnVersusEventSelectEvent, OnVersusEventRewardsEvent, OnVersusEventLeaderboardEvent;
    static Event<> OnVersusRivalsSelectEvent;
    static inline Event<> OnChallengeEvent;                                   // of the player whom VersusBout names
    static Event<int> OnRivalsDefenseSelectEvent;                             // a place in the player's line
    static Event<const std::string& /*session*/> OnRivalsRevengeSelectEvent;  // a lost fight

    // What the player does there.
    static inline Event<const Ptr<EventData>&> OnVersusEntered;  // none: one against one. The entry is paid
    static inline Event<bool /*another one*/> OnOpponentFound;   // the search is paid
    static inline Event<> OnDefenseShown;                        // the player's line
    static inline Event<> OnRunBegun;                            // behind a rival's
    static inline Event<int /*respect*/> OnIncomeTaken;
};
