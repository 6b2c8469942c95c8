#pragma once

// True if the opponents at the player's place on a shared map are beaten already.
bool IsBeatenByOthers();
