#pragma once
#include "online/backend/ServiceCall.h"
#include "online/records/QV_GlobalInventory.h"
#include "online/records/SoundList.h"

// The service has a catalogue of items. What a player holds of it are presents, until his game takes them out.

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
struct AcquireItem {  // for whoever runs the service: players' presents go by SendGifts
    static constexpr ServiceCall Way{POST, "inventory/user/{mode}/{id}/{item}/acquire", "item"};
    using Reply = QV_Item;  // as the owner holds it now
    UserId owner;
    std::string item, sender;  // its id; who gives it, as he shows himself
    std::int64_t units = 1;
    FIELDS(owner, item, sender, units)
};
struct DebitItem {
    static constexpr ServiceCall Way{POST, "inventory/user/{mode}/{id}/{item}/debit", "item"};
    using Reply = QV_Item;
    UserId owner;
    std::string item;
    std::int64_t units = 1;
    std::string name, sender;  // for the run of the game that hears the answer
    FIELDS(owner, item, units, name, sender)
    void Keep(const Reply& left) const;
};
