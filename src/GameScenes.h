#pragma once

// The scenes outside the fight: the first one with the long-lived objects, the wait for the services, the menu.
namespace GameScenes {
void Register();
}
