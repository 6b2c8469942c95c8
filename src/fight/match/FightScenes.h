#pragma once
#include <string_view>

// Registers the scene of the fight, and the scenes of the arenas, which are loaded in addition.
namespace FightScenes {

inline constexpr std::string_view Fight = "_ZeltGame";

void Register();

}  // namespace FightScenes
