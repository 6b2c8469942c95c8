#pragma once
#include "ui/PanelBase.h"

// The screen for which a tutorial waits, or null until it has opened completely.
template <class Screen>
Screen* ShownScreen(const Ref<PanelBase>& panel) {
    return panel && panel->Active() && !panel->InTransition() ? panel->Get<Screen>() : nullptr;
}
