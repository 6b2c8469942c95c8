#pragma once
#include "engine/widgets/Widgets.h"

// How much of a quick-time event the player has done: the bar follows him.
class CustamizeProgressBar : public engine::UIView {
public:
    void Update() override;
    void UpdateProgressBar(float part);

protected:
    WIDGET(UIProgressBar, fillSprite);
    WIDGET(UILabel, fillTxt);

private:
    float fill_ = 0;
};
