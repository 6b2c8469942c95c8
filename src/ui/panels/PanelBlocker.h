#pragma once
#include "ui/PanelBase.h"

// Catches every touch while the screens must not react. Enable(true) turns it on. The code that turned it on must also
// turn it off; there is no timeout, because that might end too early or affect a later use.
class PanelBlocker : public PanelBase {
public:
    using PanelBase::Disable;

private:
    WIDGET(UIWidget, widgetBlock);
    void InitializePanel() override;

    void Cover();  // covers the whole window, also after it has changed its size
};
