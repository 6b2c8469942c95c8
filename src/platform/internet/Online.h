#pragma once
#include <optional>

// False if the game's services are on another machine and can't be reached.
bool Online();
// True if the game uses a service that several players share, and it doesn't answer.
bool IsSharedServiceGone();

void SetServicesAnswer(bool answer);
void SetOnlineForTests(std::optional<bool> online);  // null ends the test
