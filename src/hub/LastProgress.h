#pragma once

// Sends what the player has done since the last save that the service got, because the player may continue on another
// machine. Waits for at most two seconds.
void SendLastProgress();
