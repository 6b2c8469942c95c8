#pragma once

// Shows the player what they have gained and not seen yet.
void ShowGains();
