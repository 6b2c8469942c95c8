#pragma once
#include <string>

#include "engine/base/Event.h"

// The black bars above and below the picture during scenes such as an intro or a special move.
struct PanelGameCinematicEvents {
    static inline Event<const std::string& /*caption*/, bool /*without animation*/> OnShowCinematicEvent;
    static inline Event<> OnCaptionOverEvent;  // hides the caption, because something else needs its space
    static inline Event<bool /*without animation*/> OnHideCinematicEvent;
};
