#pragma once
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>

#include "engine/scene/Component.h"

namespace engine {

// Looks along its object's forward axis (+z), with y up. The running camera with the highest `order` is shown.
class Camera : public Component {
public:
    Camera();
    ~Camera() override;
    static Camera* Main();       // null if no camera is running
    static float WindowShape();  // width divided by height

    float fieldOfView = 45;  // vertical angle in degrees
    float nearPlane = 0.1f, farPlane = 200;
    int order = 0;
    unsigned layers = ~0u;  // the camera sees objects of layer n if bit n is set
    // If set, the camera sees only this object and what is below it, lamps included.
    Ref<SceneObject> stage{};
    bool Sees(const SceneObject& object) const;

    glm::mat4 View() const;
    glm::mat4 Projection(float widthByHeight) const;
    // `z` is the distance in front of the camera, negative behind it.
    glm::vec3 ToScreen(glm::vec3 world) const;
    glm::vec3 ToWorld(glm::vec2 screen, float distance) const;
};

}  // namespace engine

using engine::Camera;
