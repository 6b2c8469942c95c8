#pragma once
#include <string>

#include "engine/base/Event.h"

// The black bars above and below the picture during an intro, a special move or a victory.
struct PanelGameCinematicEvents {
    static inline Event<const std::string& /*caption*/, bool /*without animation*/> OnShowCinematicEvent;
    static inline Event<> OnCaptionOverEvent;  // something else is shown in the place of the caption
    static inline Event<bool /*without animation*/> OnHideCinematicEvent;
};
