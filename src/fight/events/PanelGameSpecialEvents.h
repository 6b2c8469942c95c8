#pragma once
#include "engine/base/Event.h"

enum class eButton : int;

// The bar of special moves. `PanelGameSpecial` derives from it.
struct PanelGameSpecialEvents {
    static Event<bool /*player*/, bool /*opponent*/> OnSpecialResetEvent;
    static Event<eButton, float /*seconds*/> OnSpecialReversalEvent;
    static Event<bool /*show*/, int /*side: 0 both, 1 player, 2 opponent*/> OnSpecialShowEvent;
    static Event<bool /*on*/, float /*seconds*/> OnToggleCinematicEvent;
};
