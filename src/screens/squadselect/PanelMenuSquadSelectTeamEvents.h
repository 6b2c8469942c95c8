#pragma once
#include "engine/base/Event.h"

enum class eGameMode : int;

// Events from the tiles of the page on which a team is built. Each has a tile's number.
struct PanelMenuSquadSelectTeamEvents {
    static Event<int> OnTeamSelectEvent, OnTeamSynergyEvent;  // a place of the team was pressed, or its synergy badge
    static Event<int> OnTeamSelectIndexEvent, OnListSelectEvent;  // the same beside the list, and a robot in the list

    static inline Event<eGameMode, int /*its rating*/, int /*that it should have*/> OnTeamChosen;
};
