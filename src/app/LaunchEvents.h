#pragma once
#include "engine/base/Event.h"

// The program's way to the first screen.
struct LaunchEvents {
    static inline Event<float /*seconds that it took*/> OnLoaded;  // content and save; this start is not counted yet
    static inline Event<> OnTermsAccepted;
};
