#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"

// Prices that rise with each unit that the player buys within a period.
struct PriceTier {
    std::string TierName;
    bool isMultiplier = false;  // true: factors for the first unit's price; false: prices
    // For the second unit, the third and so on; the last value counts for all further ones.
    std::vector<float> priceList;
    FIELDS(TierName, isMultiplier, priceList)
};

class IncrementalPricing {
public:
    std::vector<PriceTier> m_PriceTierLst;
    FIELDS(m_PriceTierLst)
    static constexpr bool MayBeEmpty = true;  // without tiers, prices don't rise
    void Init();
    // The price of `qty` units after `index` were bought. In an unknown group, all units cost the same.
    float GetIncrementalCost(std::string_view group, int index, int qty, float baseCost) const;
    static float GetIndexCost(const PriceTier& priceGroup, int index, float baseCost);
};
