#pragma once
#include <string>
#include <vector>

enum class eArenaType : int;

// How the arenas' scenes and files are called.
namespace ArenaScenes {

std::string NameOf(eArenaType arena);  // CITY_STREET is "CityStreet"; else the first one's
std::vector<std::string> Names();      // of all arenas, in their order

}  // namespace ArenaScenes
