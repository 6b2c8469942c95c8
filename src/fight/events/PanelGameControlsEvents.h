#pragma once
#include "engine/base/Event.h"

// The buttons that fight. `PanelGameControls` derives from it.
struct PanelGameControlsEvents {
    static inline Event<bool /*enable*/> OnControlEnableEvent;
    static inline Event<bool /*enable*/, int /*level: 0 to 2, -1 none*/> OnSPEnableEvent;
    static inline Event<> OnSetUiHandlesEvent;
    static inline Event<bool> OnButtonsShownEvent;  // or out of the way: the player uses keys
};
