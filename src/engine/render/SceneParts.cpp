#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Window.h"

namespace engine {
namespace {

template <class T>
std::vector<T*>& Living() {
    static auto* all = new std::vector<T*>;  // never destroyed, so that no object outlives it
    return *all;
}

}  // namespace

Drawable::Drawable() { Living<Drawable>().push_back(this); }
Drawable::~Drawable() { std::erase(Living<Drawable>(), this); }
const std::vector<Drawable*>& Drawable::All() { return Living<Drawable>(); }

void MeshRenderer::AddTo(DrawList& list) {
    if (mesh && material) list.Add(*mesh, *material, transform().World(), tint, glow, castsShadow);
}

Light::Light(Kind k, const Color& c, float i) : kind(k), color(c), intensity(i) { Living<Light>().push_back(this); }
Light::~Light() { std::erase(Living<Light>(), this); }
const std::vector<Light*>& Light::All() { return Living<Light>(); }

glm::vec3 Light::AllAt(glm::vec3 place) {
    glm::vec3 sum(0);
    const Camera* eye = Camera::Main();
    for (const Light* lamp : All()) {
        if (!lamp->IsRunning() || (eye && !eye->Sees(lamp->Object()))) continue;
        float strength = lamp->intensity;
        if (lamp->kind != Kind::Sun) {
            glm::vec3 way = place - lamp->transform().Position();
            float far = glm::length(way), part = far * far / (lamp->range * lamp->range);
            strength *= std::pow(glm::clamp(1 - part * part, 0.0f, 1.0f), 2.0f) / (1 + far * far * 0.12f);
            float edge = std::cos(glm::radians(lamp->angle / 2));
            if (lamp->kind == Kind::Spot)
                strength *= glm::smoothstep(edge, glm::mix(edge, 1.0f, 0.35f),
                                            glm::dot(way / far, lamp->transform().Forward()));
        }
        sum += glm::pow(glm::vec3(lamp->color.r, lamp->color.g, lamp->color.b), glm::vec3(2.2f)) * strength;
    }
    return sum;
}

Camera::Camera() { Living<Camera>().push_back(this); }
Camera::~Camera() { std::erase(Living<Camera>(), this); }

Camera* Camera::Main() {
    Camera* main = nullptr;
    for (Camera* camera : Living<Camera>())
        if (camera->IsRunning() && (!main || camera->order >= main->order)) main = camera;
    return main;
}

bool Camera::Sees(const SceneObject& object) const {
    return (layers >> (object.layer & 31) & 1) && (!stage || object.IsBelow(stage.Get()));
}

glm::mat4 Camera::View() const {
    glm::mat4 turn = glm::mat4_cast(glm::conjugate(transform().Rotation()));
    return glm::translate(turn, -transform().Position());
}

// The scene is left-handed: x points right, y up, and z away from the camera.
glm::mat4 Camera::Projection(float widthByHeight) const {
    return glm::perspectiveLH_NO(glm::radians(fieldOfView), widthByHeight, nearPlane, farPlane);
}

float Camera::WindowShape() {
    glm::ivec2 size = Window::Pixels();
    return size.y > 0 ? float(size.x) / size.y : 16.0f / 9;
}

glm::vec3 Camera::ToScreen(glm::vec3 world) const {
    glm::vec4 seen = View() * glm::vec4(world, 1);
    glm::vec4 flat = Projection(WindowShape()) * seen;
    float depth = std::max(std::abs(flat.w), 1e-6f);
    return {flat.x / depth * 540 * WindowShape(), flat.y / depth * 540, seen.z};
}

glm::vec3 Camera::ToWorld(glm::vec2 screen, float distance) const {
    float reach = std::tan(glm::radians(fieldOfView) / 2) * distance / 540;
    return transform().Position() + transform().Rotation() * glm::vec3(screen * reach, distance);
}

}  // namespace engine
