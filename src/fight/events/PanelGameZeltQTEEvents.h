#pragma once
#include "engine/base/Event.h"

// The player may tear a part off the beaten robot. Whoever handles the event must end it with
// `PerformRipOffOnQTESuccess(true)` or `PerformWinOnRipOffQTEFail()` on the player's robot.
struct PanelGameZeltQTEEvents {
    static inline Event<> OnStartRipOffQteEvent;
};
