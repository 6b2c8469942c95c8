#pragma once
#include "online/backend/ServiceCall.h"
#include "online/records/QV_GlobalInventory.h"
#include "online/records/SoundList.h"

// Calls about items. An item in a player's inventory on the service is a gift that the player's game hasn't taken out
// yet.

struct GetCatalogue {
    static constexpr ServiceCall Way{GET, "inventory/list", "items"};
    using Reply = SoundEntries<QV_Item>;
    FIELDS_SOME()
    void Keep(const Reply& all) const { QV_GlobalInventory::Add(all); }
};
struct GetInventory {
    static constexpr ServiceCall Way{.type = GET, .path = "inventory/user/{mode}/{id}/list", .answer = "items"};
    using Reply = SoundEntries<QV_Item>;
    UserId owner;
    FIELDS(owner)
};
struct AcquireItem {
    static constexpr ServiceCall Way{POST, "inventory/user/{mode}/{id}/{item}/acquire", "item"};
    using Reply = QV_Item;  // the amount that the owner has now
    UserId owner;
    std::string item, sender;  // the item's id; the display name of the giver
    std::int64_t units = 1;
    FIELDS(owner, item, sender, units)
};
struct DebitItem {
    static constexpr ServiceCall Way{POST, "inventory/user/{mode}/{id}/{item}/debit", "item"};
    using Reply = QV_Item;
    UserId owner;
    std::string item;
    std::int64_t units = 1;
    std::string name, sender;  // the service ignores these fields; the game needs them when the answer comes
    FIELDS(owner, item, units, name, sender)
    void Keep(const Reply& left) const;
};
