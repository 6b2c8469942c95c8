#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PanelBase.h"

// The title, once a run, until the player touches it.
class PanelMenuIntro : public PanelBase {
public:
    HANDLER(OnButton_Skip);
    void Update() override;

protected:
    WIDGET(UILabel, labelTouch);
    void PrepareEnablePanel(bool instant) override;

private:
    Routine DelayedTapToStart();
};

// Behind the menu's screens: shades over the workshop, or a painted ground where it can't be drawn.
class PanelMenuBackground : public PanelBase {
protected:
    WIDGET(SceneObject, objFlat);
    void PrepareEnablePanel(bool instant) override;
};
