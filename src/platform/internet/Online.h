#pragma once
#include <optional>

// Whether the game can reach its services, as everybody asks it. Those on this machine are always there.
bool Online();
// Somebody runs the services for several players, and they don't answer: he may have ended them.
bool IsSharedServiceGone();

void SetServicesAnswer(bool answer);                 // as QVInternet has last found it
void SetOnlineForTests(std::optional<bool> online);  // none: as it is
