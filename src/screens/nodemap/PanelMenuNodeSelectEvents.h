#pragma once
#include "engine/base/Event.h"

// What is told to the map of nodes and by its parts. `PanelMenuNodeSelect` derives from it.
struct PanelMenuNodeSelectEvents {
    static Event<int> OnSelectNodeEvent;        // that node was pressed
    static inline Event<int> OnWhoIsHereEvent;  // there, the number of those who stand at it
    static Event<int> OnSelectTeamEvent;        // that place of the team
    static Event<> OnProgressResetEvent;        // the player has left the episode, which begins anew
};
