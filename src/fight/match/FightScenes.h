#pragma once
#include <string_view>

// Registers the scene of the fight, and the scenes of the arenas, which are loaded in addition. All arena scenes have
// the same objects, at the places that a fight needs. What an arena looks like depends on its name.
namespace FightScenes {

inline constexpr std::string_view Fight = "_ZeltGame";

void Register();

}  // namespace FightScenes
