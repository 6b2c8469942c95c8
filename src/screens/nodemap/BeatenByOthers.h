#pragma once

// True if other players have already beaten the opponents at the player's place on the map.
bool IsBeatenByOthers();
