#pragma once
#include "engine/widgets/UIWidget.h"

namespace engine {

// Fixes a widget to an edge or corner of its parent or of the screen, and its size to the parent's size.
class UIPin : public Component {
public:
    // This corner of the widget is `at` away from the same corner of the parent.
    std::optional<Pivot> pin;
    glm::vec2 at{0, 0};
    glm::vec2 part{0, 0}, rest{0, 0};  // the size is `part` of the parent's size plus `rest` units
    // The screen width that the widget was designed for. On narrower screens it shrinks.
    float needs = 0;

    void Resolve();
    static void ResolveBelow(SceneObject& object);
    static UIRect FrameOf(const SceneObject& object);  // what the object is pinned to, relative to its parent
};

}  // namespace engine

using engine::UIPin;
