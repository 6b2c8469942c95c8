#pragma once
#include "engine/base/Event.h"

// What the versus screen hears, without its widgets. `PanelMenuVersus` derives from it.
struct PanelMenuVersusEvents {
    static Event<bool /*season*/> OnVersusEventRefreshEvent;  // the events have changed, or the season
};
