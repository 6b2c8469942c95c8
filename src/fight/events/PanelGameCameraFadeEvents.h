#pragma once
#include "engine/base/Event.h"

// The black cover over the fight. `PanelGameCameraFade` derives from it.
struct PanelGameCameraFadeEvents {
    static inline Event<> OnSetBlackEvent;
    static inline Event<float /*seconds*/> OnFadeInEvent;
    static inline Event<float /*seconds*/> OnFadeOutEvent;
    static inline Event<float /*seconds*/, Callback<> /*when clear*/> OnFadeInDelEvent;
    static inline Event<> OnStopFadeEvent;
};
