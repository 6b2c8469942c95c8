#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PanelBase.h"

// The title, once a run, until the player touches it.
class PanelMenuIntro : public PanelBase {
public:
    HANDLER(OnButton_Skip);

protected:
    WIDGET(UILabel, labelTouch);
    void PrepareEnablePanel(bool instant) override;

private:
    Routine DelayedTapToStart();
};

// What stands behind the menu's screens.
class PanelMenuBackground : public PanelBase {};
