#pragma once
#include "economy/Currency.h"
#include "engine/base/Event.h"

class ItemInfo;

// Things bought on the spot, where the player misses them.
struct ItemShop {
    static Currency Price(const ItemInfo& item, int count = 1);               // of no currency: it is not for sale
    static void Buy(const ItemInfo& item, Callback<> bought, int count = 1);  // not called when nothing came of it
};
