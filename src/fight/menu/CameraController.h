#pragma once
#include <glm/vec3.hpp>

#include "engine/scene/Component.h"

// Lets the player look at a robot from above and below, and from near.
class CameraController : public Component {
public:
    void Tilt(float degrees);    // above 0, the camera rises
    void Approach(float steps);  // steps of the mouse wheel
    void Play(const SceneObject& character);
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
