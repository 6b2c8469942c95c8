#pragma once
#include "engine/widgets/UIView.h"

// A thumb on the rim of a round progress bar: top at 0, then against the clock. Name ChangeValue as the bar's change.
class ThumbFollow : public engine::UIView {
public:
    VALUE(float, radius, 62.5f);
    VALUE(bool, needRotationWithProgress, true);
    VALUE(bool, needOpacityWithProgress, true);
    HANDLER(ChangeValue);
};
