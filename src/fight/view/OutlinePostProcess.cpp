#include "fight/view/OutlinePostProcess.h"

#include <glm/glm.hpp>

#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Window.h"

namespace {

float Shape() {
    glm::ivec2 pixels = Window::Pixels();
    return pixels.y > 0 ? float(pixels.x) / float(pixels.y) : 16.0f / 9;
}

// A matrix as four globals, row by row: "_MatrixVP0" to "_MatrixVP3".
void Publish(const std::string& name, const glm::mat4& matrix) {
    for (int row = 0; row < 4; ++row)
        engine::Material::SetGlobal(name + std::to_string(row), glm::transpose(matrix)[row]);
}

}  // namespace

void OutlinePostProcess::LateUpdate() {
    auto* camera = Get<engine::Camera>();
    if (!camera) return;
    glm::mat4 projection = camera->Projection(Shape());
    currentViewProjMat = projection * camera->View();
    Publish("_ViewProjectInverse", glm::inverse(currentViewProjMat));
    Publish("_Camera2World", camera->View());
    Publish("_MatrixVP", currentViewProjMat);
    Publish("_ClipToWorld", glm::inverse(camera->View()) * glm::inverse(projection));
    Publish("_ProjMatrix", projection);
    Publish("_ProjectionInv", glm::inverse(projection));
    glm::vec2 pixels = glm::max(glm::vec2(Window::Pixels()), glm::vec2(1));
    engine::Material::SetGlobal("_ProjInfo",
                                {-2 / (projection[0][0] * pixels.x), -2 / (projection[1][1] * pixels.y),
                                 (1 - projection[0][2]) / projection[0][0], (projection[1][2] + 1) / projection[1][1]});
}

std::array<glm::vec3, 4> OutlinePostProcess::CalculateCameraFrustumCorners() const {
    auto* camera = Get<engine::Camera>();
    if (!camera) return {};
    const engine::Transform& at = camera->transform();
    float high = camera->nearPlane * std::tan(glm::radians(camera->fieldOfView) / 2);
    glm::vec3 forward = at.Forward() * camera->nearPlane, up = at.Up() * high, right = at.Right() * high * Shape();
    std::array<glm::vec3, 4> corners{forward - right + up, forward + right + up, forward + right - up,
                                     forward - right - up};
    float scale = glm::length(corners[0]) * camera->farPlane / camera->nearPlane;
    for (glm::vec3& corner : corners) corner = glm::normalize(corner) * scale;
    return corners;
}
