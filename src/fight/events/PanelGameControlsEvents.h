#pragma once
#include "engine/base/Event.h"

struct PanelGameControlsEvents {
    static inline Event<bool /*enable*/> OnControlEnableEvent;
    static inline Event<bool /*enable*/, int /*level: 0 to 2, -1 none*/> OnSPEnableEvent;
    static inline Event<> OnSetUiHandlesEvent;
    static inline Event<bool> OnButtonsShownEvent;  // false: hidden, because the player uses keys
};
