#pragma once
#include <optional>

// True if the game can reach its services. Services on this machine are always reachable.
bool Online();
// True if the game uses a service that several players share, and it doesn't answer.
bool IsSharedServiceGone();

void SetServicesAnswer(bool answer);
void SetOnlineForTests(std::optional<bool> online);  // null ends the test
