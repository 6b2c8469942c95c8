#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Ptr.h"
#include "player/items/ItemNumbers.h"
#include "player/items/Thing.h"

class ItemInfo;
class StockItem;
enum class eItemCategory : int;

// Some of a thing, as a save has them.
struct SavedThing {
    Thing thing;
    int count = 1;
    std::int64_t end = -1;  // of its time in the stash
};

// One family of things that are held by the unit. Who gives, takes, sells, stows or saves things asks its row, so that
// a new family is a row in ItemFamily.cpp.
struct ItemFamily {
    static constexpr int Shared = 22;

    eItemCategory category;
    std::vector<Ptr<StockItem>> (*read)(const ItemFamily&);  // its catalogue
    ItemNumbers numbers;                                     // what a thing's two numbers mean
    float worth;                                             // one unit's share in how far the player has come
    std::string_view file, list;                             // the catalogue, and its name for the definitions
    int section = Shared;  // of the inventory's save; in the shared one entries begin with the category
    // An entry's numbers in their order: the thing's own (a, b), how many (n), when it ends (e), and one that is always
    // -1 (t). The mark "_" is another one in the stash.
    std::string_view record = "a_b_n|e";

    std::string Print(const SavedThing& held, char mark) const;
    std::optional<SavedThing> Read(std::string_view text, char mark) const;  // older records have fewer numbers

    static std::span<const ItemFamily> All();
    static const ItemFamily* Of(eItemCategory category);  // null for what is held in another way
    static Ptr<StockItem> Find(const Thing& thing);       // what the catalogue says of it; none for what it lacks
    static ItemInfo Unit(const Thing& thing);             // one of it, as item screens show it
};
