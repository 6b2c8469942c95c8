#pragma once
#include "engine/base/Event.h"

// The quick-time event that ends a fight. `PanelGameZeltQTE` derives from it. Whoever hears the event ends it with
// `PerformRipOffOnQTESuccess(true)` or `PerformWinOnRipOffQTEFail()` on the player's fighter.
struct PanelGameZeltQTEEvents {
    static inline Event<> OnStartRipOffQteEvent;
};
