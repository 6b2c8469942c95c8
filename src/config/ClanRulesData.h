#pragma once
#include <cstdint>

#include "core/Currency.h"
#include "engine/base/Fields.h"

struct ClanCreatRules {
    int clanMaxMembers = 30, clanMinMembers = 5;
    FIELDS(clanMaxMembers, clanMinMembers)
};

// What all alliances go by: prices, limits, and how often their lists are asked for anew. Times are in seconds.
class ClanRulesData {
public:
    eCurrency costType = eCurrency::Cash;  // of founding one
    int cost = 1000;
    ClanCreatRules createRules;
    std::int64_t donatedCardExpiry = 8640;  // that a member's wish stands in the chat
    int oneClickdonatecount = 1;            // units that one press on "Give" brings him
    int requestExpiryTimeInSeconds = 600, inviteExpiryTimeInSeconds = 900;
    int displayAmt = 50;                                          // messages kept of each of their rooms
    int activity_refresh_time_sec = 30, activity_poll_size = 10;  // news at once: first all of days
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

    // The newest content file, else the values above. No interval is too short for the service.
    static ClanRulesData& Instance();  // of this run
    static ClanRulesData Load();
};
