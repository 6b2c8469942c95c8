#pragma once
#include "engine/base/Event.h"

// The black screen that covers the fight while the scene changes. "Fade in" removes it.
struct PanelGameCameraFadeEvents {
    static inline Event<> OnSetBlackEvent;
    static inline Event<float /*seconds*/> OnFadeInEvent;
    static inline Event<float /*seconds*/> OnFadeOutEvent;
    static inline Event<float /*seconds*/, Callback<> /*called afterwards*/> OnFadeInDelEvent;
    static inline Event<> OnStopFadeEvent;
};
