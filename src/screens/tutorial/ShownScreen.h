#pragma once
#include "ui/PanelBase.h"

// A screen that a lesson waits for, once it has come in; null before.
template <class Screen>
Screen* ShownScreen(const Ref<PanelBase>& panel) {
    return panel && panel->Active() && !panel->InTransition() ? panel->Get<Screen>() : nullptr;
}
