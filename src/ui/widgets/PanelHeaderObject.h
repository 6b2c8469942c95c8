#pragma once
#include "engine/widgets/Widgets.h"

// A title between two lines that fill what it leaves of the width.
class PanelHeaderObject : public engine::UIView {
public:
    void Start() override;
    void LateUpdate() override;

protected:
    VALUE(std::string, titleKey, "");
    WIDGET(UIWidget, spriteBkg);  // as wide as the header
    WIDGET(UILabel, label);
    WIDGET(UISprite, spriteLeft);
    WIDGET(UISprite, spriteRight);

private:
    void RefreshHeader(float text);
    float shown_ = -1;  // the width of the title that the lines fit
};
