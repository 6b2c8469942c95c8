#pragma once
#include "engine/render/UIRect.h"

namespace engine {
class SceneObject;
}

// How much a box would hide of other objects' texts, and of small buttons and pictures. A completely hidden one counts
// 1.
float HiddenBy(const UIRect& own, const engine::SceneObject& owner);
