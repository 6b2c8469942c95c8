#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "player/items/ItemInfo.h"
#include "player/items/Thing.h"
#include "robots/StoreItem.h"

struct ItemFamily;

// The definition of a thing that is held by the unit.
class StockItem : public StoreItem {
public:
    // One of it, as item screens show it, with how many the player has room for.
    virtual ItemInfo Unit() const { return {}; }

protected:
    // There is more room while the player has a season pass.
    ItemInfo Describe(int subtype1, int subtype2, int value, int tier, int room) const;
};

// How many of each thing somebody holds: a player, or all members of an alliance. The catalogue says what there is, and
// how many of it a player has room for.
class Stock {
public:
    virtual ~Stock() = default;
    int Count(const Thing& thing) const;
    bool Fits(const Thing& thing, int count = 1) const;  // the first of a kind always finds room
    bool Add(const Thing& thing, int count = 1);         // all of them or none
    void Take(const Thing& thing, int count = 1);        // as many as there are
    const OrderedMap<Thing, int>& Things() const { return counts_; }
    std::vector<ItemInfo> Of(eItemCategory category) const;  // a line for each kind, as the item screens show them

    std::string Pack(const ItemFamily& family) const;             // entries between ";"
    bool Read(const ItemFamily& family, std::string_view entry);  // adds one; false for what the catalogue lacks

protected:
    virtual int Room(const Thing& thing) const;
    virtual void Changed(const Thing&, int /*before*/, int /*now*/) {}

private:
    void Set(const Thing& thing, int count);
    OrderedMap<Thing, int> counts_;
};
