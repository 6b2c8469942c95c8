#pragma once

// Shows the player what they have won and not seen yet.
void ShowGains();
