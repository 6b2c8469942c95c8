#pragma once

// Shows the player what they have won and not seen yet, without leaving the current screen.
void ShowGains();
