/*
 * Turns the touches that a collider on the same object reports into clicks, a short shrinking
 * animation and a grey look. Created() connects the collider's events to Click() and ShowPress(),
 * while pressed_ and scale_ carry a press from its start to its release.
 */
#include "engine/widgets/UIButton.h"

#include "engine/widgets/UIScrollView.h"
#include "engine/widgets/UITween.h"

namespace engine {

Event<UIButton*> UIButton::OnAnyClick;

void UIButton::Created() {
    auto* collider = Object().GetOrAdd<UICollider>();
    collider->OnClick.Add(this, &UIButton::Click);
    collider->OnPress.Add(this, &UIButton::ShowPress);
    collider->OnDragStart.Add(this, [this] {
        if (Object().GetInParents<UIScrollView>()) ShowPress(false);
    });
    scale_ = transform().LocalScale();
}

void UIButton::Click() {
    if (!IsRunning()) return;
    Ref<UIButton> self(this);  // a handler may destroy the button
    OnAnyClick(this);
    if (self) OnClick();
}

// The scale without the current animation.
glm::vec3 UIButton::RestScale() {
    auto* swing = Get<TweenScale>();
    // With an animation under way, the current scale is only a passing value, so a button pressed
    // again while it springs back would end up smaller.
    if (!swing || !swing->IsEnabled()) return transform().LocalScale();
    return swing->style == TweenStyle::Once ? swing->to : swing->from;
}

void UIButton::ShowPress(bool down) {
    // Only a new press is refused. A release still gets through, so a button disabled while
    // pressed springs back.
    if (down && !IsEnabled()) return;
    if (down) {
        if (!pressed_) scale_ = RestScale();
        TweenScale::Begin(&Object(), 0, scale_ * 0.94f);
    } else if (pressed_) {
        TweenScale::Begin(&Object(), 0.16f, scale_)->With(Ease::Back);
    }
    pressed_ = down;
}

void UIButton::SetGray(bool gray) {
    if (gray == gray_) return;
    gray_ = gray;
    if (auto* widget = Get<UIWidget>()) {
        // Kept for the way back, because the widget itself then holds the grey.
        if (gray) color_ = widget->GetColor();
        widget->SetColor(gray ? Color{0.45f, 0.47f, 0.52f, color_.a * 0.75f} : color_);
    }
}

void UIButton::SetEnabled(bool enabled) {
    Component::SetEnabled(enabled);
    SetGray(!enabled);
}
void UIButton::Disabled() {
    // A hidden button can't spring back, because its animations stand still. So it gets its normal size at once.
    if (std::exchange(pressed_, false)) transform().SetLocalScale(scale_);
}

}  // namespace engine
