#include "player/items/StockItem.h"

#include "player/items/SeasonPass.h"
#include "player/items/Warehouse.h"

Ptr<StockItem> StockItem::Find(const Thing& thing) {
    const Ptr<StockItem>* definition = Warehouse::Instance().Things.Find(thing);
    return definition ? *definition : Ptr<StockItem>();
}

ItemInfo StockItem::Describe(int subtype1, int subtype2, int value, int tier, int room) const {
    ItemInfo info(m_ItemCategory, subtype1, subtype2, value, tier);
    info.QuantityMax = SeasonPass::GetInventoryMaxCount(room);
    return info;
}
