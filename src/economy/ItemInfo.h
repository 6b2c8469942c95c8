#pragma once
#include <string>

#include "economy/ItemTypes.h"

// Names an item: its category and two numbers whose meaning the category decides.
class ItemInfo {
public:
    ItemInfo() = default;
    ItemInfo(eItemCategory category, int subtype1, int subtype2 = -1, int value = 0, int tier = 0)
        : Item(category), Subtype1(subtype1), Subtype2(subtype2), Value(value), Tier(tier) {}

    eItemCategory Item = eItemCategory::NONE;
    int Subtype1 = 0;
    int Subtype2 = -1;  // -1: none, or any
    int Value = 0;
    int Quantity = 1;
    int QuantityMax = 0;  // 0 when unknown, -1 for no maximum
    int Tier = 0;
    bool Recursive = false;
    std::string override_id;
};
