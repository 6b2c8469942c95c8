#pragma once
#include "core/Currency.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class ItemInfo;
class StoreDataItem;

// Buys items right where the player needs them, without opening the store.
struct ItemShop {
    // The product that sells this item. Null if it can't be bought now.
    static Ptr<StoreDataItem> Product(const ItemInfo& item, int count = 1);
    // Price of so many units; without a currency if they can't be bought now.
    static Currency Price(const ItemInfo& item, int count = 1);
    static int Most(const ItemInfo& item);  // units that can be bought at once
    static Ptr<StoreDataItem> ForAFilm(const ItemInfo& item);
    // `bought` isn't called if the purchase fails.
    static void Buy(const ItemInfo& item, Callback<> bought, int count = 1);
};
