/*
 * Scrolls a panel by moving it and its clip offset in opposite directions. Drags move the content
 * at once and build up momentum, while the wheel only adds momentum, which `LateUpdate` spends
 * over the next frames until it is small or the content passes a limit. A spring then pulls the
 * content back. The content's rectangle is cached, so code that adds, removes or resizes rows must
 * invalidate it. The other components draw the scroll position, pick the view that a drag moves,
 * or bring a child to the centre.
 */
#include "engine/widgets/UIScrollView.h"

#include <cmath>

#include "engine/render/Canvas.h"
#include "engine/scene/Time.h"
#include "engine/widgets/UICollider.h"
#include "engine/widgets/WidgetTable.h"

namespace engine {
namespace {

// The first two are rates of exponential decay per second, the third is the speed below which the
// content stops. A speed divided by `Slowing` is the distance still to run: 1100 / 5.5 = 200
// units.
constexpr float SpringBack = 13, Slowing = 5.5f, Resting = 8;

// How far the content must move to cover the window. `pivot` says where content lies that is smaller than the window.
float Correction(float low, float high, float windowLow, float windowHigh, float pivot) {
    // Content from 0 to 60 in a window from 0 to 100 moves by 40 * 0.5 = 20 if the pivot is 0.5.
    if (high - low <= windowHigh - windowLow) return windowLow + (windowHigh - windowLow - (high - low)) * pivot - low;
    if (low > windowLow) return windowLow - low;
    if (high < windowHigh) return windowHigh - high;
    return 0;
}

}  // namespace

UIPanel& UIScrollView::Panel() const {
    auto* panel = dynamic_cast<UIPanel*>(WidgetOn(Object()));
    if (!panel) throw std::logic_error("a scroll view needs a panel on its object: " + Object().Path());
    return *panel;
}

void UIScrollView::Created() {
    auto* collider = Object().GetOrAdd<UICollider>();
    collider->SetArea(Panel().ClipRect());
    // Scrolling shifts the clip rectangle relative to the panel, so the touch area has to follow
    // it to stay over the window.
    Panel().OnClipMove.Add(this, [collider = Ref<UICollider>(collider)](UIPanel* panel) {
        if (collider) collider->SetArea(panel->ClipRect());
    });
}

UIRect UIScrollView::Bounds() const {
    // Scrolling itself needn't invalidate this: the rectangle is relative to the panel, and it is
    // the window that moves over it.
    if (boundsValid_) return bounds_;
    bounds_ = {};
    for (std::size_t i = 0; i < Object().ChildCount(); ++i)
        if (Object().Child(i)->IsActive()) bounds_ = bounds_.Join(UIWidget::BoundsOf(*Object().Child(i), Object()));
    if (!bounds_.IsEmpty()) {
        // The margin applies only along the axes that can scroll.
        if (movement != ScrollMovement::Vertical) bounds_.left -= margin, bounds_.right += margin;
        if (movement != ScrollMovement::Horizontal) bounds_.bottom -= margin, bounds_.top += margin;
    }
    boundsValid_ = true;
    return bounds_;
}

void UIScrollView::MoveRelative(glm::vec2 by) {
    // Steps of momentum and of the spring come through here and count as well. Instant corrections
    // and `SetDragAmount` call `Slide` and don't.
    movedByPlayer_ += by;
    Slide(by);
}
void UIScrollView::Slide(glm::vec2 by) {
    if (by == glm::vec2(0)) return;
    UIPanel& panel = Panel();
    // Moving by 30 adds 30 to the place and takes 30 from the offset, so their sum, which fixes
    // the window, stays the same.
    panel.SetPlace(panel.Place() + by);
    panel.SetClipOffset(panel.ClipOffset() - by);
}

bool UIScrollView::RestrictWithinBounds(bool instant) {
    UIRect content = Bounds(), window = Panel().ClipRect();
    if (content.IsEmpty()) return false;
    glm::vec2 pivot = PivotPoint(contentPivot), by(0);
    if (movement != ScrollMovement::Vertical)
        by.x = Correction(content.left, content.right, window.left, window.right, pivot.x);
    if (movement != ScrollMovement::Horizontal)
        by.y = Correction(content.bottom, content.top, window.bottom, window.top, pivot.y);
    // Ignores tiny remainders, which would otherwise start the spring again.
    if (std::abs(by.x) < 0.1f && std::abs(by.y) < 0.1f) return false;
    // Leftover momentum would work against the spring.
    momentum_ = {0, 0};
    if (instant) Slide(by);
    else UISpring::Begin(*this, Panel().Place() + by, SpringBack);
    return true;
}

void UIScrollView::ResetPosition() {
    InvalidateBounds();
    momentum_ = {0, 0};
    // A spring that is still running would pull the content back to its old target.
    if (auto* spring = Get<UISpring>()) spring->SetEnabled(false);
    UIRect content = Bounds(), window = Panel().ClipRect();
    if (content.IsEmpty()) return;
    glm::vec2 pivot = PivotPoint(contentPivot), by(0);
    if (movement != ScrollMovement::Vertical)
        by.x = window.left + (window.Width() - content.Width()) * pivot.x - content.left;
    // Also aligns content that is larger than the window: with 300 in a window of 100 and a pivot
    // of 1, the bottom lies 200 below the window's, so the tops meet.
    if (movement != ScrollMovement::Horizontal)
        by.y = window.bottom + (window.Height() - content.Height()) * pivot.y - content.bottom;
    MoveRelative(by);
}

void UIScrollView::UpdatePosition() {
    // Must come first, or the correction would use the rectangle from before the change.
    InvalidateBounds();
    RestrictWithinBounds(true);
}

void UIScrollView::SetDragAmount(float x, float y) {
    UIRect content = Bounds(), window = Panel().ClipRect();
    // How far the content exceeds the window, or 0 if it fits.
    glm::vec2 room(std::max(content.Width() - window.Width(), 0.0f),
                   std::max(content.Height() - window.Height(), 0.0f));
    glm::vec2 by(0);
    if (movement != ScrollMovement::Vertical) by.x = window.left - room.x * x - content.left;
    // Here 0 lines up the tops. With content of 300 in a window of 100, 1 raises it by 200, so the
    // bottoms meet.
    if (movement != ScrollMovement::Horizontal) by.y = window.top + room.y * y - content.top;
    Slide(by);
}

void UIScrollView::Press(bool pressed) {
    if (pressed == pressed_) return;
    pressed_ = pressed;
    if (pressed) {
        momentum_ = {0, 0};
        InvalidateBounds();
        if (auto* spring = Get<UISpring>()) spring->SetEnabled(false);
    } else if (dragging_) {
        dragging_ = false;
        // Comes before the event, so that a handler such as `Recenter` can replace the target of
        // the spring started here.
        if (restrictWithinPanel) RestrictWithinBounds(false);
        OnDragFinished();
    }
}

void UIScrollView::Drag(glm::vec2 delta) {
    if (!IsRunning()) return;
    if (movement == ScrollMovement::Horizontal) delta.y = 0;
    if (movement == ScrollMovement::Vertical) delta.x = 0;
    if (!dragging_) {
        dragging_ = true;
        OnDragStarted();
    }
    UIRect content = Bounds(), window = Panel().ClipRect();
    bool outside = (delta.x && (content.left > window.left || content.right < window.right)) ||
                   (delta.y && (content.top < window.top || content.bottom > window.bottom));
    // Content that already leaves a gap at an edge follows the finger at half speed.
    MoveRelative(restrictWithinPanel && outside ? delta * 0.5f : delta);
    // Blends the old momentum with the speed of this drag, so a single uneven frame doesn't decide
    // the throw. From rest, 600 units per second give 240 with the default amount, and further
    // drags bring it closer to 600.
    momentum_ = momentum_ * 0.6f + delta / Time::FrameSeconds * 0.4f * (momentumAmount / 35);
}

void UIScrollView::Scroll(float wheel) {
    if (!IsRunning()) return;
    InvalidateBounds();
    if (auto* spring = Get<UISpring>()) spring->SetEnabled(false);
    glm::vec2 way = movement == ScrollMovement::Horizontal ? glm::vec2(wheel, 0) : glm::vec2(0, -wheel);
    // Quick turns of the wheel add up. A value of 1 runs for roughly 900 / 5.5, or about 160
    // units.
    momentum_ += way * 900.0f, isWheeled_ = true;
}

void UIScrollView::LateUpdate() {
    if (pressed_) {
        // A finger that rests before it lifts doesn't throw the content.
        momentum_ *= std::exp(-Time::UnscaledDelta() * 3);
        return;
    }
    if (momentum_ == glm::vec2(0)) return;
    MoveRelative(momentum_ * Time::UnscaledDelta());
    // The exponential makes the slowing independent of the frame rate, as two half steps multiply
    // to one whole.
    momentum_ *= std::exp(-Time::UnscaledDelta() * Slowing);
    bool stopped = glm::length(momentum_) < Resting;
    if (stopped) momentum_ = {0, 0};
    // Past a limit the spring takes over. This counts as a stop, and the spring raises
    // `OnStoppedMoving` again when it arrives.
    if (restrictWithinPanel && RestrictWithinBounds(false)) stopped = true;
    if (stopped) OnStoppedMoving();
    if (stopped && std::exchange(isWheeled_, false)) OnWheelFinished();
}

void UIScrollMark::LateUpdate() {
    constexpr float Thickness = 6;
    constexpr int Often = 10;
    // The mark has to be a direct child of the object with the scroll view.
    auto& view = *Object().Parent()->Get<UIScrollView>();
    if (++frames_ % Often == 0) view.InvalidateBounds();  // rows are added and removed without notice
    const UIRect content = view.Bounds(), window = view.Panel().ClipRect();
    // Set again in each update, because the mark is a child of the panel and would otherwise
    // scroll away with the rows.
    SetPlace({window.right - Thickness / 2, window.Center().y});
    SetSize({Thickness, window.Height()});
    const float whole = content.Height();
    // With content of 400 in a window of 100, a quarter is seen. If the content's top is 200 above
    // the window's, half was passed.
    seen_ = whole > window.Height() + 1 ? window.Height() / whole : 1;
    passed_ = seen_ < 1 ? std::clamp((content.top - window.top) / whole, 0.0f, 1 - seen_) : 0;
}

void UIScrollMark::Draw(Canvas& canvas) {
    if (seen_ == 1) return;
    UIRect bar = LocalRect();
    canvas.Fill(bar, Color::White.WithAlpha(0.1f));
    // With those numbers, a mark 100 high gets its bright part from 50 to 75 below its top.
    bar.top -= passed_ * Height();
    bar.bottom = bar.top - seen_ * Height();
    canvas.Fill(bar, Color::White.WithAlpha(0.45f));
}

UIScrollView* UIDragScrollView::Target() const {
    return scrollView ? scrollView.Get() : Object().GetInParents<UIScrollView>();
}

UISpring* UISpring::Begin(UIScrollView& view, glm::vec2 target, float strength) {
    auto* spring = view.Object().GetOrAdd<UISpring>();
    spring->target = target;
    spring->strength = strength;
    // A view has one spring, which each call reuses, so a callback must be set on the result after
    // `Begin`.
    spring->onFinished = nullptr;
    spring->SetEnabled(true);
    return spring;
}

void UISpring::Update() {
    auto* view = Get<UIScrollView>();
    if (!view) return SetEnabled(false);
    glm::vec2 left = target - view->Panel().Place();
    bool there = glm::length(left) < 0.5f;
    // Covers a fixed share of the remaining way per unit of time: at strength 13 and 0.02 seconds,
    // about 23%. The last half unit is done in one step.
    view->MoveRelative(there ? left : left * (1 - std::exp(-strength * Time::UnscaledDelta())));
    if (!there) return;
    // Disabled before the callback runs, so that the callback can start the spring again.
    SetEnabled(false);
    std::exchange(onFinished, nullptr)();
    view->OnStoppedMoving();
}

UIScrollView* UICenterOnChild::View() {
    // Returning early here also keeps the handlers below from being added twice.
    if (view_) return view_.Get();
    view_ = Object().GetInParents<UIScrollView>();
    for (Event<>* moved : {view_ ? &view_->OnDragFinished : nullptr, view_ ? &view_->OnWheelFinished : nullptr})
        if (moved)
            moved->Add(this, [this] {
                // The handlers stay registered while this component is disabled.
                if (IsRunning()) Recenter();
            });
    return view_.Get();
}

void UICenterOnChild::Enabled() {
    if (View()) Recenter();
}

void UICenterOnChild::Recenter() {
    UIScrollView* view = View();
    if (!view) return;
    // Looks ahead by half the way that the content would still run.
    glm::vec2 middle = view->Panel().ClipRect().Center() - view->Momentum() / Slowing * 0.5f;
    SceneObject* nearest = nullptr;
    float best = 0;
    for (SceneObject* child : Object().Children()) {
        if (!child->IsActive()) continue;
        // Goes through the world position, since the children may lie several levels below the
        // view.
        glm::vec2 place(view->transform().ToLocal(child->transform.Position()));
        float distance = glm::length(place - middle);
        if (!nearest || distance < best) nearest = child, best = distance;
    }
    if (nearest) CenterOn(nearest);
}

void UICenterOnChild::CenterOn(SceneObject* child, bool instant) {
    UIScrollView* view = View();
    if (!view || !child) return;
    glm::vec2 place(view->transform().ToLocal(child->transform.Position()));
    glm::vec2 by = view->Panel().ClipRect().Center() - place;
    if (view->movement == ScrollMovement::Horizontal) by.y = 0;
    if (view->movement == ScrollMovement::Vertical) by.x = 0;
    // Momentum would carry the content past the child. `Recenter` has already used it for its look
    // ahead.
    view->StopMomentum();
    if (instant) view->MoveRelative(by);
    else UISpring::Begin(*view, view->Panel().Place() + by, springStrength);
}

}  // namespace engine
