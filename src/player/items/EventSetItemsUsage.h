#pragma once
#include <limits>
#include <string>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"

enum class eItemCategory : int;

// How often an item may be used during a set of events. What a member has used is counted with his other numbers for
// the map (UserStats::ItemsUsed), not here: the catalogue's row stays as it is, and the next set begins with all of it.
class ItemUsage {
public:
    eItemCategory Item{};
    int Subtype1 = 0, Subtype2 = 0;
    int Limit = -1;  // -1: without limit
    FIELDS(Item, Subtype1, Subtype2, Limit)

    static std::string Key(eItemCategory item, int subtype1, int subtype2);  // under which uses are counted
    std::string OwnKey() const { return Key(Item, Subtype1, Subtype2); }
};

// How many things each member may use on the maps of an alliance's set: of some kinds, and of all together. It is the
// same for all, whatever they own.
struct EventSetItemsUsage {
    static constexpr int Unlimited = std::numeric_limits<int>::max();
    using Used = engine::OrderedMap<std::string, int>;  // by ItemUsage::Key

    int limit = -1;                // of all together; below 0: none
    std::vector<ItemUsage> items;  // only what has a row is ever refused
    FIELDS(limit, items)
    bool IsLimited() const { return limit >= 0 || !items.empty(); }
    void Initialize();

    static int Count(const Used& used);
    int Left(const std::string& key, const Used& used) const;  // that he may still use
};
