#pragma once

// If the service is shared, sends it what the player has done since the last save that it got, because the player may
// continue on another machine. Waits for at most two seconds. Does nothing during a fight.
void SendLastProgress();
