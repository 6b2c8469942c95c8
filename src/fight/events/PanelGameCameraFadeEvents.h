#pragma once
#include "engine/base/Event.h"

// The black cover over the fight. `PanelGameCameraFade` derives from it.
struct PanelGameCameraFadeEvents {
    static Event<> OnSetBlackEvent;
    static Event<float /*seconds*/> OnFadeInEvent;
    static Event<float /*seconds*/> OnFadeOutEvent;
    static Event<float /*seconds*/, Callback<> /*when clear*/> OnFadeInDelEvent;
    static Event<> OnStopFadeEvent;
};
