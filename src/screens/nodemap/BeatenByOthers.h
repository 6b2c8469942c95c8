#pragma once

// Whether other players have beaten the opponents at the player's current node of a shared map.
bool IsBeatenByOthers();
