#include "player/items/ItemLists.h"

#include <algorithm>

#include "engine/base/Sort.h"
#include "player/items/RewardItem.h"
#include "types/ItemCategory.h"

std::vector<ItemInfo> ItemLists::Merge(std::vector<ItemInfo> items) {
    std::vector<ItemInfo> merged;
    for (ItemInfo& info : items) {
        auto same = std::ranges::find_if(merged, [&](const ItemInfo& other) { return other.Equals(info); });
        if (same == merged.end()) merged.push_back(std::move(info));
        else if (!info.IsAmount()) same->Quantity += info.Quantity;
        else same->Value += info.Value, same->boost += same->boost < 0 ? 0 : std::max(info.boost, 0);
    }
    return merged;
}

std::vector<ItemInfo> ItemLists::Certain(const std::vector<RewardItem>& rewards) {
    std::vector<ItemInfo> items;
    for (const RewardItem& reward : rewards)
        if (reward.IsCertain() && reward.m_quantity > 0) items.emplace_back(reward);
    items = Merge(std::move(items));
    Sort(items);
    return items;
}

void ItemLists::Sort(std::vector<ItemInfo>& items) {
    StableSort(items, [](const ItemInfo& a, const ItemInfo& b) { return ItemInfo::Compare(a, b) < 0; });
}
