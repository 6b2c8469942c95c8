#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Ptr.h"
#include "player/items/Thing.h"

class ItemInfo;
class StockItem;
enum class eItemCategory : int;

struct SavedThing {
    Thing thing;
    int count = 1;
    std::int64_t end = -1;  // when the unit leaves the stash, in seconds since 1970; -1 if it isn't in the stash
};

// Describes one category of counted items. A new category needs little more than a new row in ItemFamily.cpp.
struct ItemFamily {
    static constexpr int Shared = 22;

    eItemCategory category;
    std::vector<Ptr<StockItem>> (*read)(const ItemFamily&);
    float worth;                  // how much one unit adds to the player's overall progress
    std::string_view file, list;  // file of the catalogue, and name of the list in it
    int section = Shared;         // section in the save; entries of the shared section begin with the category
    // The format of a saved entry. The letters stand for numbers: a and b name the item, n is the quantity, e the end,
    // and t is always -1. The stash uses another separator in place of "_".
    std::string_view record = "a_b_n|e";

    std::string Print(const SavedThing& held, char mark) const;
    // Accepts the shorter entries of older versions.
    std::optional<SavedThing> Read(std::string_view text, char mark) const;

    static std::span<const ItemFamily> All();
    static const ItemFamily* Of(eItemCategory category);  // null for items that aren't counted
    static Ptr<StockItem> Find(const Thing& thing);       // the definition of this item in the catalogue, or null
    static ItemInfo Unit(const Thing& thing);
};
