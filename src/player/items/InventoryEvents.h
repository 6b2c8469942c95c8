#pragma once
#include "engine/base/Event.h"

struct InventoryEvents {
    static inline Event<> OnBoostsChangedEvent;  // a boost has started or ended, or a belt has ended
    static inline Event<> OnInventoryChangedEvent, OnStashChangedEvent;
    // Arguments: a season pass is on offer; the player owns it.
    static inline Event<bool, bool> OnSeasonPassChangedEvent;
};
