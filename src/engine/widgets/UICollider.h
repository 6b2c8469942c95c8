#pragma once
#include <optional>
#include <string>

#include "engine/base/Event.h"
#include "engine/widgets/UIWidget.h"

namespace engine {

// The area in which a widget can be touched. It is touchable while it is enabled and its object active, even if it is
// transparent, but not where a panel cuts it off. Only the topmost collider gets a touch, and keeps it until the finger
// lifts.
class UICollider : public Component {
public:
    Event<> OnClick;  // pressed and released on it, without dragging
    Event<> OnDoubleClick;
    // True when a finger touches it, false when that finger lifts, wherever it is then.
    Event<bool> OnPress;
    Event<glm::vec2> OnDrag;  // by how many units the finger has moved
    Event<> OnDragStart, OnDragEnd;
    // The finger has moved far to one side, or a shorter way quickly: 1 is right, -1 left. Raised once per touch.
    Event<int> OnSwipe;
    Event<> OnPointed;  // the mouse has stopped over it, with its button up

    bool onlyPointed = false;  // reacts only to `OnPointed`: touches go through to what lies below

    static UICollider* Find(glm::vec2 position);     // what a finger at this position would touch
    static UICollider* Pointed(glm::vec2 position);  // what the mouse with its button up points at there

    std::string handler;  // name of the handler that a click calls, for tests and tools

    // Without an area of its own, the collider covers the widget on its object.
    void SetArea(const UIRect& area) { area_ = area; }
    void FollowWidget() { area_.reset(); }
    UIRect Area() const;
    glm::vec2 Center();  // position on the screen
    bool CanTouch();     // false if a finger there would touch something else

private:
    std::optional<UIRect> area_;
};

}  // namespace engine

using engine::UICollider;
