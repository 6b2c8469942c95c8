#pragma once
#include "engine/base/Event.h"

// What is told to the map of nodes and by its parts. `PanelMenuNodeSelect` derives from it.
struct PanelMenuNodeSelectEvents {
    static Event<int> OnSelectNodeEvent;                           // that node was pressed
    static Event<const Callback<>& /*done*/> OnProgressNodeEvent;  // shows what the last fight has changed
};
