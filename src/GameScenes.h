#pragma once

// Registers the game's scenes: the start with the long-lived objects, the menu and the fights.
namespace GameScenes {
void Register();
}
