#pragma once
#include "engine/widgets/UIWidget.h"

namespace engine {

// Ties the position and size of a widget to its frame: the nearest widget around it, or else the screen.
class UIPin : public Component {
public:
    // This point of the widget is `at` away from the same point of the frame.
    std::optional<Pivot> pin;
    glm::vec2 at{0, 0};
    glm::vec2 part{0, 0}, rest{0, 0};  // the size is `part` of the frame's size plus `rest` units
    // The screen width that the widget was designed for. On narrower screens it shrinks.
    float needs = 0;

    void Resolve();
    static void ResolveBelow(SceneObject& object);
    static UIRect FrameOf(const SceneObject& object);  // the frame, relative to the object's parent
};

}  // namespace engine

using engine::UIPin;
