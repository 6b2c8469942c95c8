#pragma once
#include <glm/vec3.hpp>

#include "engine/scene/Component.h"

// Looks at a point between two robots, and turns with the line through them.
class GameCamera : public Component {
public:
    void Init();  // applies the settings; call it before `Snap`
    void Snap();  // moves the camera to its position at once; does nothing while a robot is missing

    Ref<SceneObject> Robot1, Robot2;
    float Theta_Deg = 90, Phi_Deg = 45;  // degrees around the point that the camera looks at, and above the floor
    float distFactor = 0.2f;             // where the camera looks: 0 is the first robot, 1 the second
    float yOffset = 1;
    // If the robots are dMin to dMax apart, the camera is rMin to rMax away.
    float dMin = 1, dMax = 9, rMin = 4, rMax = 10;
    float movementSpeed = 1.75f, offsetSpeed = 3;
    bool bIsSpecificRadius = false;
    float m_fSpecificRadius = 2;

    void Created() override;
    void LateUpdate() override;

private:
    glm::vec3 DesiredLookAt() const;
    glm::vec3 TargetPosition() const;
    float Radius() const;

    glm::vec3 LookAtPoint{0, 0, 0};
    float m = 0, Theta = 0, Phi = 0;
};
