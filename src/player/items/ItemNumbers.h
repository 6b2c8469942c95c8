#pragma once
#include <string>

#include "engine/base/Enum.h"

enum class eItemCategory : int;

// What the two numbers of an item mean.
struct ItemNumbers {
    using Table = const engine::EnumTable& (*)();

    Table first, second = nullptr;  // the enumerations with the numbers' names
    int inProduct = 0;              // how many of the two names are part of the item's name in the store
    bool isCounted = false;         // players have a number of such items (see `Thing` and `ItemFamily`)

    static const ItemNumbers* Of(eItemCategory category);  // null for categories without a row, such as CURRENCY
    static std::string Name(Table table, int number);      // the number itself if the enumeration lacks it
};

template <class E>
const engine::EnumTable& NamesOf() {
    return EnumTableOf(E{});
}
