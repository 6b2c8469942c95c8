#pragma once
#include "engine/base/Enum.h"
#include "engine/scene/Component.h"

ENUM(eMenuView, NONE, INTRO, HOME, SQUAD, SQUAD_UPGRADE, FIGHT, LOOT, DEFAULT, LOOT_OUTER, LOOT_SCREEN, LOOT_INNER,
     ZOOM, PAGE)

// Marks the camera's position for one view.
class MenuCamera : public Component {
public:
    float transitionTime = 0.3f;  // about how many seconds the camera takes to get there
    // If above 0 for both the previous view and this one, the camera comes in from the side.
    float transitionOffset = 0;
    eMenuView state = eMenuView::NONE;
    // Where the middle of the stage appears, as a share of the window's width from the left; 0: in the middle. HOME
    // only counts the middle 1920 units of a wider window.
    float fromLeft = 0;

    glm::vec3 Position() const;
    glm::vec3 Rotation() const { return transform().Angles(); }
};
