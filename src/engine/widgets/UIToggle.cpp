/*
 * Keeps an on/off state, shows it through the mark's alpha and flips it when the object's button
 * is clicked.
 */
#include "engine/widgets/UIToggle.h"

#include "engine/widgets/UIButton.h"
#include "engine/widgets/UITouch.h"

namespace engine {

void UIToggle::SetMark(Ref<UIWidget> mark) {
    mark_ = mark;
    if (mark_) mark_->SetAlpha(on_ ? 1.0f : 0.0f);
}

void UIToggle::SetOn(bool on, bool notify) {
    if (on == on_) return;
    on_ = on;
    SetMark(mark_);
    // on_ is already set here, and the others are only turned off, so these nested calls don't
    // spread further.
    if (on && group && Object().Parent())
        for (UIToggle* other : Object().Parent()->GetAllInChildren<UIToggle>(true))
            if (other != this && other->group == group) other->SetOn(false, notify);
    if (notify) UITouch::Send(&Object(), [this] { OnChange(on_); });
}

void UIToggle::Created() {
    // In a group, a click can't turn the toggle off.
    Object().GetOrAdd<UIButton>()->OnClick.Add(this, [this] { SetOn(group ? true : !on_); });
}

}  // namespace engine
