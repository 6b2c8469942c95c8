#pragma once
#include "engine/base/Event.h"

// Events between the map of nodes and its parts. `PanelMenuNodeSelect` derives from this.
struct PanelMenuNodeSelectEvents {
    static Event<int> OnSelectNodeEvent;        // a node was pressed
    static inline Event<int> OnWhoIsHereEvent;  // the player wants to see who is at this node
    static Event<int> OnSelectTeamEvent;        // a robot of the team was pressed
    static Event<> OnProgressResetEvent;  // the player has left the episode, which starts again from the beginning
};
