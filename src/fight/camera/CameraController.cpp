#include "fight/camera/CameraController.h"

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/Time.h"
#include "fight/camera/CameraFacing.h"

namespace {

Ref<CameraController> live;

// Comes to a target like something on a soft spring that never swings.
float Damp(float from, float to, float& speed, float smoothTime, float step) {
    if (step <= 0) return from;
    float omega = 2 / std::max(smoothTime, 1e-4f), x = omega * step;
    float keep = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x), change = from - to;
    float pull = (speed + omega * change) * step;
    speed = (speed - omega * pull) * keep;
    return to + (change + pull) * keep;
}

float Clamped(float angle, float low, float high) {
    while (angle < -360) angle += 360;
    while (angle > 360) angle -= 360;
    return glm::clamp(angle, low, high);
}
float Wrapped(float angle) { return angle - std::floor((angle + 180) / 360) * 360; }

}  // namespace

CameraController* CameraController::Instance() { return live.Get(); }

void CameraController::Enabled() {
    controlMode = !targetLookAt && !Get<engine::Camera>();
    if (!controlMode) live = this;
}

void CameraController::Start() {
    if (controlMode || !targetLookAt) return;
    position = transform().Position();
    transform().LookAt(targetLookAt->transform.Position());
    startDistance = desiredDistance = distance = 2.5f;
    mouseX = desiredmouseX = 0, mouseY = desiredmouseY = 10;
    desiredLookAt = panPosition = targetLookAt->transform.Position();
}

void CameraController::Play(bool state) {
    if (state && live) live->Play(pinName);
}

void CameraController::Play(const std::string& name) {
    for (const Pin& pin : pins) {
        if (pin.name != name) continue;
        desiredDistance = pin.distance, desiredmouseX = pin.mouseX, desiredmouseY = pin.mouseY;
        SceneObject* joint = character ? character->FindChild(pin.bodyPart) : nullptr;
        desiredLookAt = pin.focusPoint + (joint ? joint->transform.Position() : glm::vec3(0));
        return;
    }
}

void CameraController::InitJointsFocusPoints() {
    for (Pin& pin : pins)
        if (SceneObject* joint = character ? character->FindChild(pin.bodyPart) : nullptr)
            pin.focusPoint = joint->transform.Position();
}

void CameraController::Reset() {
    distance = desiredDistance = startDistance;
    mouseX = 0, mouseY = 10;
}

void CameraController::TakeInput(float step) {
    const Finger* finger = Input::FindFinger(0);
    if (finger) {
        mouseX += finger->delta.x * XMouseSensitivity * step;
        mouseY -= finger->delta.y * YMouseSensitivity * step;
        desiredmouseX = mouseX, desiredmouseY = mouseY;
    } else {
        float part = std::min(2 * step, 1.0f);
        mouseX += (desiredmouseX - mouseX) * part, mouseY += (desiredmouseY - mouseY) * part;
    }
    mouseY = Clamped(mouseY, yMinLimit, yMaxLimit);
    mouseX = Wrapped(mouseX);
    if (const Finger* second = Input::FindFinger(1))  // a second finger moves the picture
        desiredLookAt -= glm::vec3(second->delta.x * XPanSensitivity, second->delta.y * YPanSensitivity, 0) * step;
}

void CameraController::Move(float step) {
    distance = Damp(distance, desiredDistance, velDistance, distanceSmooth, step);
    SceneObject& target = *targetLookAt;
    glm::quat turn = glm::angleAxis(glm::radians(mouseX), glm::vec3(0, 1, 0)) *
                     glm::angleAxis(glm::radians(mouseY), glm::vec3(1, 0, 0));
    glm::vec3 desired = target.transform.Position() + turn * glm::vec3(0, 0, -distance);
    panPosition.x = Damp(panPosition.x, desiredLookAt.x, panVelocity_.x, xPanSmooth, step);
    panPosition.y = Damp(panPosition.y, desiredLookAt.y, panVelocity_.y, yPanSmooth, step);
    target.transform.SetPosition({panPosition.x, panPosition.y, target.transform.Position().z});
    const float smooth[] = {xSmooth, ySmooth, xSmooth};
    for (int axis = 0; axis < 3; ++axis)
        position[axis] = Damp(position[axis], desired[axis], velocity_[axis], smooth[axis], step);
    transform().SetPosition(position);
    transform().LookAt(target.transform.Position());
}

void CameraController::LateUpdate() {
    if (controlMode || !targetLookAt) return;
    TakeInput(Time::Delta());
    Move(Time::Delta());
}

// --- Things that face the camera

void CameraFacing::Created() {
    if (engine::Camera* main = referenceCamera ? nullptr : engine::Camera::Main()) referenceCamera = &main->Object();
}

void CameraFacing::LateUpdate() {
    if (!referenceCamera) return;
    constexpr glm::vec3 axes[] = {{0, 1, 0}, {0, -1, 0}, {-1, 0, 0}, {1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
    glm::quat seen = referenceCamera->transform.Rotation();
    glm::vec3 way = seen * glm::vec3(0, 0, reverseFace ? 1 : -1), up = seen * axes[int(axis)];
    for (auto& object : Transforms)
        if (object) object->transform.LookAt(object->transform.Position() + way, up);
}
