#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "player/items/ItemInfo.h"
#include "player/items/Thing.h"

struct ItemFamily;

// How many of each counted item a player has.
class Stock {
public:
    virtual ~Stock() = default;
    int Count(const Thing& thing) const;
    bool Fits(const Thing& thing, int count = 1) const;  // there is always room for the first unit
    bool Add(const Thing& thing, int count = 1);         // adds all units or none
    void Take(const Thing& thing, int count = 1);        // removes as many units as there are, up to `count`
    const OrderedMap<Thing, int>& Things() const { return counts_; }
    std::vector<ItemInfo> Of(eItemCategory category) const;  // one entry for each item

    std::string Pack(const ItemFamily& family) const;
    bool Read(const ItemFamily& family, std::string_view entry);

protected:
    virtual int Room(const Thing& thing) const;
    virtual void Changed(const Thing&, int /*before*/, int /*now*/) {}

private:
    void Set(const Thing& thing, int count);
    OrderedMap<Thing, int> counts_;
};
