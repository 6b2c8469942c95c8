#pragma once

// The scenes outside the fight: the first one with the long-lived objects, one that waits for the services, and the
// menu.
namespace GameScenes {
void Register();
}
