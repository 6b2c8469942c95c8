#pragma once
#include "engine/base/Event.h"

struct PanelMenuStoryEvents {
    static inline Event<int /*story*/> OnStoryShown;  // he looks at its episodes, whichever he plays
};
