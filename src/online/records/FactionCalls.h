#pragma once
#include <string>

#include "online/records/ActivityCalls.h"

// Parts of town that players can join: large groups that the service defines.

class QV_Faction {
public:
    std::string id, name, description;
    int emblem = 1, color = 1;  // the same emblems and colors as alliances have
    int member_count = 0;
    FIELDS(id, name, description, emblem, color, member_count)
};
struct GetFactions {
    static constexpr ServiceCall Way{
        .type = GET, .path = "groups/faction/list", .answer = "factions", .inBackground = true};
    using Reply = List<QV_Faction>;
    FIELDS_SOME()
};
struct JoinFaction {  // the player also leaves the present faction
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
struct GetFactionActivities {
    static constexpr ServiceCall Way{.type = GET, .path = "groups/faction/{faction}/activities", .inBackground = true};
    using Reply = ActivityFeed::Reply;
    std::string faction;
    int start = 0, limit = 20;
    FIELDS(faction, start, limit)
};
