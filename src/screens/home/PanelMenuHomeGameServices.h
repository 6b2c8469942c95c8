#pragma once
#include "engine/widgets/Widgets.h"

// The account that the player has beside his profile. Whoever is signed in there finds his achievements, and the way
// out, on two buttons that fold away by themselves.
class PanelMenuHomeGameServices : public engine::UIView {
public:
    void ResetServices();  // folded away
    HANDLER(OnButton_GameServices);
    HANDLER(OnButton_Achievements);
    HANDLER(OnButton_LogOut);

protected:
    WIDGET(UIWidget, widgetToggle);

private:
    Routine DelayedToggleServices();
};
