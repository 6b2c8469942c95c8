/*
 * Places and sizes widgets relative to a frame, which is the nearest parent widget with a width or
 * else the screen. Resolving sets the scale, then the size, then the position, because the
 * position depends on the size just set. After a change of the screen size the tree below the root
 * is resolved from the top down, since a child reads the new size of its parent.
 */
#include "engine/widgets/UIPin.h"

#include "engine/widgets/UIPanel.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/WidgetTable.h"

namespace engine {

UIRect UIPin::FrameOf(const SceneObject& object) {
    SceneObject* parent = object.Parent();
    for (SceneObject* at = parent; at; at = at->Parent()) {
        UIWidget* widget = WidgetOn(*at);
        if (!widget || widget->Width() <= 0) continue;
        return at == parent ? widget->LocalRect() : widget->RectIn(*parent);
    }
    glm::vec2 half = UIRoot::Screen() / 2.0f;
    UIRect screen{-half.x, -half.y, half.x, half.y};
    return parent ? BoxIn(screen, glm::inverse(parent->transform.World())) : screen;
}

void UIPin::Resolve() {
    // On a screen 1200 wide, a need of 1600 gives a scale of 0.75. Wider screens keep 1.
    if (needs > 0) transform().SetLocalScale(glm::vec3(std::min(UIRoot::Screen().x / needs, 1.0f)));
    UIRect frame = FrameOf(Object());
    UIWidget* widget = WidgetOn(Object());
    if (widget && (part.x > 0 || part.y > 0)) {
        glm::vec2 size = part * glm::vec2(frame.Width(), frame.Height()) + rest;
        widget->SetSize({part.x > 0 || rest.x > 0 ? size.x : widget->Width(),
                         part.y > 0 || rest.y > 0 ? size.y : widget->Height()});
    }
    if (!pin) return;
    glm::vec2 point = PivotPoint(*pin);
    glm::vec2 place = glm::vec2(frame.left, frame.bottom) + point * glm::vec2(frame.Width(), frame.Height()) + at;
    // Moves from the pinned point to the widget's own pivot: pinned at 0 with its pivot at 0.5, a
    // widget 200 wide shifts by 100.
    if (widget) place += (PivotPoint(widget->GetPivot()) - point) * widget->Size();
    // Scrolling moves a panel against its clip offset, so subtracting the offset keeps the scroll
    // position.
    if (auto* panel = dynamic_cast<UIPanel*>(widget)) place -= panel->ClipOffset();
    transform().SetLocalPosition({place, transform().LocalPosition().z});
}

void UIPin::ResolveBelow(SceneObject& object) {
    if (auto* pin = object.Get<UIPin>()) pin->Resolve();
    for (std::size_t i = 0; i < object.ChildCount(); ++i) ResolveBelow(*object.Child(i));
}

[[maybe_unused]] static const bool followsScreen =
    (UIRoot::OnResize.Add([] { UIPin::ResolveBelow(UIRoot::Get().Object()); }), true);

}  // namespace engine
