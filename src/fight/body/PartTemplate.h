#pragma once
#include <string_view>

#include "engine/scene/SceneObject.h"

// Weapons, props and torn parts are built from small text files. They have solids and paints as in a robot's file.
// "point NAME at=.." adds an object, to which the next solids belong. "clip NAME length=.." is followed by its keys.
// "weapon hang=JOINT opponent=JOINT" says where a weapon hangs on the player's robot and on the opponent's. "weapon
// mirrored" mirrors the weapon on the opponent's robot. "weapon turned" does the reverse on both robots: it mirrors the
// weapon where it wouldn't be mirrored otherwise.
namespace PartTemplate {

// Null if there is no such file.
SceneObject* Build(std::string_view path, SceneObject* parent = nullptr);

}  // namespace PartTemplate
