#pragma once
#include "engine/base/Enum.h"
#include "engine/scene/Component.h"

// The viewpoints of the stage behind the menus.
ENUM(eMenuView, NONE, INTRO, HOME, SQUAD, SQUAD_UPGRADE, FIGHT, LOOT, DEFAULT, LOOT_OUTER, LOOT_SCREEN, LOOT_INNER,
     ZOOM, PAGE)

// Marks where the menus' camera stands for one viewpoint.
class MenuCamera : public Component {
public:
    float transitionTime = 0.3f;  // seconds of a move to it
    float transitionOffset = 0;   // above 0: it comes sliding in from the side
    eMenuView state = eMenuView::NONE;
    float fromLeft = 0;  // above 0: the stage's middle is seen at this part of the window's width

    glm::vec3 Position() const;
    glm::vec3 Rotation() const { return transform().Angles(); }
};
