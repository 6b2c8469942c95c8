#include "config/ClanRulesData.h"

#include <algorithm>

#include "config/iCDNZuvioJSON.h"

ClanRulesData ClanRulesData::Load() {
    auto file = iCDNZuvioJSON::GetObject<ClanRulesData>("Alliance/_ClanRulesDataList.txt");
    ClanRulesData rules = file ? *file : ClanRulesData();
    auto atLeast = [](int& value, int least) { value = std::max(value, least); };
    atLeast(rules.leaderboards_refresh_time_sec, 40);
    atLeast(rules.members_refresh_time_sec, 50);
    atLeast(rules.activity_refresh_time_sec, 30);
    atLeast(rules.activity_poll_size, 10);
    atLeast(rules.refresh_boost_time_sec, 60);
    atLeast(rules.notifications_poll_time_sec, 50);
    atLeast(rules.join_req_refresh_time_sec, 60);
    atLeast(rules.join_restriction_old_clan_sec, 28800);
    return rules;
}

ClanRulesData& ClanRulesData::Instance() {
    static ClanRulesData rules;
    return rules;
}
