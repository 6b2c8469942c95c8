#include "economy/BattleGroupsCosting.h"

#include <algorithm>

#include "config/iCDNZuvioJSON.h"

void BattleGroupsCosting::Initialize() {
    iCDNZuvioJSON::ReadInto("Alliance/AllianceBattleGroupsCostingData.txt", *this);
}

// A group beyond the table costs as much as the last one in it.
std::vector<Currency> BattleGroupsCosting::GetCosting(const std::vector<int>& maps) const {
    std::vector<Currency> total;
    for (std::size_t i = 0; i < maps.size() && !costingData.empty(); ++i)
        for (const Currency& price : costingData[std::min(i, costingData.size() - 1)].GetCost(maps[i])) {
            auto known = std::ranges::find(total, price.Type, &Currency::Type);
            if (known == total.end()) total.push_back(price);
            else known->Amount += price.Amount;
        }
    return total;
}
