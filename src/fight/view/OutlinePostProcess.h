#pragma once
#include <array>
#include <glm/mat4x4.hpp>

#include "engine/scene/Component.h"

// Gives the outline's shader the camera's matrices, by their names.
class OutlinePostProcess : public Component {
public:
    bool m_bBlur = true;
    float m_fBlurRadius = 5, m_iBlurIterations = 2;
    glm::mat4 currentViewProjMat{1};

    // The picture's corners as seen from the camera, at its far plane: upper left and right, lower right and left.
    std::array<glm::vec3, 4> CalculateCameraFrustumCorners() const;

    void LateUpdate() override;
};
