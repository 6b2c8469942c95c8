#pragma once
#include "ui/PanelBase.h"

// Swallows every touch while the screens must not answer. Enable(true) shows it. Whoever did hides it when he is done:
// after a guessed time it could go too early, or hide one that was shown anew.
class PanelBlocker : public PanelBase {
public:
    using PanelBase::Disable;

private:
    WIDGET(UIWidget, widgetBlock);
    void InitializePanel() override;

    void Cover();  // the whole window, whatever its shape becomes
};
