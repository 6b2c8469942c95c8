#pragma once
#include "engine/base/Event.h"

// The buttons for attacks, guard and special moves. `PanelGameControls` derives from this.
struct PanelGameControlsEvents {
    static inline Event<bool /*enable*/> OnControlEnableEvent;
    static inline Event<bool /*enable*/, int /*level: 0 to 2, -1 none*/> OnSPEnableEvent;
    static inline Event<> OnSetUiHandlesEvent;
    static inline Event<bool> OnButtonsShownEvent;  // false: hidden, because the player uses keys
};
