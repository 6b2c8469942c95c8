#pragma once
#include <string>
#include <string_view>
#include <vector>

enum class eArenaType : int;

// The fight's own scene, "_ZeltGame", and the arenas that load beside it. Registered when the program starts; each
// arena is built with the places that every fight needs, and looks the way its name says once it is drawn.
namespace ArenaScenes {

inline constexpr std::string_view FightScene = "_ZeltGame";

void Register();
std::string NameOf(eArenaType arena);  // of its scene and its files: CITY_STREET is "CityStreet"; else the first one's
std::vector<std::string> Names();      // of all arenas, in their order

}  // namespace ArenaScenes
