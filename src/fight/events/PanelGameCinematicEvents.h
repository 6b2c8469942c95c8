#pragma once
#include <string>

#include "engine/base/Event.h"

// The black bars of a scene: an intro, a special move, a victory. `PanelGameCinematic` derives from it.
struct PanelGameCinematicEvents {
    static Event<const std::string& /*caption*/, bool /*at once*/> OnShowCinematicEvent;
    static Event<bool /*at once*/> OnHideCinematicEvent;
};
