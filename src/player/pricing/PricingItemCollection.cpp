#include "player/pricing/PricingItemCollection.h"

Ptr<PricingItem> PricingItemCollection::GetItem(std::string_view itemName) const {
    const auto* records = items.Find(itemName);
    if (!records) return nullptr;
    for (int cohort : userCohortIds)
        if (auto* record = records->Find(std::to_string(cohort)); cohort != 0 && record && *record) return *record;
    const Ptr<PricingItem>* everybody = records->Find("0");
    return everybody ? *everybody : nullptr;
}

void PricingItemCollection::Merge(const PricingItemCollection& newer) {
    serverItemVersion = newer.serverItemVersion;
    error = newer.error;
    userCohortIds = newer.userCohortIds;
    for (const auto& [product, records] : newer.items) items[product] = records;
}
