#pragma once
#include <string>
#include <vector>

enum class eArenaType : int;

namespace ArenaScenes {

// For example "CityStreet" for CITY_STREET; the first arena's name if `arena` is unknown.
std::string NameOf(eArenaType arena);
std::vector<std::string> Names();  // in the order of eArenaType

}  // namespace ArenaScenes
