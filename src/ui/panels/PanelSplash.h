#pragma once
#include "ui/PanelBase.h"

// The row of lights that shows the progress of the program's start.
class PanelSplash : public PanelBase {
public:
    static float Progress;  // 0 to 1

protected:
    WIDGET(UILabel, labelIntro);
    WIDGET(UIWidget, widgetBars);
    WIDGETS(UISprite, spriteBars);
    VALUE(Color, colorActive, 1, 0.76f, 0.25f, 1);
    VALUE(Color, colorInactive, 1, 1, 1, 0.15f);

    void PrepareEnablePanel(bool instant) override;

private:
    void ResetBars();
    void ToggleBar(UISprite& bar);
    Routine DelayedUpdateProgress();
};
