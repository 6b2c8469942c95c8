#pragma once
#include "engine/render/UIRect.h"

namespace engine {
class SceneObject;
}

// Tells how much a box would hide of the texts, buttons and pictures on the screen. It counts 1 for each that would be
// hidden completely. Used to find a free place for things that appear by themselves. Ignores the objects of `owner`,
// everything behind a popup, and very high buttons and pictures.
float HiddenBy(const UIRect& own, const engine::SceneObject& owner);
