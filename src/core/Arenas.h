#pragma once
#include "engine/base/Enum.h"

// Where a fight takes place; NONE lets the fight choose. The only list of arenas: CITY_STREET looks and sounds as its
// files of the name CityStreet say. The numbers are stored.
ENUM(eArenaType, NONE = -1, CAVE, CITY, CITY_STREET, CITY_STREET_DAY, HANGAR, INDUSTRIAL, ROOFTOP, ROOFTOP_DAY,
     SHIPYARD, STADIUM, STADIUM_CENTER, THE_PIT, STADIUM_NEW, MAX)
