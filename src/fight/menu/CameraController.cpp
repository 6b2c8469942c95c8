#include "fight/menu/CameraController.h"

#include <algorithm>
#include <cmath>
#include <glm/glm.hpp>

#include "engine/scene/Time.h"

namespace {

// What the camera shows: at first the whole robot, and after each double tap the next part.
struct Pin {
    const char* bodyPart;
    float distance;
};
constexpr Pin Pins[] = {
    {nullptr, 0}, {"Robot Head", 3.2f}, {"Robot Spine2", 4}, {"Robot R Hand", 3.4f}, {"Robot L Toe0", 3.6f}};
constexpr glm::vec3 Middle{0, 1.34f, 0};

}  // namespace

void CameraController::Begin() {
    if (std::exchange(controlMode, true)) return;
    glm::vec3 away = transform().Position() - Middle;
    focusPoint = shownFocus_ = Middle;
    distance = shownDistance_ = glm::length(away);
    mouseY = shownY_ = glm::degrees(std::asin(away.y / distance));
    mouseX = std::atan2(away.x, -away.z);
    pin_ = 0;
}
void CameraController::Reset() { controlMode = false; }

void CameraController::Tilt(float degrees) {
    Begin();
    mouseY = std::clamp(mouseY + degrees, yMinLimit, yMaxLimit);
}
void CameraController::Approach(float steps) {
    Begin();
    distance = std::clamp(distance - steps * 0.6f, DistanceMin, DistanceMax);
}
void CameraController::Play(const SceneObject& character) {
    Begin();
    pin_ = (pin_ + 1) % std::size(Pins);
    const Pin& pin = Pins[pin_];
    const SceneObject* part = pin.bodyPart ? character.FindChild(pin.bodyPart) : nullptr;
    focusPoint = part ? part->transform.Position() : Middle;
    distance = part ? pin.distance : 6.2f;
}

void CameraController::LateUpdate() {
    if (!controlMode) return;
    float step = 1 - std::exp(-Time::UnscaledDelta() * 9);
    shownFocus_ += (focusPoint - shownFocus_) * step;
    shownDistance_ += (distance - shownDistance_) * step;
    shownY_ += (mouseY - shownY_) * step;
    float up = glm::radians(shownY_);
    glm::vec3 way(std::sin(mouseX) * std::cos(up), std::sin(up), -std::cos(mouseX) * std::cos(up));
    glm::vec3 eye = shownFocus_ + way * shownDistance_;
    transform().SetPosition({eye.x, std::max(eye.y, 0.12f), eye.z});
    transform().LookAt(shownFocus_);
}
