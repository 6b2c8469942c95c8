#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"

// Prices that rise with each unit bought in a period, by the group that a product belongs to.
struct PriceTier {
    std::string TierName;
    bool isMultiplier = false;     // of the first unit's price; else prices
    std::vector<float> priceList;  // of the second unit, the third, ...; the last one stays
    FIELDS(TierName, isMultiplier, priceList)
};

class IncrementalPricing {
public:
    std::vector<PriceTier> m_PriceTierLst;
    FIELDS(m_PriceTierLst)
    static constexpr bool MayBeEmpty = true;  // then nothing gets dearer
    void Init();
    // What `qty` units cost when `index` were bought before. Without such a group each costs the same.
    float GetIncrementalCost(std::string_view group, int index, int qty, float baseCost) const;
    static float GetIndexCost(const PriceTier& priceGroup, int index, float baseCost);
};
