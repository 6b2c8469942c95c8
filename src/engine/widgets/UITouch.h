#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/widgets/UIWidget.h"

namespace engine {

// One finger, or the mouse.
struct Touch {
    int id = 0;
    glm::vec2 position{0, 0}, start{0, 0}, delta{0, 0};  // in units of the screen
    double startTime = 0;                                // Time::Unscaled()
    bool dragging = false;                               // it moved too far to be a click
    bool swiped = false;                                 // and so far that it was told as a swipe
};

// Where a widget can be touched. It takes touches while it is enabled and its object active, whatever its alpha; what
// its panel cuts off is not touched. The touch goes to the topmost one only, and stays with it until the finger lifts.
class UICollider : public Component {
public:
    Event<> OnClick;  // pressed and released on it, without a drag between
    Event<> OnDoubleClick;
    Event<bool> OnPress;      // true when a finger comes down, false when it lifts, wherever it is then
    Event<glm::vec2> OnDrag;  // moved by so many units
    Event<> OnDragStart, OnDragEnd;
    // It has gone far to one side, or a little quickly: 1 to the right, -1 to the left. Once while the finger is down.
    Event<int> OnSwipe;
    Event<> OnPointed;  // the mouse has come to rest on it, unpressed

    bool onlyPointed = false;  // touches go through it to what lies beneath

    std::string handler;  // what a click calls, by its name in the layout: for tests and tools

    // Without a size of its own it covers the widget on its object.
    void SetArea(const UIRect& area) { area_ = area; }
    void FollowWidget() { area_.reset(); }
    UIRect Area() const;
    glm::vec2 Center();  // on the screen
    bool CanTouch();     // a finger would reach it there

private:
    std::optional<UIRect> area_;
};

// Gives touches to the colliders. The window feeds it each frame; tests do the same by hand.
class UITouch {
public:
    static void Down(int id, glm::vec2 position);
    static void Move(int id, glm::vec2 position);
    static void Up(int id, glm::vec2 position);
    static void CancelAll();
    static void SetMultiple(bool several);  // off: one finger at a time, as in menus

    static UICollider* Find(glm::vec2 position);     // what a finger there would touch
    static UICollider* Pointed(glm::vec2 position);  // what a mouse that rests there points at
    static const Touch& Current();                   // inside a handler: the touch that caused it
    // Inside a handler that a layout names: the node that was pressed, changed or submitted; else null.
    static SceneObject* Sender();
    static void Send(SceneObject* sender, const std::function<void()>& handler);
};

}  // namespace engine

using engine::Touch;
using engine::UICollider;
using engine::UITouch;
