#include "fight/camera/GameCamera.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/scene/Time.h"

void GameCamera::Created() {
    Init();
    Snap();
}

void GameCamera::Init() {
    m = (dMax - dMin) / (rMax - rMin);
    Theta = glm::radians(Theta_Deg);
    Phi = glm::radians(Phi_Deg);
}

glm::vec3 GameCamera::DesiredLookAt() const {
    glm::vec3 first = Robot1->transform.Position(), second = Robot2->transform.Position();
    return first + (second - first) * distFactor + glm::vec3(0, yOffset, 0);
}

float GameCamera::Radius() const {
    float distance = glm::distance(Robot1->transform.Position(), Robot2->transform.Position());
    if (distance < dMin) return rMin;
    if (distance > dMax) return rMax;
    return bIsSpecificRadius ? m_fSpecificRadius : (distance - dMin) / m + rMin;
}

glm::vec3 GameCamera::TargetPosition() const {
    glm::vec3 line = Robot2->transform.Position() - Robot1->transform.Position();
    float heading = std::atan2(line.z, line.x) + Theta, radius = Radius();
    float up = radius * std::sin(Phi), along = std::sqrt(std::max(0.0f, radius * radius - up * up));
    return LookAtPoint + glm::vec3(along * std::cos(heading), up, along * std::sin(heading));
}

void GameCamera::Snap() {
    if (!Robot1 || !Robot2) return;
    LookAtPoint = DesiredLookAt();
    transform().SetPosition(TargetPosition());
    transform().LookAt(LookAtPoint);
}

void GameCamera::LateUpdate() {
    if (!Robot1 || !Robot2) return;
    Init();
    LookAtPoint += (DesiredLookAt() - LookAtPoint) * std::clamp(Time::Delta() * offsetSpeed, 0.0f, 1.0f);
    glm::vec3 from = transform().Position();
    transform().SetPosition(from + (TargetPosition() - from) * std::clamp(Time::Delta() * movementSpeed, 0.0f, 1.0f));
    transform().LookAt(LookAtPoint);
}
