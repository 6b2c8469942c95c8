/*
 * Turns a value from 0 to 1 into the fill of a foreground sprite and the position of a thumb.
 * Changes of value, direction, parts or size end in `Place`, which updates both. As a slider, the
 * bar also converts the touch position back into a value and passes it through `SetValue`, like a
 * value set by code.
 */
#include "engine/widgets/UIProgressBar.h"

#include <cmath>

#include "engine/widgets/UITouch.h"

namespace engine {

void UIProgressBar::SetValue(float value, bool notify) {
    // NaN would pass through the clamp, so values that aren't finite count as 0.
    value = std::isfinite(value) ? std::clamp(value, 0.0f, 1.0f) : 0.0f;
    // Snaps to the nearest step: with 5 steps, 0.6 becomes round(2.4) / 4 = 0.5. Comparing after
    // this means that a drag within one step raises no event.
    if (steps_ > 1) value = std::round(value * float(steps_ - 1)) / float(steps_ - 1);
    if (value == value_) return;
    value_ = value;
    Place();
    if (notify) UITouch::Send(&Object(), [this] { OnChange(value_); });
}

void UIProgressBar::SetDirection(FillDirection direction) {
    direction_ = direction;
    Place();
}

void UIProgressBar::SetParts(Ref<UISprite> foreground, Ref<UISprite> background, Ref<UIWidget> thumb) {
    foreground_ = foreground, background_ = background, thumb_ = thumb;
    // Setting the same size again passes it on to the new sprites.
    SetSize(size_);
}

void UIProgressBar::SetSize(glm::vec2 size) {
    UIWidget::SetSize(size);
    if (background_) background_->SetSize(size_);
    if (foreground_) foreground_->SetSize(size_ - 2 * inset_);
    Place();
}

void UIProgressBar::SetInset(float inset) {
    inset_ = inset;
    SetSize(size_);
}

static bool IsVertical(FillDirection direction) {
    return direction == FillDirection::BottomToTop || direction == FillDirection::TopToBottom;
}

glm::vec2 UIProgressBar::End() const {
    bool isBackwards = direction_ == FillDirection::RightToLeft || direction_ == FillDirection::TopToBottom;
    // At 0.75 on a bar 200 wide, left to right ends 50 to the right of the centre, and right to
    // left 50 to the left of it.
    float along = (isBackwards ? 1 - value_ : value_) - 0.5f;
    return IsVertical(direction_) ? glm::vec2(0, along * size_.y) : glm::vec2(along * size_.x, 0);
}

void UIProgressBar::Place() {
    if (foreground_) {
        foreground_->SetFillDirection(direction_);
        foreground_->SetFill(value_);
    }
    if (!thumb_) return;
    thumb_->SetPlace(End());
    // The touch area is longer than the bar, because half of the thumb extends beyond each end.
    if (auto* collider = Get<UICollider>()) {
        UIRect area = LocalRect();
        glm::vec2 over =
            IsVertical(direction_) ? glm::vec2(0, thumb_->Size().y / 2) : glm::vec2(thumb_->Size().x / 2, 0);
        collider->SetArea({area.left - over.x, area.bottom - over.y, area.right + over.x, area.top + over.y});
    }
}

void UIProgressBar::SetSlider(bool slider) {
    auto* collider = Get<UICollider>();
    if (!slider && collider) return Destroy(collider);
    if (!slider || collider) return;
    collider = Object().Add<UICollider>();
    collider->OnPress.Add(this, [this](bool down) {
        if (down) Touched();
    });
    collider->OnDrag.Add(this, [this](glm::vec2) { Touched(); });
    // If there is a thumb, this gives the new collider its longer area.
    Place();
}

void UIProgressBar::Touched() {
    glm::vec2 local(transform().ToLocal({UITouch::Current().position, 0}));
    UIRect rect = LocalRect();
    // The lower limit of 1 avoids a division by zero on a bar without size. A touch beyond the bar
    // gives less than 0 or more than 1, which `SetValue` clamps.
    float x = (local.x - rect.left) / std::max(rect.Width(), 1.0f),
          y = (local.y - rect.bottom) / std::max(rect.Height(), 1.0f);
    switch (direction_) {
        case FillDirection::RightToLeft:
            return SetValue(1 - x);
        case FillDirection::BottomToTop:
            return SetValue(y);
        case FillDirection::TopToBottom:
            return SetValue(1 - y);
        default:
            return SetValue(x);
    }
}

}  // namespace engine
