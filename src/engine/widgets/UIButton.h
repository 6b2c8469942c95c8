#pragma once
#include <string>

#include "engine/widgets/UITouch.h"

namespace engine {

// Answers to a press at once: smaller and lighter while the finger is down. Disabled it is grey, and swallows touches
// without a click.
class UIButton : public Component {
public:
    Event<> OnClick;
    static Event<UIButton*> OnAnyClick;  // before OnClick: the sound of a press

    std::string sound = "Button";  // the key of its sound; empty: silent
    void Click();                  // as if touched; nothing while disabled

    void Created() override;
    void Enabled() override;
    void Disabled() override;

private:
    void Press(bool down);
    Color color_;
};

}  // namespace engine

using engine::UIButton;
