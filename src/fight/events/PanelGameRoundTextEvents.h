#pragma once
#include "engine/base/Event.h"

// The panel calls back when its text has been shown. If nobody handles an event, the fight goes on without it.
struct PanelGameRoundTextEvents {
    static constexpr float TIME_ROUND = 1.3f;  // seconds until the bell; long enough to read the text at a glance
    static inline Event<int /*round, 0 for a fight of one*/, Callback<>> OnRoundTextDisplayEvent;
    static inline Event<bool /*player won*/, Callback<>> OnRoundResultDisplayEvent;
};
