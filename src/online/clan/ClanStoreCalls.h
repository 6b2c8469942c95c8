#pragma once
#include <string>

#include "online/clan/ClanCalls.h"
#include "online/records/QV_Item.h"

struct GetClanStore : ClanCall {  // all items that can be stored, also those with none left
    static constexpr ServiceCall Way{GET, "inventory/groups/clan/{clanId}/user/{mode}/{id}/list", "items"};
    using Reply = std::vector<QV_Item>;
};
struct CreditClanItem : ClanCall {
    static constexpr ServiceCall Way{POST, "inventory/groups/clan/{clanId}/user/{mode}/{id}/credit", "item"};
    using Reply = QV_Item;  // with the amount that the alliance has now
    std::string item_id;
    std::int64_t units = 1;
    FIELDS_OF(ClanCall, item_id, units)
};
struct DebitClanItem : ClanCall {  // removes units without giving them to anybody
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
    std::string target_type = "username", target_id;
    FIELDS_OF(ClanCall, item_id, units, target_type, target_id)
};
