#pragma once
#include <span>
#include <string_view>

enum class eArenaType : int;
enum class eScene : int;

// The fight's own scene, "_ZeltGame", and the arenas that load beside it. Registered when the program starts; each
// arena is built with the places that every fight needs, and looks the way its name says once it is drawn.
namespace ArenaScenes {

inline constexpr std::string_view FightScene = "_ZeltGame";

void Register();
eScene SceneOf(eArenaType arena);  // ARENA_1 for a type without one
std::string_view NameOf(eScene arena);
std::span<const std::string_view> Names();  // of all arenas: the only list of them beside eArenaType

}  // namespace ArenaScenes
