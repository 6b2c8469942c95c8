#pragma once
#include <glm/vec3.hpp>

#include "fight/body/RobotPiece.h"

class RobotDebris : public RobotPiece {
public:
    static RobotDebris* Throw(const RobotPiece& part, glm::vec3 push);

    void Update() override;

private:
    // `spin_` is in degrees per second, and `center_` relative to the object.
    glm::vec3 speed_{0, 0, 0}, spin_{0, 0, 0}, center_{0, 0, 0};
    float age_ = 0, size_ = 0.1f;
};
