#pragma once
#include "engine/base/Event.h"

struct PanelMenuStoryEvents {
    // The player is looking at this story's episodes, but may be playing another one.
    static inline Event<int /*story*/> OnStoryShown;
};
