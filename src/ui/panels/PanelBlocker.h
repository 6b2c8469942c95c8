#pragma once
#include "ui/PanelBase.h"

// Catches every touch while the screens must not react. The code that turned it on must also turn it off.
class PanelBlocker : public PanelBase {
public:
    using PanelBase::Disable;

private:
    WIDGET(UIWidget, widgetBlock);
    void InitializePanel() override;

    void Cover();
};
