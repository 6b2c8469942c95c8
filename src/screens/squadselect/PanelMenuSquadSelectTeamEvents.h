#pragma once
#include "engine/base/Event.h"

enum class eGameMode : int;

// What the tiles of the team's builder tell it, each with its number.
struct PanelMenuSquadSelectTeamEvents {
    static Event<int> OnTeamSelectEvent, OnTeamSynergyEvent;      // a place of the team, and its badge
    static Event<int> OnTeamSelectIndexEvent, OnListSelectEvent;  // beside the list: a place, and a robot of the list

    static inline Event<eGameMode, int /*its rating*/, int /*that it should have*/> OnTeamChosen;
};
