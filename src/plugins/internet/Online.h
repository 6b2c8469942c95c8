#pragma once
#include <optional>

// Whether the game can reach its services, as everybody asks it. Those on this machine are always there.
bool Online();
bool ServicesAreElsewhere();

void SetServicesAnswer(bool answer);                 // as QVInternet has last found it
void SetOnlineForTests(std::optional<bool> online);  // none: as it is
