#pragma once
#include <string>

#include "engine/widgets/UIWidget.h"

namespace engine {

struct Sprite;

ENUM(SpriteDraw, Simple, Sliced, Tiled, Filled)
ENUM(FillDirection, LeftToRight, RightToLeft, BottomToTop, TopToBottom, Radial)

// A picture of the theme, by name. An empty or unknown name draws nothing.
class UISprite : public UIWidget {
public:
    const std::string& SpriteName() const { return name_; }
    void SetSprite(std::string name);
    void SizeToSprite();                             // its natural size
    void SetDraw(SpriteDraw draw) { draw_ = draw; }  // Sliced when the theme gives the sprite a border, else Simple
    void SetFill(float amount);                      // 0 to 1; draws as Filled
    float Fill() const { return fill_; }
    void SetFillDirection(FillDirection direction, bool inverted = false);
    void SetDrawRegion(float left, float bottom, float right, float top);  // the part of the widget that it covers
    void SetGradient(bool on, const Color& top = Color::White, const Color& bottom = Color::White);
    void SetSheen(bool on) { sheen_ = on; }  // a light that runs over it now and then

    void Draw(Canvas& canvas) override;

private:
    const engine::Sprite* Found() const;
    std::string name_;
    mutable const engine::Sprite* sprite_ = nullptr;
    mutable int sought_ = 0;  // the theme's version in which it was
    std::optional<SpriteDraw> draw_;
    float fill_ = 1;
    FillDirection direction_ = FillDirection::LeftToRight;
    bool inverted_ = false, sheen_ = false;
    UIRect region_{0, 0, 1, 1};  // 0 to 1 of the widget
    std::optional<std::pair<Color, Color>> gradient_;
};

}  // namespace engine

using engine::FillDirection;
using engine::SpriteDraw;
using engine::UISprite;
