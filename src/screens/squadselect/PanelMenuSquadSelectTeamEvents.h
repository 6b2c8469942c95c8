#pragma once
#include "engine/base/Event.h"

struct TeamRequest;
enum class eGameMode : int;

// Events of the page on which a team is built.
struct PanelMenuSquadSelectTeamEvents {
    static inline Event<const TeamRequest&> OnTeamWantedEvent;  // the page opens for this team
    static inline Event<> OnBackEvent;                          // the back key was pressed
    // The player has pressed a tile. Each event has the tile's number.
    static Event<int> OnTeamSelectEvent, OnTeamSynergyEvent;  // a place of the team was pressed, or its synergy badge
    // A place beside the list of robots was pressed, or a robot in the list.
    static Event<int> OnTeamSelectIndexEvent, OnListSelectEvent;

    static inline Event<eGameMode, int /*its rating*/, int /*that it should have*/> OnTeamChosen;
};
