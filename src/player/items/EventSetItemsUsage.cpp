#include "player/items/EventSetItemsUsage.h"

#include <algorithm>

#include "config/iCDNZuvioJSON.h"
#include "core/ItemCategory.h"
#include "player/items/Warehouse.h"

[[maybe_unused]] static const bool holdsItemsUsage =
    Warehouse::Holds<&Warehouse::m_AllianceEventSetItemsUsage, &EventSetItemsUsage::Initialize>();

std::string ItemUsage::Key(eItemCategory item, int subtype1, int subtype2) {
    return fmt::format("{}.{}.{}", Number(item), subtype1, subtype2);
}

void EventSetItemsUsage::Initialize() {
    iCDNZuvioJSON::ReadInto("Alliance/AllianceEventSetItemsUsageLimit.txt", *this);
}

int EventSetItemsUsage::Count(const Used& used) {
    int count = 0;
    for (auto& [item, times] : used) count += times;
    return count;
}

int EventSetItemsUsage::Left(const std::string& key, const Used& used) const {
    auto row = std::ranges::find(items, key, &ItemUsage::OwnKey);
    if (row == items.end()) return Unlimited;
    const int* own = used.Find(key);
    int ofKind = row->Limit < 0 ? Unlimited : row->Limit - (own ? *own : 0),
        ofAll = limit < 0 ? Unlimited : limit - Count(used);
    return std::max(0, std::min(ofKind, ofAll));
}
