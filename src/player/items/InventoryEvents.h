#pragma once
#include "engine/base/Event.h"

struct InventoryEvents {
    static inline Event<> OnBoostsChangedEvent;  // a boost has started or ended, or a belt has ended
    static inline Event<> OnInventoryChangedEvent, OnStashChangedEvent;
    // Arguments: whether a season with a pass is running, and whether the player owns that pass.
    static inline Event<bool, bool> OnSeasonPassChangedEvent;
};
