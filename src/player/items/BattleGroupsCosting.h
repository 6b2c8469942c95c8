#pragma once
#include <vector>

#include "core/Currency.h"

// What an alliance pays for a set of battle groups. Each group has a row with a price for each map.
class BattleGroupsCosting {
public:
    std::vector<MapCosting> costingData;
    FIELDS(costingData)
    void Initialize();
    std::vector<Currency> GetGroupCost(int group, int map) const;
    std::vector<Currency> GetCosting(const std::vector<int>& maps) const;  // `maps` has the map of each group
};
