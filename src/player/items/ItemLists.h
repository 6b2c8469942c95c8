#pragma once
#include <vector>

#include "player/items/ItemInfo.h"

class RewardItem;
enum class eItemCategory : int;

// Lists of things as players read them.
struct ItemLists {
    // The same thing twice is one entry: money and experience add up, other things are counted, for the
    // player gets them all.
    static std::vector<ItemInfo> Merge(std::vector<ItemInfo> items);
    // What is certain among these rewards, merged, and in the order of all item lists.
    static std::vector<ItemInfo> Certain(const std::vector<RewardItem>& rewards);
    // What a quest or a price calls such a thing.
    static std::string GetItemCatName(eItemCategory category, int subtype1, int subtype2);
    static void Sort(std::vector<ItemInfo>& items);  // the best of a kind first
};
