#pragma once

// What the player has won and not yet seen comes now, and leads him nowhere: he is doing something else.
void ShowGains();
