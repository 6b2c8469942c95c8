#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class EventData;

// Events of the versus screen. `PanelMenuVersus` derives from this class.
struct PanelMenuVersusEvents {
    static Event<bool /*season*/> OnVersusEventRefreshEvent;  // the live events or the season have changed
    // The argument is a live event, or null for normal fights.
    static Event<Ptr<EventData>> OnVersusEventSelectEvent, OnVersusEventRewardsEvent, OnVersusEventLeaderboardEvent;
    static Event<> OnVersusRivalsSelectEvent;
    static inline Event<> OnChallengeEvent;        // challenges the player named in `VersusBout`
    static Event<int> OnRivalsDefenseSelectEvent;  // position of a robot in the player's defence
    static Event<const std::string& /*session*/> OnRivalsRevengeSelectEvent;  // starts the revenge for a lost fight

    // What the player does on the versus screen.
    static inline Event<const Ptr<EventData>&> OnVersusEntered;  // null for a normal fight
    static inline Event<bool /*the player asked for another one*/>
        OnOpponentFound;                   // the search for an opponent is paid
    static inline Event<> OnDefenseShown;  // the player looks at their own defence
    static inline Event<> OnRunBegun;      // a series of fights against a rival has begun
    static inline Event<int /*respect*/> OnIncomeTaken;
};
