#pragma once
#include "engine/scene/Component.h"
#include "fight/menu/MenuCamera.h"

// A turntable: the player turns the robot on it by dragging over it. The turn runs out softly.
class MenuCharacterBase : public Component {
public:
    static constexpr float SPEED_ROT_INPUT = -35;  // degrees a second for a unit of sideways drag
    static constexpr float DRAG_LERP = 10, MAX_DRAG_LERP = 5000;

    eMenuView State = eMenuView::NONE;  // the viewpoint that it belongs to
    bool Opponent = false;
    bool isCrowded = false;  // others stand beside him

    void EnableRotation(bool enable);  // false: the next drag only begins a new turn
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
