#pragma once
#include <string_view>

// The fight's own scene, and the arenas that load beside it. Registered when the program starts; each arena is built
// with the places that every fight needs, and looks the way its name says once it is drawn.
namespace FightScenes {

inline constexpr std::string_view Fight = "_ZeltGame";

void Register();

}  // namespace FightScenes
