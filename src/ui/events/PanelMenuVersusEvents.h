#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class EventData;

struct PanelMenuVersusEvents {
    static Event<bool /*season*/> OnVersusEventRefreshEvent;
    // The argument is a live event, or null for normal fights.
    static Event<Ptr<EventData>> OnVersusEventSelectEvent, OnVersusEventRewardsEvent, OnVersusEventLeaderboardEvent;
    static Event<> OnVersusRivalsSelectEvent;
    static inline Event<> OnChallengeEvent;        // challenges the player named in `VersusBout`
    static Event<int> OnRivalsDefenseSelectEvent;  // the player has pressed this position of the defence team
    static Event<const std::string& /*session*/> OnRivalsRevengeSelectEvent;  // starts the revenge for a lost fight

    static inline Event<const Ptr<EventData>&> OnVersusEntered;  // null for a normal fight
    // The search has found an opponent and, if it had a price, is paid.
    static inline Event<bool /*the player asked for another one*/> OnOpponentFound;
    static inline Event<> OnDefenseShown;
    static inline Event<> OnRunBegun;
    static inline Event<int /*respect*/> OnIncomeTaken;
};
