#pragma once
#include "engine/base/Event.h"

// What the tiles of the screen before a fight tell it: which of them was pressed.
struct PanelMenuSquadSelectEvents {
    static Event<int /*place in the team*/> OnSquadSelectEvent;
    static Event<int /*place in the fight*/> OnSquadSelectTagEvent;
};
