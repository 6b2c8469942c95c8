#pragma once
#include "engine/widgets/UIWidget.h"

namespace engine {

// Ties a widget to an edge or corner of the one above it (or the screen), and its size to that one's size. Worked out
// when a panel is initialised and when the window changes its shape, not each frame.
class UIPin : public Component {
public:
    std::optional<Pivot> pin;  // this corner of the widget lies `at` away from the same corner above it
    glm::vec2 at{0, 0};
    glm::vec2 part{0, 0}, rest{0, 0};  // size: part of the size above, plus so many units
    float needs = 0;                   // made for a screen as wide as this; shrinks on narrower ones

    void Resolve();
    static void ResolveBelow(SceneObject& object);     // and at it; those above first
    static UIRect FrameOf(const SceneObject& object);  // what it is pinned to, in its parent's space
};

}  // namespace engine

using engine::UIPin;
