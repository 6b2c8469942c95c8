#pragma once
#include "engine/base/Dates.h"

// What the clocks show where the player is, by the game's clock.
DateTime LocalTime();
