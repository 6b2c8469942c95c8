#pragma once
#include <glm/vec3.hpp>
#include <string>

#include "engine/widgets/UICollider.h"

namespace engine {

// A disabled button still catches touches, because the player didn't mean what lies below it.
class UIButton : public Component {
public:
    Event<> OnClick;
    static Event<UIButton*> OnAnyClick;  // raised before OnClick

    std::string sound = "Button";  // empty for none
    void Click();
    void ShowPress(bool down);

    void SetEnabled(bool enabled);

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
