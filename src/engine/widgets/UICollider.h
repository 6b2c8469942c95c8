#pragma once
#include <optional>
#include <string>

#include "engine/base/Event.h"
#include "engine/widgets/UIWidget.h"

namespace engine {

// The area in which a widget can be touched. Only one collider gets a touch, and keeps it until the touch ends.
class UICollider : public Component {
public:
    Event<> OnClick;  // pressed and released on it, without dragging
    Event<> OnDoubleClick;
    // True when a finger touches the collider, false when that touch ends, wherever the finger is then.
    Event<bool> OnPress;
    Event<glm::vec2> OnDrag;  // by how many units the finger has moved
    Event<> OnDragStart, OnDragEnd;
    // 1 is right, -1 left. Raised once per touch.
    Event<int> OnSwipe;
    Event<> OnPointed;

    bool onlyPointed = false;  // notices only the mouse pointer; touches go through to what lies below

    static UICollider* Find(glm::vec2 position);
    static UICollider* Pointed(glm::vec2 position);  // what the mouse points at while no button is pressed

    std::string handler;

    // Without an area of its own, the collider covers the widget on its object.
    void SetArea(const UIRect& area) { area_ = area; }
    void FollowWidget() { area_.reset(); }
    UIRect Area() const;
    glm::vec2 Center();
    bool CanTouch();  // false if a finger on its centre would touch something else

private:
    std::optional<UIRect> area_;
};

}  // namespace engine

using engine::UICollider;
