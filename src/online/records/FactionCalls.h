#pragma once
#include <string>

#include "online/records/ActivityCalls.h"

// The parts of town that players belong to: large groups that the service defines. Who belongs to one says so in his
// public profile, as "faction" with its name.

class QV_Faction {
public:
    std::string id, name, description;
    int emblem = 1, color = 1;  // of those that alliances have
    int member_count = 0;
    FIELDS(id, name, description, emblem, color, member_count)
};
struct GetFactions {
    static constexpr ServiceCall Way{.type = GET, .path = "groups/faction/list", .answer = "factions", .isAside = true};
    using Reply = List<QV_Faction>;
    FIELDS_SOME()
};
struct JoinFaction {  // whoever belongs to another one leaves it
    static constexpr ServiceCall Way{POST, "groups/faction/{faction}/user/{mode}/{id}/join"};
    using Reply = Done;
    std::string faction;
    UserId user;
    FIELDS(faction, user)
};
struct LeaveFaction {
    static constexpr ServiceCall Way{POST, "groups/faction/{faction}/user/{mode}/{id}/leave"};
    using Reply = Done;
    std::string faction;
    UserId user;
    FIELDS(faction, user)
};
struct GetFactionActivities {  // what its members have done
    static constexpr ServiceCall Way{.type = GET, .path = "groups/faction/{faction}/activities", .isAside = true};
    using Reply = ActivityFeed::Reply;
    std::string faction;
    int start = 0, limit = 20;
    FIELDS(faction, start, limit)
};
