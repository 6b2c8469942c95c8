#pragma once
#include <glm/vec3.hpp>
#include <string>
#include <vector>

#include "engine/base/Enum.h"

ENUM(CinematicType, CameraEditor, AnimationFile, Template)

// One camera movement of a move of the older engine.
struct CameraMovement {
    CinematicType cinematicType = CinematicType::CameraEditor;
    std::string animationClip, prefab;
    float camAnimationSpeed = 1, blendSpeed = 100;
    glm::vec3 gameObjectPosition{0, 0, 0}, position{0, 0, 0}, rotation{0, 0, 0};
    int castingFrame = 0;
    float duration = 0, fieldOfView = 0, camSpeed = 2;
    bool freezePhysics = false;
    float myAnimationSpeed = 100, opAnimationSpeed = 100;
    bool previewToggle = false;
    float startTime = 0;

    bool casted = false, over = false;  // while it runs
    float time = 0;

    CameraMovement() = default;
    CameraMovement Clone() const { return *this; }
    CameraMovement Fresh() const {  // not begun
        CameraMovement copy = *this;
        copy.casted = copy.over = false, copy.time = 0;
        return copy;
    }
};

// How the older engine's fight camera moves.
struct CameraOptions {
    bool customCameraOptions = false, customCameraOptions_near = false, customCameraOptions_far = false;
    glm::vec3 initialDistance{0, 0, 0}, initialDistanceLeft{0, 0, 0}, initialDistanceRight{0, 0, 0};
    glm::vec3 initialRotation{0, 0, 0};
    float initialFieldOfView = 0;
    bool followJumpingCharacter = false;
    float movementSpeed = 15, minZoom = 38, maxZoom = 54, maxDistance = 22, edgeThreshold = 3;
    bool enableLookAt = false;
    float rotationSpeed = 20, heightOffSet = 4;
    glm::vec3 rotationOffSet{0, 4, 0};
    glm::vec3 nearPosition{0, 0, 0}, nearRotation{0, 0, 0}, nearLookAtOffset{0, 0, 0};
    glm::vec3 farPosition{0, 0, 0}, farRotation{0, 0, 0}, farLookAtOffset{0, 0, 0};
    float lerpSpeed = 0, nearDistance = 0, farDistance = 0, nearFieldOfView = 0, farFieldOfView = 0, nearLookAt = 0,
          farLookAt = 0;
    std::vector<std::pair<float, float>> blendCurve{{0, 0}, {1, 1}};
};
