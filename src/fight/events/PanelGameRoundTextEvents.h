#pragma once
#include "engine/base/Event.h"

// The count-down and the result of a round. `PanelGameRoundText` derives from it and calls back when its text is done;
// without a subscriber the one who raises the event goes on at once.
struct PanelGameRoundTextEvents {
    static constexpr float TIME_ROUND = 1.3f;  // seconds until the bell: one reads it at a glance
    static inline Event<int /*round, 0 for a fight of one*/, Callback<>> OnRoundTextDisplayEvent;
    static inline Event<bool /*player won*/, Callback<>> OnRoundResultDisplayEvent;
};
