#pragma once
#include "engine/base/Event.h"

struct PanelMenuNodeSelectEvents {
    static Event<int> OnSelectNodeEvent;
    static inline Event<int> OnWhoIsHereEvent;  // the player wants to see who is at this node
    static Event<int> OnSelectTeamEvent;
    static Event<> OnProgressResetEvent;  // the player has given up the map, which starts again
};
