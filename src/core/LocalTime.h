#pragma once
#include "engine/base/Dates.h"

// The game's time, in the player's time zone.
DateTime LocalTime();
