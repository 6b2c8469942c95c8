#pragma once
#include <string>

#include "engine/base/Event.h"

// The black bars of a scene: an intro, a special move, a victory. `PanelGameCinematic` derives from it.
struct PanelGameCinematicEvents {
    static inline Event<const std::string& /*caption*/, bool /*at once*/> OnShowCinematicEvent;
    static inline Event<> OnCaptionOverEvent;  // something else stands there now
    static inline Event<bool /*at once*/> OnHideCinematicEvent;
};
