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

// What a list's screen and its filter panel share: at most one key is active, and a filter is there only while it holds
// something. The numbers are those of the class, the rarity or tier, the show or kind of item, the gender.
using FilterSorts = OrderedMap<eFilterSort, FilterSortInfo>;
using FilterChoices = OrderedMap<eFilterType, std::vector<int>>;
