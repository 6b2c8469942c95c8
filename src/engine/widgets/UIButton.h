#pragma once
#include <glm/vec3.hpp>
#include <string>

#include "engine/widgets/UITouch.h"

namespace engine {

// Answers to a press at once: it sinks while the finger is down, for a grown one would cover its neighbours. Disabled
// (SetEnabled) it is grey, and swallows touches without a click: what lies beneath was not meant.
class UIButton : public Component {
public:
    Event<> OnClick;
    static Event<UIButton*> OnAnyClick;  // before OnClick: for the sound of a press

    std::string sound = "Button";  // the key of its sound; empty: silent
    void Click();                  // as if touched; nothing while disabled
    void ShowPress(bool down);     // looks pressed: for keys that stand for it

    void SetEnabled(bool enabled);  // also before it is shown

    void Created() override;
    void Disabled() override;

private:
    void SetGray(bool gray);
    glm::vec3 RestScale();

    Color color_;
    glm::vec3 scale_{1, 1, 1};
    bool gray_ = false, pressed_ = false;
};

}  // namespace engine

using engine::UIButton;
