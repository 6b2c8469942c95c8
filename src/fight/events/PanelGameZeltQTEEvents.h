#pragma once
#include "engine/base/Event.h"

// The quick-time event that ends a fight: the player may tear a part off the beaten robot. `PanelGameZeltQTE` derives
// from this. Whoever handles the event must end it with `PerformRipOffOnQTESuccess(true)` or
// `PerformWinOnRipOffQTEFail()` on the player's robot.
struct PanelGameZeltQTEEvents {
    static inline Event<> OnStartRipOffQteEvent;
};
