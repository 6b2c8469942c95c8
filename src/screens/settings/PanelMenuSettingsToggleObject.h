#pragma once
#include "engine/widgets/Widgets.h"

// A switch with a knob that slides to "on" or "off". It shows what its screen tells it, and turns nothing by itself.
class PanelMenuSettingsToggleObject : public engine::UIView {
public:
    static constexpr float TIME_TOGGLE = 0.1f;
    void Toggle(bool toggle, bool instant);

protected:
    WIDGET(UISprite, spriteBkg);
    WIDGET(UISprite, spriteToggle);
    WIDGET(UILabel, labelOn);
    WIDGET(UILabel, labelOff);
    VALUE(Color, colorOn, 1, 1, 1, 1);
    VALUE(Color, colorOff, 0.5f, 0.5f, 0.5f, 1);
};
