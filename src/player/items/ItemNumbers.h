#pragma once
#include <string>

#include "engine/base/Enum.h"

enum class eItemCategory : int;

// What the two numbers of an item mean, as ItemInfo and RewardItem hold them. Of what is held by the unit it stands in
// the row of its family.
struct ItemNumbers {
    using Table = const engine::EnumTable& (*)();

    Table first, second = nullptr;  // the enumerations that name them
    int inProduct = 0;              // how many of them the store's name for the item holds

    static const ItemNumbers* Of(eItemCategory category);  // null for those without names
    static std::string Name(Table table, int number);      // the number itself for anything but a member
};

template <class E>
const engine::EnumTable& NamesOf() {
    return EnumTableOf(E{});
}
