#pragma once
#include "engine/widgets/Widgets.h"

// A title with pieces on both sides that fill what its text leaves.
class PanelHeaderObject : public engine::UIView {
public:
    static constexpr int WIDTH_MIN = 100, WIDTH_OFFSET = 128, WIDTH_MAX = 948;

    void SetHeader(const std::string& t, int min, float offset);
    void RefreshHeader(int min, float off);
    void EnableHeader() { Object().SetActive(true); }
    void DisableHeader() { Object().SetActive(false); }

    void Start() override;

protected:
    WIDGET(UIWidget, spriteBkg);
    WIDGET(UILabel, label);
    WIDGET(UISprite, spriteLeft);
    WIDGET(UISprite, spriteRight);

private:
    bool headerInit = false;
};
