#pragma once
#include <string>

#include "engine/widgets/UIWidget.h"

namespace engine {

struct Sprite;

ENUM(SpriteDraw, Simple, Sliced, Tiled, Filled)
ENUM(FillDirection, LeftToRight, RightToLeft, BottomToTop, TopToBottom, Radial)

// Draws nothing if the name is empty or unknown.
class UISprite : public UIWidget {
public:
    const std::string& SpriteName() const { return name_; }
    void SetSprite(std::string name);
    void SizeToSprite();
    // By default, sprites with a border are drawn `Sliced`, others `Simple`.
    void SetDraw(SpriteDraw draw) { draw_ = draw; }
    // Shows only this part of the sprite, from 0 to 1, and switches to `Filled`.
    void SetFill(float amount);
    float Fill() const { return fill_; }
    void SetFillDirection(FillDirection direction, bool inverted = false);
    // The part of the widget that the sprite covers.
    void SetDrawRegion(float left, float bottom, float right, float top);
    void SetGradient(bool on, const Color& top = Color::White, const Color& bottom = Color::White);
    void SetSheen(bool on) { sheen_ = on; }  // lets a light run over the sprite now and then

    void Draw(Canvas& canvas) override;

private:
    const engine::Sprite* Found() const;
    std::string name_;
    mutable const engine::Sprite* sprite_ = nullptr;
    mutable int sought_ = 0;  // version of the theme in which `sprite_` was looked up
    std::optional<SpriteDraw> draw_;
    float fill_ = 1;
    FillDirection direction_ = FillDirection::LeftToRight;
    bool inverted_ = false, sheen_ = false;
    UIRect region_{0, 0, 1, 1};  // relative to the widget's size
    std::optional<std::pair<Color, Color>> gradient_;
};

}  // namespace engine

using engine::FillDirection;
using engine::SpriteDraw;
using engine::UISprite;
