#pragma once
#include <glm/vec3.hpp>

#include "engine/scene/Component.h"

// Looks at a robot as the player likes: from above and below, near and far, and at one place of its body after another.
// It takes the menu's camera from where that stands, and gives it back as soon as a screen moves it.
// Nobody moves it sideways: a robot pushed aside would stand behind the page's widgets.
class CameraController : public Component {
public:
    void Tilt(float degrees);                 // upwards
    void Approach(float steps);               // a wheel's
    void Play(const SceneObject& character);  // on to its next place
    void Reset();
    bool IsOn() const { return controlMode; }

    void LateUpdate() override;

private:
    void Begin();
    static constexpr float DistanceMin = 3, DistanceMax = 10, yMinLimit = -40, yMaxLimit = 80;

    bool controlMode = false;
    std::size_t pin_ = 0;
    glm::vec3 focusPoint{0, 0, 0}, shownFocus_{0, 0, 0};
    float distance = 8, mouseY = 0, shownDistance_ = 8, shownY_ = 0, mouseX = 0;
};
