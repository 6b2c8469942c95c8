#pragma once
#include "engine/widgets/UIPanel.h"

namespace engine {

ENUM(ScrollMovement, Horizontal, Vertical, Free)

// Lets the player scroll the content of the clipping panel on its object. It moves the panel one way and the clip
// offset the other way, so that the visible part stays in place.
class UIScrollView : public Component {
public:
    ScrollMovement movement = ScrollMovement::Vertical;
    // Where content lies that is smaller than the window, and where `ResetPosition` starts.
    Pivot contentPivot = Pivot::TopLeft;
    float margin = 0;  // empty space before the first and after the last item
    bool restrictWithinPanel = true;
    float momentumAmount = 35;
    Event<> OnDragStarted, OnDragFinished, OnStoppedMoving;
    Event<> OnWheelFinished;  // raised when the content stops after the player used the mouse wheel

    UIPanel& Panel() const;
    // Rectangle of the content, relative to the panel. Cached until `InvalidateBounds`.
    UIRect Bounds() const;
    void InvalidateBounds() { boundsValid_ = false; }
    void ResetPosition();
    void UpdatePosition();                    // keeps the position as far as the content allows
    bool RestrictWithinBounds(bool instant);  // true if the content had to be moved
    void MoveRelative(glm::vec2 by);          // counts as moved by the player
    glm::vec2 MovedByPlayer() const { return movedByPlayer_; }
    void SetDragAmount(float x, float y);  // position along each axis, from 0 to 1
    glm::vec2 Momentum() const { return momentum_; }
    void StopMomentum() { momentum_ = {0, 0}; }

    void Press(bool pressed);
    bool IsPressed() const { return pressed_; }
    void Drag(glm::vec2 delta);
    void Scroll(float wheel);

    void Created() override;
    void LateUpdate() override;

private:
    void Slide(glm::vec2 by);
    bool isWheeled_ = false;
    glm::vec2 momentum_{0, 0}, movedByPlayer_{0, 0};
    mutable UIRect bounds_;
    mutable bool boundsValid_ = false;
    bool pressed_ = false, dragging_ = false;
};

// A thin bar at the edge of a list that shows how much of it is visible, and where.
class UIScrollMark : public UIWidget {
public:
    void LateUpdate() override;
    void Draw(Canvas& canvas) override;
    bool CountsAsContent() const override { return false; }

private:
    float seen_ = 1, passed_ = 0;  // parts of the whole length that are visible, and that were scrolled past
    int frames_ = 0;
};

// Says which scroll view moves when the player drags this widget. While this component is disabled, such drags scroll
// nothing.
class UIDragScrollView : public Component {
public:
    Ref<UIScrollView> scrollView;  // null means the nearest one around the object
    UIScrollView* Target() const;
};

// Scrolls a view to a target, fast at first.
class UISpring : public Component {
public:
    static UISpring* Begin(UIScrollView& view, glm::vec2 target, float strength);
    glm::vec2 target{0, 0};
    float strength = 10;
    Callback<> onFinished;

    void Update() override;
};

class UICenterOnChild : public Component {
public:
    float springStrength = 8;

    void Recenter();
    void CenterOn(SceneObject* child, bool instant = false);

    void Enabled() override;

private:
    UIScrollView* View();
    Ref<UIScrollView> view_;
};

}  // namespace engine

using engine::ScrollMovement;
using engine::UICenterOnChild;
using engine::UIDragScrollView;
using engine::UIScrollView;
using engine::UISpring;
