#include "ui/UIScrollBarWrap.h"

#include <cmath>

#include "engine/widgets/UIScrollView.h"
#include "engine/widgets/UITween.h"

LAYOUT_CLASS(UIScrollBarWrap);
LAYOUT_CLASS(ScrollMark);

bool UIScrollBarWrap::IsInverted() const {
    return widgetFill == FillDirection::RightToLeft || widgetFill == FillDirection::TopToBottom;
}

void UIScrollBarWrap::Change(float& at, float value) {
    value = std::isfinite(value) ? std::clamp(value, 0.0f, 1.0f) : 1;
    if (value == at) return;
    at = value;
    mIsDirty = true;
    if (Object().IsActiveInScene()) ForceUpdate();
}

void UIScrollBarWrap::SetSize(float size) {
    Change(mSize, size);
    bool needed = mSize < 1;
    if (needed == mActive) return;
    mActive = needed;
    TweenAlpha::Begin(&Object(), 0.25f, needed ? 1.0f : 0.0f);
}

void UIScrollBarWrap::SetValue(float value) { Change(mValue, value); }

void UIScrollBarWrap::ForceUpdate() {
    mIsDirty = false;
    float half = mSize / 2, center = half + (1 - 2 * half) * mValue;
    float start = center - half, end = center + half;
    if (IsInverted()) std::tie(start, end) = std::pair(1 - end, 1 - start);
    if (!widgetForeground) return;
    if (isHorizontal) widgetForeground->SetDrawRegion(start, 0, end, 1);
    else widgetForeground->SetDrawRegion(0, start, 1, end);
}

void UIScrollBarWrap::Update() {
    if (mIsDirty) ForceUpdate();
}

void ScrollMark::Update() {
    for (SceneObject* beside : Object().Parent()->Children()) {
        auto* view = beside->Get<UIScrollView>();
        if (!view) continue;
        UIRect row = view->Bounds(), window = view->Panel().ClipRect();
        float room = row.Width() - window.Width();
        SetSize(room > 1 ? window.Width() / row.Width() : 1);
        SetValue(room > 1 ? (window.left - row.left) / room : 0);
    }
    UIScrollBarWrap::Update();
}
