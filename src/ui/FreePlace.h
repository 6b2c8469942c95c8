#pragma once
#include "engine/render/UIRect.h"

namespace engine {
class SceneObject;
}

// How much of what is read, pressed or looked at a box on the screen would hide: 1 for each such thing that would be
// gone. Whatever comes by itself stands where this is least. What belongs to it doesn't count, nor what lies behind a
// popup.
float HiddenBy(const UIRect& own, const engine::SceneObject& owner);
