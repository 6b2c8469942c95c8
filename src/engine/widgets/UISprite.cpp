/*
 * Finds a sprite by name in the theme and draws it stretched, sliced, tiled or partly filled. The
 * setters only store what they are given, and `Draw` combines region, colours and fill. The sprite
 * found is kept until the name or the version of the theme changes, so a new theme shows at the
 * next draw.
 */
#include "engine/widgets/UISprite.h"

#include "engine/render/Canvas.h"
#include "engine/widgets/Theme.h"

namespace engine {

const engine::Sprite* UISprite::Found() const {
    // A failed search is kept as well: an unknown name stays null until the theme's version
    // changes.
    if (sought_ != Theme::Version()) sprite_ = Theme::FindSprite(name_), sought_ = Theme::Version();
    return sprite_;
}

void UISprite::SetSprite(std::string name) {
    if (name == name_) return;
    name_ = std::move(name);
    // Forces a new search, provided that the theme's version isn't 0.
    sought_ = 0;
}

void UISprite::SizeToSprite() {
    if (const engine::Sprite* sprite = Found()) SetSize({sprite->width, sprite->height});
}

void UISprite::SetFill(float amount) {
    fill_ = std::clamp(amount, 0.0f, 1.0f);
    // Even a fill of 1 replaces the draw style chosen before.
    draw_ = SpriteDraw::Filled;
}
void UISprite::SetFillDirection(FillDirection direction, bool inverted) {
    direction_ = direction, inverted_ = inverted;
}
void UISprite::SetDrawRegion(float left, float bottom, float right, float top) { region_ = {left, bottom, right, top}; }
void UISprite::SetGradient(bool on, const Color& top, const Color& bottom) {
    gradient_ = on ? std::optional(std::pair(top, bottom)) : std::nullopt;
}

namespace {

UIRect FilledPart(FillDirection direction, float fill) {
    // The result is left, bottom, right and top as parts of the whole. From top to bottom, a fill
    // of 0.25 keeps the strip from 0.75 to 1.
    switch (direction) {
        case FillDirection::RightToLeft:
            return {1 - fill, 0, 1, 1};
        case FillDirection::BottomToTop:
            return {0, 0, 1, fill};
        case FillDirection::TopToBottom:
            return {0, 1 - fill, 1, 1};
        default:
            return {0, 0, fill, 1};
    }
}

}  // namespace

void UISprite::Draw(Canvas& canvas) {
    const engine::Sprite* sprite = Found();
    if (!sprite) return;
    // `UIRoot` has already set the alpha on the canvas, so the colour's own is replaced by 1.
    Color color = color_.WithAlpha(1);
    Corners corners = gradient_ ? Corners(color * gradient_->first, color * gradient_->second) : Corners(color);
    Look look = sheen_ ? Look::Sheen : Look::Normal;
    UIRect rect = LocalRect();
    // On a widget 200 wide, a region from 0.5 to 1 covers the right 100 units. The fill then
    // applies within this smaller rectangle.
    rect = {rect.left + region_.left * size_.x, rect.bottom + region_.bottom * size_.y,
            rect.left + region_.right * size_.x, rect.bottom + region_.top * size_.y};
    SpriteDraw draw = draw_.value_or(sprite->HasBorder() ? SpriteDraw::Sliced : SpriteDraw::Simple);
    if (draw == SpriteDraw::Sliced) canvas.DrawSliced(*sprite, rect, corners, look);
    else if (draw == SpriteDraw::Tiled) canvas.DrawTiled(*sprite, rect, corners, look);
    else if (draw == SpriteDraw::Simple) canvas.Draw(*sprite, rect, corners, look);
    else if (direction_ == FillDirection::Radial) canvas.DrawRadial(*sprite, rect, fill_, inverted_, corners, look);
    else canvas.DrawPart(*sprite, rect, FilledPart(direction_, fill_), corners, look, sprite->HasBorder());
}

}  // namespace engine
