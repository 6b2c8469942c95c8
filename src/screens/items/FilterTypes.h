#pragma once
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/OrderedMap.h"

ENUM(eFilterMode, SQUAD, SQUAD_SELECT, INVENTORY)
ENUM(eFilterSort, LEVEL, RANK, RATING, TIER, TYPE)
ENUM(eFilterType, NONE, CLASS, TIER, TYPE, GENDER)

struct FilterSortInfo {
    bool Active = false;
    int Direction = 1;  // 1: from high to low; -1: from low to high
};

// The choices that a list's screen shares with its filter panel. At most one sort key is active. A filter is in the map
// only while something is chosen in it.
using FilterSorts = OrderedMap<eFilterSort, FilterSortInfo>;
using FilterChoices = OrderedMap<eFilterType, std::vector<int>>;
