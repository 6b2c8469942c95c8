#include <cmath>

#include "engine/widgets/Widgets.h"

// A title between two lines, which fill the rest of the width.
class PanelHeaderObject : public engine::UIView {
public:
    void Start() override;
    void LateUpdate() override;

private:
    VALUE(std::string, titleKey, "");
    WIDGET(UIWidget, spriteBkg);
    WIDGET(UILabel, label);
    WIDGET(UISprite, spriteLeft);
    WIDGET(UISprite, spriteRight);

    void RefreshHeader(float text);
    float shown_ = -1;  // the width of the title for which the lines were last placed
};

LAYOUT_CLASS(PanelHeaderObject);

void PanelHeaderObject::Start() {
    if (!titleKey.empty()) label->SetKey(titleKey);
}

void PanelHeaderObject::LateUpdate() {
    if (float text = label->PrintedSize().x; text != shown_) RefreshHeader(text);
}

void PanelHeaderObject::RefreshHeader(float text) {
    // Two lines that are shorter than `Least` together would look like dashes, so they are hidden.
    constexpr float Gap = 24, Least = 100;
    shown_ = text;
    float room = spriteBkg->Width() - text - 2 * Gap, line = std::ceil(room / 2);
    for (auto [sprite, side] : {std::pair(&spriteLeft, -1.0f), {&spriteRight, 1.0f}}) {
        SetActive(*sprite, room > Least);
        (*sprite)->SetWidth(line);
        (*sprite)->SetPlace({side * (text / 2 + Gap + line / 2), 0});
    }
}
