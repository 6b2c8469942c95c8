#pragma once
#include <string>

#include "engine/widgets/UIWidget.h"

namespace engine {

struct ThemeSprite;

ENUM(SpriteDraw, Simple, Sliced, Tiled, Filled)
ENUM(FillDirection, LeftToRight, RightToLeft, BottomToTop, TopToBottom, Radial)

// A picture of the theme, by name. An empty or unknown name draws nothing.
class UISprite : public UIWidget {
public:
    const std::string& Sprite() const { return name_; }
    void SetSprite(std::string name);
    void SizeToSprite();                             // its natural size
    void SetDraw(SpriteDraw draw) { draw_ = draw; }  // Sliced when the theme gives the sprite a border, else Simple
    void SetFill(float amount);                      // 0 to 1; draws as Filled
    float Fill() const { return fill_; }
    void SetFillDirection(FillDirection direction, bool inverted = false);
    void SetDrawRegion(float left, float bottom, float right, float top);  // the part of the widget that it covers
    void SetGradient(bool on, const Color& top = Color::White, const Color& bottom = Color::White);
    void SetSheen(bool on) { sheen_ = on; }  // a light that runs over it now and then

    void Draw(UIPainter& painter) override;
    void MarkChanged() override;

private:
    std::string name_;
    mutable const ThemeSprite* sprite_ = nullptr;
    mutable bool sought_ = false;
    std::optional<SpriteDraw> draw_;
    float fill_ = 1;
    FillDirection direction_ = FillDirection::LeftToRight;
    bool inverted_ = false, sheen_ = false;
    UIRect region_{0, 0, 1, 1};
    std::optional<std::pair<Color, Color>> gradient_;
};

}  // namespace engine

using engine::FillDirection;
using engine::SpriteDraw;
using engine::UISprite;
