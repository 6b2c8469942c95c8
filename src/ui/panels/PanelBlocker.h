#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PanelBase.h"

// Swallows every touch while the screens must not answer. Enable(true) shows it.
class PanelBlocker : public PanelBase {
public:
    using PanelBase::Disable;

protected:
    WIDGET(UIWidget, widgetBlock);
    void InitializePanel() override;

private:
    void Cover();  // the whole window, whatever its shape becomes
};
