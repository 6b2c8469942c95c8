#pragma once
#include <string>

#include "engine/base/Event.h"

struct PanelPopupLoginEvents {
    static inline Event<const std::string& /*name*/> OnNamed;  // the player has chosen it
};
