#pragma once
#include <array>
#include <deque>

#include "engine/scene/Component.h"

// A second, lower pair of arms that repeats what the first pair has just done.
class ZaderArmController : public Component {
public:
    Ref<SceneObject> lUpperArm, lForearm, lHand, rUpperArm, rForearm, rHand;
    Ref<SceneObject> lUpperArmLower, lForearmLower, lHandLower, rUpperArmLower, rForearmLower, rHandLower;
    glm::vec3 lOffset{0, 0, 0}, rOffset{0, 0, 0};  // degrees by which the upper arms of the lower pair are turned
    int lagFrames = 3;

    void Start() override;
    void LateUpdate() override;

private:
    using Angles = std::array<glm::vec3, 6>;
    glm::vec3 lForearmOffset{0, 0, 0}, rForearmOffset{0, 0, 0};
    std::deque<Angles> history_;
};
