#pragma once
#include "engine/scene/Component.h"
#include "fight/menu/MenuCamera.h"

// A turntable with a robot. The player turns it by dragging.
class MenuCharacterBase : public Component {
public:
    static constexpr float SPEED_ROT_INPUT = -35;  // degrees per second, for one unit of sideways movement
    static constexpr float DRAG_LERP = 10, MAX_DRAG_LERP = 5000;

    eMenuView State = eMenuView::NONE;
    bool Opponent = false;
    bool isCrowded = false;

    void EnableRotation(bool enable);  // false when a drag begins: its first movement doesn't turn the robot
    void SetRotation(glm::vec2 dragDelta);
    void ResetRotation();
    float Speed() const { return dragSpeed; }

    void Created() override { rotBase = transform().LocalRotation(); }
    void Update() override;

private:
    glm::quat rotBase{1, 0, 0, 0};
    bool dragInit = false;
    float dragSpeed = 0, autoSpeed = 0;  // degrees a second
};
