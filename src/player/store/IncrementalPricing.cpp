#include "player/store/IncrementalPricing.h"

#include <algorithm>

#include "config/iCDNZuvioJSON.h"
#include "player/items/Warehouse.h"

[[maybe_unused]] static const bool holdsPricing =
    Warehouse::Holds<&Warehouse::m_IncrementalPricing, &IncrementalPricing::Init>();

void IncrementalPricing::Init() { iCDNZuvioJSON::ReadInto("StoreData/incrementalpricing.txt", *this); }

float IncrementalPricing::GetIndexCost(const PriceTier& priceGroup, int index, float baseCost) {
    if (index < 1 || priceGroup.priceList.empty()) return baseCost;
    float step = priceGroup.priceList[std::min(std::size_t(index), priceGroup.priceList.size()) - 1];
    return priceGroup.isMultiplier ? step * baseCost : step;
}

float IncrementalPricing::GetIncrementalCost(std::string_view group, int index, int qty, float baseCost) const {
    auto tier = group.empty() ? m_PriceTierLst.end() : std::ranges::find(m_PriceTierLst, group, &PriceTier::TierName);
    float total = 0;
    for (int i = 0; i < qty; ++i)
        total += tier == m_PriceTierLst.end() ? baseCost : GetIndexCost(*tier, index + i, baseCost);
    return total;
}
