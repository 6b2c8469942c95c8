#include "player/items/BattleGroupsCosting.h"

#include <algorithm>

#include "config/iCDNZuvioJSON.h"
#include "engine/base/Sort.h"
#include "player/items/Warehouse.h"

[[maybe_unused]] static const bool holdsMapPrices =
    Warehouse::Holds<&Warehouse::m_AllianceBGMapsCosting, &BattleGroupsCosting::Initialize>();

void BattleGroupsCosting::Initialize() {
    iCDNZuvioJSON::ReadInto("Alliance/AllianceBattleGroupsCostingData.txt", *this);
    StableSort(costingData, {}, &MapCosting::index);
}

// Battle groups for which the table has no row cost as much as those of its last row.
std::vector<Currency> BattleGroupsCosting::GetGroupCost(int group, int map) const {
    if (costingData.empty() || group < 0) return {};
    std::vector<Currency> cost = costingData[std::min(std::size_t(group), costingData.size() - 1)].GetCost(map);
    std::erase_if(cost, [](const Currency& price) { return price.Amount <= 0; });
    return cost;
}

std::vector<Currency> BattleGroupsCosting::GetCosting(const std::vector<int>& maps) const {
    std::vector<Currency> total;
    for (std::size_t i = 0; i < maps.size(); ++i)
        for (const Currency& price : GetGroupCost(int(i), maps[i])) {
            auto known = std::ranges::find(total, price.Type, &Currency::Type);
            if (known == total.end()) total.push_back(price);
            else known->Amount += price.Amount;
        }
    return total;
}
