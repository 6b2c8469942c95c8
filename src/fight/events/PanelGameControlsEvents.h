#pragma once
#include "engine/base/Event.h"

struct PanelGameControlsEvents {
    static inline Event<bool /*enable*/> OnControlEnableEvent;
    static inline Event<bool /*enable*/, int /*level: 0 to 2, -1 none*/> OnSPEnableEvent;
    static inline Event<> OnSetUiHandlesEvent;
    // Whether the screen shows its buttons; it may hide them while the player uses keys.
    static inline Event<bool> OnButtonsShownEvent;
};
