#pragma once
#include "engine/base/Event.h"

// What the pages of the alliance's screen ask of it. `PanelMenuAlliance` derives from it.
struct PanelMenuAllianceTabEvents {
    static inline Event<bool> OnToggleTabsEvent;  // a page needs the whole screen, or no longer does
};
