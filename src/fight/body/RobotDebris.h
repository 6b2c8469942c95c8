#pragma once
#include <glm/vec3.hpp>

#include "fight/body/RobotBody.h"

// A part that has come off a robot: it flies, bounces, comes to rest and goes after a while.
class RobotDebris : public RobotPiece {
public:
    static RobotDebris* Throw(const RobotPiece& part, glm::vec3 push);

    void Update() override;

private:
    glm::vec3 speed_{0, 0, 0}, spin_{0, 0, 0}, center_{0, 0, 0};  // degrees a second; its middle in its own space
    float age_ = 0, size_ = 0.1f;
};
