#pragma once
#include <cstdint>

#include "core/Currency.h"
#include "engine/base/Fields.h"

struct ClanCreatRules {
    int clanMaxMembers = 30, clanMinMembers = 5;
    FIELDS(clanMaxMembers, clanMinMembers)
};

// Rules for all alliances. Times are in seconds.
class ClanRulesData {
public:
    eCurrency costType = eCurrency::Cash;  // price of founding an alliance
    int cost = 1000;
    ClanCreatRules createRules;
    std::int64_t donatedCardExpiry = 8640;  // usual time until a member's request for an item expires
    int oneClickdonatecount = 1;            // units that a member gets for one press on "Give"
    int requestExpiryTimeInSeconds = 600, inviteExpiryTimeInSeconds = 900;
    int displayAmt = 50;                                          // number of stored messages for each chat room
    int activity_refresh_time_sec = 30, activity_poll_size = 10;  // activity_poll_size: entries per request
    int members_refresh_time_sec = 50, refresh_boost_time_sec = 120;
    int notifications_poll_time_sec = 120;
    int InventoryRefreshUpdateTime = 120, InviteRefreshTime = 240, InviteReceiveRefreshTime = 3600;
    int leaderboards_refresh_time_sec = 40, join_req_refresh_time_sec = 120;
    int join_restriction_old_clan_sec = 86400;
    FIELDS(costType, cost, createRules, donatedCardExpiry, oneClickdonatecount, requestExpiryTimeInSeconds,
           inviteExpiryTimeInSeconds, displayAmt, activity_refresh_time_sec, activity_poll_size,
           members_refresh_time_sec, refresh_boost_time_sec, notifications_poll_time_sec, InventoryRefreshUpdateTime,
           InviteRefreshTime, InviteReceiveRefreshTime, leaderboards_refresh_time_sec, join_req_refresh_time_sec,
           join_restriction_old_clan_sec)

    static ClanRulesData& Instance();
    static ClanRulesData Load();  // raises values that are too small
};
