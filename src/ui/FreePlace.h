#pragma once
#include "engine/render/UIRect.h"

namespace engine {
class SceneObject;
}

// How much a box would hide of the texts, buttons and pictures on the screen. Each that would be hidden completely
// counts 1. Ignores the objects of `owner`, and everything behind a popup.
float HiddenBy(const UIRect& own, const engine::SceneObject& owner);
