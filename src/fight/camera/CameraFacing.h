#pragma once
#include <vector>

#include "engine/base/Enum.h"
#include "engine/scene/Component.h"

// Turns things towards a camera.
class CameraFacing : public Component {
public:
    MEMBER_ENUM(Axis, up, down, left, right, forward, back)

    Ref<SceneObject> referenceCamera;  // none: the main one
    std::vector<Ref<SceneObject>> Transforms;
    bool reverseFace = false;
    Axis axis = Axis::up;

    void Created() override;
    void LateUpdate() override;
};
