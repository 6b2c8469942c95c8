#pragma once
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class CharacterDetails;

ENUM(eItemsState, NONE = -1, BOOST, HEAL_REVIVE, VERSUS_BOOST, CURRENCY)

// What the screen of things to use is told, without its widgets.
struct PanelMenuItemsEvents {
    // For whom it is shown, and what.
    static Event<int /*robot*/, const std::vector<Ptr<CharacterDetails>>&, eItemsState> OnItemsShowEvent;
};
