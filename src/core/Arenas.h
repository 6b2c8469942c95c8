#pragma once
#include "engine/base/Enum.h"

// The numbers are stored in save files.
ENUM(eArenaType, NONE = -1, CAVE, CITY, CITY_STREET, CITY_STREET_DAY, HANGAR, INDUSTRIAL, ROOFTOP, ROOFTOP_DAY,
     SHIPYARD, STADIUM, STADIUM_CENTER, THE_PIT, STADIUM_NEW, MAX)
