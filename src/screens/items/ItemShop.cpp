#include "screens/items/ItemShop.h"

#include "economy/ItemInfo.h"

// Nothing is for sale until there is a store.
Currency ItemShop::Price(const ItemInfo&) { return {}; }
void ItemShop::Buy(const ItemInfo&, Callback<>) {}
