#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PanelBase.h"

// Swallows every touch while the screens must not answer. Enable(true) shows it.
class PanelBlocker : public PanelBase {
public:
    using PanelBase::Disable;
    void Disable(float time);  // after so many seconds of game time; 0: at once. Replaces a release that is due.

protected:
    WIDGET(UIWidget, widgetBlock);
    void InitializePanel() override;

private:
    void Cover();  // the whole window, whatever its shape becomes
    Routine DelayedDisable(float time);
};
