#pragma once

// True if other players have already beaten the opponents at the player's place on the map. This can happen where
// several players fight on one map.
bool IsBeatenByOthers();
