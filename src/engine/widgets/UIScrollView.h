#pragma once
#include "engine/widgets/UIPanel.h"

namespace engine {

ENUM(ScrollMovement, Horizontal, Vertical, Free)

// Moves the content of a clipping panel under the finger, lets it run on, and pulls it back inside. It stands on the
// panel's object: the panel moves, its clip offset the other way, so that the window stays where it is.
class UIScrollView : public Component {
public:
    ScrollMovement movement = ScrollMovement::Vertical;
    Pivot contentPivot = Pivot::TopLeft;  // where content smaller than the window lies, and where a reset begins
    float margin = 0;                     // free before the first and after the last of the content
    bool restrictWithinPanel = true;
    float momentumAmount = 35;
    Event<> OnDragStarted, OnDragFinished, OnStoppedMoving;
    Event<> OnWheelFinished;  // what the wheel has pushed has come to rest

    UIPanel& Panel() const;
    UIRect Bounds() const;  // of the content, in the panel's space; worked out anew after InvalidateBounds
    void InvalidateBounds() { boundsValid_ = false; }
    void ResetPosition();                     // to the beginning
    void UpdatePosition();                    // keeps the place as far as the content allows
    bool RestrictWithinBounds(bool instant);  // true when it had to pull the content back
    void MoveRelative(glm::vec2 by);          // as the player does
    glm::vec2 MovedByPlayer() const { return movedByPlayer_; }
    void SetDragAmount(float x, float y);  // 0 to 1 along each axis
    glm::vec2 Momentum() const { return momentum_; }
    void StopMomentum() { momentum_ = {0, 0}; }

    // Drags may come from outside, from whatever the finger lies on.
    void Press(bool pressed);
    bool IsPressed() const { return pressed_; }
    void Drag(glm::vec2 delta);
    void Scroll(float wheel);

    void Created() override;
    void LateUpdate() override;

private:
    void Slide(glm::vec2 by);  // since what it holds has changed
    bool isWheeled_ = false;
    glm::vec2 momentum_{0, 0}, movedByPlayer_{0, 0};
    mutable UIRect bounds_;
    mutable bool boundsValid_ = false;
    bool pressed_ = false, dragging_ = false;
};

// At the edge of a list: that it goes on, and how far one has come. It lies in the list, behind all that it holds.
class UIScrollMark : public UIWidget {
public:
    void LateUpdate() override;
    void Draw(Canvas& canvas) override;
    bool CountsAsContent() const override { return false; }

private:
    float seen_ = 1, passed_ = 0;  // parts of the whole
    int frames_ = 0;
};

// Whatever lies inside a scroll view hands its drags to it, unless it wants them itself. This gives them to another
// view, or while disabled to none.
class UIDragScrollView : public Component {
public:
    Ref<UIScrollView> scrollView;  // none: the nearest one above
    UIScrollView* Target() const;
};

// Brings a scroll view's content to a place, fast at first. One for each panel; a new start changes its target.
class UISpring : public Component {
public:
    static UISpring* Begin(UIScrollView& view, glm::vec2 target, float strength);
    glm::vec2 target{0, 0};
    float strength = 10;
    Callback<> onFinished;

    void Update() override;
};

// Lets a scroll view come to rest with one of this object's children in the middle.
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
