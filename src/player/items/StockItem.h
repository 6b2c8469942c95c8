#pragma once
#include "engine/base/Ptr.h"
#include "player/items/ItemInfo.h"
#include "robots/StoreItem.h"

struct Thing;

class StockItem : public StoreItem {
public:
    static Ptr<StockItem> Find(const Thing& thing);  // null if the catalogue lacks the item
    virtual ItemInfo Unit() const { return {}; }

protected:
    // `room`: how many units a player without a season pass can hold.
    ItemInfo Describe(int subtype1, int subtype2, int value, int tier, int room) const;
};
