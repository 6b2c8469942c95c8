#pragma once
#include "core/Currency.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class ItemInfo;
class StoreDataItem;

// Things bought on the spot, where the player misses them.
struct ItemShop {
    static Ptr<StoreDataItem> Product(const ItemInfo& item, int count = 1);   // that sells it; none: it is not for sale
    static Currency Price(const ItemInfo& item, int count = 1);               // of no currency: it is not for sale
    static int Most(const ItemInfo& item);                                    // that can be bought at once
    static Ptr<StoreDataItem> ForAFilm(const ItemInfo& item);                 // the product that one brings now
    static void Buy(const ItemInfo& item, Callback<> bought, int count = 1);  // not called when nothing came of it
};
