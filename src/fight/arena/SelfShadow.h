#pragma once
#include <glm/mat4x4.hpp>

#include "engine/base/Enum.h"
#include "engine/scene/Component.h"

namespace engine {
class Light;
}

// Puts the finest shadows where one thing stands: the renderer's shadows follow the target.
class SelfShadow : public Component {
public:
    MEMBER_ENUM(EShadowResolution, x256 = 256, x512 = 512, x1024 = 1024, x2048 = 2048, x4096 = 4096, x8192 = 8192)

    Ref<SceneObject> m_target;
    float m_fRadius = 1;  // half of the width that has shadows
    Ref<engine::Light> m_Light;
    glm::vec3 m_vOffset{0, 0, 0};  // in the target's own axes
    EShadowResolution m_shadowResolution = EShadowResolution::x1024;
    glm::mat4 m_shadowMatrix{1};  // from the world to the shadows' picture

    void UpdateFocus();

    void LateUpdate() override { UpdateFocus(); }
};

// A level floor that shows what stands on it.
class RealtimeReflections : public Component {
public:
    float clipPlaneOffset = -0.07f;
    glm::vec3 m_vOffset{0, 0, 0};

    // Where the mirrored camera stands for a camera at a place.
    glm::vec3 Reflected(glm::vec3 camera) const;
    // The matrix that mirrors space in a plane: (a, b, c) its normal, d its distance.
    static glm::mat4 ReflectionMatrix(glm::vec4 plane);

    void Start() override;
};
