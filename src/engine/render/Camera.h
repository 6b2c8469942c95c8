#pragma once
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>

#include "engine/scene/Component.h"

namespace engine {

// Looks along its object's forward axis (+z), with y up. The one with the highest order that runs is shown.
class Camera : public Component {
public:
    Camera();
    ~Camera() override;
    static Camera* Main();       // or null
    static float WindowShape();  // width by height

    float fieldOfView = 45;  // upright, in degrees
    float nearPlane = 0.1f, farPlane = 200;
    int order = 0;
    unsigned layers = ~0u;     // bit n: objects of layer n are seen
    Ref<SceneObject> stage{};  // with one, only what stands below it is there, lamps too: a scene within the scene
    bool Sees(const SceneObject& object) const;

    glm::mat4 View() const;
    glm::mat4 Projection(float widthByHeight) const;
    // To the units of the screen, y up from its centre; z is the distance in front of the camera, negative behind it.
    glm::vec3 ToScreen(glm::vec3 world) const;
    glm::vec3 ToWorld(glm::vec2 screen, float distance) const;
};

}  // namespace engine

using engine::Camera;
