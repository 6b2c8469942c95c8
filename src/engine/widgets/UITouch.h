#pragma once
#include <functional>

#include "engine/widgets/UICollider.h"

namespace engine {

struct Touch {
    int id = 0;
    glm::vec2 position{0, 0}, start{0, 0}, delta{0, 0};  // in units; the screen is 1080 high
    double startTime = 0;                                // when the touch began, by Time::Unscaled()
    bool dragging = false;                               // the finger has moved too far for a click
    bool swiped = false;
};

// Tells widgets about touches: presses, clicks, drags and swipes.
class UITouch {
public:
    static void Down(int id, glm::vec2 position);
    static void Move(int id, glm::vec2 position);
    static void Up(int id, glm::vec2 position);
    static void CancelAll();
    // Allows several fingers at a time, or only one.
    static void SetMultiple(bool several);

    static const Touch& Current();  // inside a handler: the touch that caused the call
    // The node whose event has called the running handler, if a layout connects the two. Otherwise null.
    static SceneObject* Sender();
    static void Send(SceneObject* sender, const std::function<void()>& handler);
};

}  // namespace engine

using engine::Touch;
using engine::UITouch;
