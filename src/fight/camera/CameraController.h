#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"

// A camera for looking at things: circles its target by drags, comes closer by the wheel, and knows named places of a
// robot to look at.
class CameraController : public Component {
public:
    struct Pin {
        bool isDefault = false;
        std::string name;
        float distance = 3, mouseX = 0, mouseY = 0;
        std::string bodyPart;           // the joint's name
        glm::vec3 focusPoint{0, 0, 0};  // from the joint; without one, in the world
    };
    static CameraController* Instance();

    Ref<SceneObject> targetLookAt, character;
    std::vector<Pin> pins;
    float distance = 5, DistanceMin = 3, DistanceMax = 10;
    float XMouseSensitivity = 5, YMouseSensitivity = 5, MouseWheelSensitivity = 5;
    float XPanSensitivity = 0.5f, YPanSensitivity = 0.5f;
    float xSmooth = 0.05f, ySmooth = 0.1f, xPanSmooth = 0.05f, yPanSmooth = 0.1f, distanceSmooth = 0.05f;
    float yMinLimit = -40, yMaxLimit = 80;
    std::string pinName;  // for a control without a camera: what it looks at when it is pressed

    void Play(bool state);
    void Play(const std::string& name);  // an unknown name changes nothing
    void Reset();
    void InitJointsFocusPoints();

    void Enabled() override;
    void Start() override;
    void LateUpdate() override;

private:
    void TakeInput(float step);
    void Move(float step);
    bool controlMode = false;
    float mouseX = 0, mouseY = 0, desiredmouseX = 0, desiredmouseY = 0, startDistance = 2.5f, desiredDistance = 2.5f;
    float velDistance = 0;
    glm::vec3 velocity_{0, 0, 0}, panVelocity_{0, 0, 0}, position{0, 0, 0}, panPosition{0, 0, 0},
        desiredLookAt{0, 0, 0};
    glm::vec2 pointer_{0, 0};
};
