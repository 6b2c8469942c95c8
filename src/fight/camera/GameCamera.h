#pragma once
#include <glm/vec3.hpp>

#include "engine/scene/Component.h"

// The fight's camera: circles a point between the two active robots and keeps both in view. Robots differ too much in
// size and in what they do for one circle to show them well: a window looks through FightEye, which goes as near as
// both bodies allow and takes this one along, so that effects show between it and them. That one stays between the
// ropes: nothing close to it has to be cut away.
class GameCamera : public Component {
public:
    void Init();  // after its settings have changed
    void Snap();  // to its place at once; nothing while a robot is missing

    Ref<SceneObject> Robot1, Robot2;
    float Theta_Deg = 90, Phi_Deg = 45;  // around the point, and above the ground
    float distFactor = 0.2f;             // where the point lies between the robots
    float yOffset = 1;
    float dMin = 1, dMax = 9, rMin = 4, rMax = 10;  // distance of the robots -> that of the camera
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
