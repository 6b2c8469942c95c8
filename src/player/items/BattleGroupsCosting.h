#pragma once
#include <vector>

#include "core/Currency.h"

// What an alliance pays for a set of battle groups: a row for each group of the set, and in it a price for each map. So
// what a group costs doesn't change with the maps that the others play.
class BattleGroupsCosting {
public:
    std::vector<MapCosting> costingData;
    FIELDS(costingData)
    void Initialize();
    std::vector<Currency> GetGroupCost(int group, int map) const;
    std::vector<Currency> GetCosting(const std::vector<int>& maps) const;  // of groups with these maps, together
};
