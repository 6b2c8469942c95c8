#pragma once
#include <limits>
#include <string>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"

enum class eItemCategory : int;

// How often each member may use an item during a set of alliance events.
class ItemUsage {
public:
    eItemCategory Item{};
    int Subtype1 = 0, Subtype2 = 0;
    int Limit = -1;  // -1 for no limit
    FIELDS(Item, Subtype1, Subtype2, Limit)

    static std::string Key(eItemCategory item, int subtype1, int subtype2);
    std::string OwnKey() const { return Key(Item, Subtype1, Subtype2); }
};

// How many items each alliance member may use on the maps of an event set: of each kind, and in total.
struct EventSetItemsUsage {
    static constexpr int Unlimited = std::numeric_limits<int>::max();
    using Used = engine::OrderedMap<std::string, int>;

    int limit = -1;                // uses of all items together; below 0: no limit
    std::vector<ItemUsage> items;  // an item without an entry here has no limit, not even `limit`
    FIELDS(limit, items)
    bool IsLimited() const { return limit >= 0 || !items.empty(); }
    void Initialize();

    static int Count(const Used& used);
    int Left(const std::string& key, const Used& used) const;
};
