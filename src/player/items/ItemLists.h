#pragma once
#include <vector>

#include "player/items/ItemInfo.h"

class RewardItem;
enum class eItemCategory : int;

struct ItemLists {
    // Merges equal items: amounts such as money add up, and other items are counted.
    static std::vector<ItemInfo> Merge(std::vector<ItemInfo> items);
    // The certain rewards, merged and in the order of all item lists.
    static std::vector<ItemInfo> Certain(const std::vector<RewardItem>& rewards);
    static std::string GetItemCatName(eItemCategory category, int subtype1, int subtype2);
    static void Sort(std::vector<ItemInfo>& items);
};
