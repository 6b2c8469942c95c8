/*
 * Turns raw finger positions into presses, drags, swipes and clicks for the collider under the
 * finger and the scroll view around it. Down records the finger with its target, Move and Up look
 * it up by id, and an id that isn't recorded is ignored there. Handlers run in the middle of these
 * steps and may change the list of fingers or destroy widgets, so the code holds Refs and copies
 * and looks the finger up again after calling them.
 */
#include "engine/widgets/UITouch.h"

#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "engine/widgets/UIScrollView.h"

namespace engine {
namespace {

constexpr float DragDistance = 24;    // units; a finger that moves less only trembles, and doesn't drag
constexpr float SwipeDistance = 250;  // units; a swipe this long counts at any speed, and a shorter one if it is quick
constexpr float FlickDistance = 100, FlickSeconds = 0.6f;
constexpr float DoubleClickSeconds = 0.35f;

struct TouchingFinger {
    Touch touch;
    Ref<UICollider> target;
    Ref<UIScrollView> scroll;
};
struct TouchState {
    std::vector<TouchingFinger> fingers;
    Touch current;
    SceneObject* sender = nullptr;
    Ref<UICollider> lastClicked;
    double lastClickTime = -1;
    bool several = false;
};
// Made on first use and never deleted. OnReset only puts back the initial values.
TouchState& Touches() {
    static TouchState* state = [] {
        auto* made = new TouchState;
        OnReset([made] { *made = TouchState(); });
        return made;
    }();
    return *state;
}

TouchingFinger* FindFinger(int id) {
    for (TouchingFinger& finger : Touches().fingers)
        if (finger.touch.id == id) return &finger;
    return nullptr;
}

UIScrollView* ScrollFor(UICollider& target) {
    if (auto* drag = target.Get<UIDragScrollView>()) return drag->IsRunning() ? drag->Target() : nullptr;
    // A target with its own drag handlers keeps the drag for itself.
    return target.OnDrag.HasHandlers() ? nullptr : target.Object().GetInParents<UIScrollView>();
}

// Finds the scroll view that moves in this direction: the inner one, or one around it. For example, the inner one may
// only scroll sideways, and the outer one only up and down.
UIScrollView& Along(UIScrollView& inner, glm::vec2 way) {
    bool isSideways = std::abs(way.x) >= std::abs(way.y);
    for (UIScrollView* view = &inner; view;) {
        if (view->movement == ScrollMovement::Free || (view->movement == ScrollMovement::Horizontal) == isSideways)
            return *view;
        SceneObject* around = view->Object().Parent();
        view = around ? around->GetInParents<UIScrollView>() : nullptr;
    }
    return inner;
}

void Click(UICollider& target) {
    TouchState& state = Touches();
    bool twice = state.lastClicked == &target && Time::Unscaled() - state.lastClickTime < DoubleClickSeconds;
    // Forgetting the target after a double click makes a third quick click start a new pair.
    state.lastClicked = twice ? nullptr : &target;
    state.lastClickTime = Time::Unscaled();
    // OnClick may destroy the target, and then the Ref is null.
    Ref<UICollider> ref(&target);
    target.OnClick();
    if (twice && ref) ref->OnDoubleClick();
}

// Reports a swipe to the left or right, once per touch. If `distance` is short, the finger must have moved more than
// twice as far sideways as up or down.
void TellSwipe(UICollider& target, Touch& touch, float distance) {
    const glm::vec2 way = touch.position - touch.start;
    // For example, 120 units sideways and 70 up is too slanting for a flick, because 120 <= 2 *
    // 70.
    const bool isSlanting = distance < SwipeDistance && std::abs(way.x) <= 2 * std::abs(way.y);
    if (touch.swiped || std::abs(way.x) < distance || isSlanting) return;
    touch.swiped = true;
    target.OnSwipe(way.x > 0 ? 1 : -1);
}

void EndDrag(const Ref<UICollider>& target, Touch& touch) {
    if (target && Time::Unscaled() - touch.startTime < FlickSeconds) TellSwipe(*target, touch, FlickDistance);
    if (target) target->OnDragEnd();
}

}  // namespace

void UITouch::Down(int id, glm::vec2 position) {
    TouchState& state = Touches();
    // With one finger allowed, a second one is dropped here, and so are its later moves.
    if (FindFinger(id) || (!state.several && !state.fingers.empty())) return;
    state.current = {id, position, position, {0, 0}, Time::Unscaled(), false};
    Ref<UICollider> target = UICollider::Find(position);
    Ref<UIScrollView> scroll = target ? ScrollFor(*target) : nullptr;
    // Recorded before the handlers run, so that a handler calling CancelAll finds this finger too.
    state.fingers.push_back({state.current, target, scroll});
    if (scroll) scroll->Press(true);
    if (target) target->OnPress(true);
}

void UITouch::Move(int id, glm::vec2 position) {
    TouchingFinger* finger = FindFinger(id);
    if (!finger || finger->touch.position == position) return;
    Touch& touch = finger->touch;
    touch.delta = position - touch.position;
    touch.position = position;
    bool begins = !touch.dragging && glm::length(position - touch.start) > DragDistance;
    touch.dragging = touch.dragging || begins;
    Touches().current = touch;
    if (!touch.dragging) return;
    Ref<UICollider> target = finger->target;  // copies, because the handlers may change the list of fingers
    Ref<UIScrollView> scroll = finger->scroll;
    // The first step covers the whole way from the start. After three moves of 10 units in one
    // direction, it is 30, so nothing is lost to the threshold.
    glm::vec2 by = begins ? touch.position - touch.start : touch.delta;
    // Only the beginning of a drag chooses a view. The old one is then released before the new one
    // is pressed.
    if (UIScrollView* chosen = begins && scroll ? &Along(*scroll, by) : scroll.Get(); chosen != scroll.Get()) {
        finger->scroll = chosen;
        std::exchange(scroll, chosen)->Press(false);
        if (scroll) scroll->Press(true);
    }
    if (begins && target) target->OnDragStart();
    if (scroll) scroll->Drag(by);
    if (target) target->OnDrag(by);
    // Passes the stored touch rather than a copy, so that swiped stays set for the rest of the
    // touch.
    if (TouchingFinger* still = FindFinger(id); still && target) TellSwipe(*target, still->touch, SwipeDistance);
}

void UITouch::Up(int id, glm::vec2 position) {
    Move(id, position);
    TouchingFinger* finger = FindFinger(id);
    if (!finger) return;
    TouchingFinger ended = *finger;
    // Removed before the release handlers run, so that CancelAll in one of them can't release this
    // finger twice.
    Touches().fingers.erase(Touches().fingers.begin() + (finger - Touches().fingers.data()));
    Touches().current = ended.touch;
    Ref<UICollider> target = ended.target;
    if (ended.scroll) ended.scroll->Press(false);
    if (target) target->OnPress(false);
    // A drag doesn't end in a click. Without a drag, the finger must lift over the collider it
    // pressed.
    if (ended.touch.dragging) EndDrag(target, ended.touch);
    else if (target && target->IsRunning() && UICollider::Find(position) == target.Get()) Click(*target);
}

void UITouch::CancelAll() {
    auto fingers = std::exchange(Touches().fingers, {});
    for (TouchingFinger& finger : fingers) {
        if (finger.scroll) finger.scroll->Press(false);
        if (finger.target) finger.target->OnPress(false);
        if (finger.target && finger.touch.dragging) finger.target->OnDragEnd();
    }
}

void UITouch::SetMultiple(bool several) { Touches().several = several; }
const Touch& UITouch::Current() { return Touches().current; }
SceneObject* UITouch::Sender() { return Touches().sender; }

void UITouch::Send(SceneObject* sender, const std::function<void()>& handler) {
    // The destructor puts the old sender back, also after nested calls or an exception.
    struct Back {
        SceneObject* old = Touches().sender;
        ~Back() { Touches().sender = old; }
    } back;
    Touches().sender = sender;
    handler();
}

}  // namespace engine
