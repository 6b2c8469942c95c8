#pragma once
#include "engine/base/Event.h"

// Events from the tiles of the page before a fight: the player has pressed one of them.
struct PanelMenuSquadSelectEvents {
    static Event<int /*place in the team*/> OnSquadSelectEvent;
    static Event<int /*place in the fight*/> OnSquadSelectTagEvent;
};
