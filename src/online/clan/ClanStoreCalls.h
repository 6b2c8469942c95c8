#pragma once
#include <string>

#include "online/clan/ClanCalls.h"
#include "online/records/QV_Item.h"

// The store room of an alliance: its members put things in, and its leaders give them to members.
struct GetClanStore : ClanCall {  // all that finds room there, also what isn't there now
    static constexpr ServiceCall Way{GET, "inventory/groups/clan/{clanId}/user/{mode}/{id}/list", "items"};
    using Reply = std::vector<QV_Item>;
};
struct CreditClanItem : ClanCall {
    static constexpr ServiceCall Way{POST, "inventory/groups/clan/{clanId}/user/{mode}/{id}/credit", "item"};
    using Reply = QV_Item;  // as the alliance holds it now, here and below
    std::string item_id;
    std::int64_t units = 1;
    FIELDS_OF(ClanCall, item_id, units)
};
struct DebitClanItem : ClanCall {  // for nobody
    static constexpr ServiceCall Way{POST, "inventory/groups/clan/{clanId}/user/{mode}/{id}/debit", "item"};
    using Reply = QV_Item;
    std::string item_id;
    std::int64_t units = 1;
    FIELDS_OF(ClanCall, item_id, units)
};
struct TransferClanItem : ClanCall {
    static constexpr ServiceCall Way{POST, "inventory/groups/clan/{clanId}/user/{mode}/{id}/transfer", "item"};
    using Reply = QV_Item;
    std::string item_id;
    std::int64_t units = 1;
    std::string target_type = "username", target_id;  // a member
    FIELDS_OF(ClanCall, item_id, units, target_type, target_id)
};
