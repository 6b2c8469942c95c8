#include "fight/arena/SelfShadow.h"

#include <glm/glm.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Drawable.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"

void SelfShadow::UpdateFocus() {
    if (!m_target || !m_Light) return;
    const engine::Transform& target = m_target->transform;
    glm::vec3 focus = target.Position() + target.Rotation() * m_vOffset;
    Renderer::Look().shadowCenter = focus;
    Renderer::Look().shadowSize = m_fRadius * 2;
    m_Light->shadows = true;
    glm::vec3 aim = m_Light->transform().Forward(), up = m_Light->transform().Up();
    glm::mat4 view = glm::lookAtLH(focus - aim * m_fRadius, focus, up);
    glm::mat4 flat = glm::orthoLH_NO(-m_fRadius, m_fRadius, -m_fRadius, m_fRadius, 0.0f, 5 * m_fRadius);
    glm::mat4 toPicture = glm::translate(glm::mat4(1), glm::vec3(0.5f)) * glm::scale(glm::mat4(1), glm::vec3(0.5f));
    m_shadowMatrix = toPicture * flat * view;
}

void RealtimeReflections::Start() {
    auto* floor = Get<engine::MeshRenderer>();
    if (floor && floor->material && !floor->material->Has("_Mirror")) floor->material->Set("_Mirror", 0.7f);
}

glm::mat4 RealtimeReflections::ReflectionMatrix(glm::vec4 p) {
    glm::vec3 n(p);
    glm::mat4 matrix(1);
    for (int column = 0; column < 4; ++column)
        for (int row = 0; row < 3; ++row) matrix[column][row] -= 2 * n[row] * p[column];
    return matrix;
}

glm::vec3 RealtimeReflections::Reflected(glm::vec3 camera) const {
    float height = (transform().Position() + m_vOffset).y;
    return glm::vec3(ReflectionMatrix({0, 1, 0, -height}) * glm::vec4(camera, 1));
}
