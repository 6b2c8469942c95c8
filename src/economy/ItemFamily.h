#pragma once
#include "economy/ItemTypes.h"
#include "engine/base/Ptr.h"

class ItemInfo;
class ItemInventory;
class OwnedItem;
class PlayerInventory;
class StoreItem;

// One family of things that the player holds by the unit. Its category and two numbers name a thing, as in ItemInfo.
// Who gives, takes, sells or stows things asks its row, so that a new family is a row in ItemFamily.cpp.
struct ItemFamily {
    eItemCategory category;
    Ptr<StoreItem> (*definition)(int, int);  // none for what the catalogue lacks
    Ptr<OwnedItem> (*make)(int, int);        // one unit of something that the catalogue has
    bool (*add)(ItemInventory&, int, int);   // one unit; false when it had no room
    bool (*fits)(const ItemInventory&, int, int);
    void (*take)(ItemInventory&, int, int, int count);  // materials, refills and tickets one by one, whatever the count
    float worth = 0;                                    // one unit's share in how far the player has come
    Ptr<OwnedItem> (*blank)() = nullptr;                // an empty entry, where its saved record names the thing
    void (*describe)(ItemInfo&) = nullptr;              // fills in what one unit holds: XP, health, energy

    bool Give(PlayerInventory&, int, int) const;          // one unit; false when it had no room and waits in the stash
    static const ItemFamily* Of(eItemCategory category);  // null for what is held in another way
};
