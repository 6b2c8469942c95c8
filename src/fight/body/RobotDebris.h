#pragma once
#include <glm/vec3.hpp>

#include "fight/body/RobotPiece.h"

class RobotDebris : public RobotPiece {
public:
    static RobotDebris* Throw(const RobotPiece& part, glm::vec3 push);

    void Update() override;

private:
    float Reach() const;  // how far the part extends downwards from its middle
    void LieFlat(float seconds);

    // `spin_` is in degrees per second. `center_` and half of the part's size are along the object's own axes.
    glm::vec3 speed_{0, 0, 0}, spin_{0, 0, 0}, center_{0, 0, 0}, half_{0.1f, 0.1f, 0.1f};
    float age_ = 0;
    bool isLying_ = false;
};
