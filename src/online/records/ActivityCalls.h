#pragma once
#include <cstdint>
#include <string>

#include "online/backend/ServiceCall.h"
#include "online/records/QV_Types.h"
#include "online/records/SoundList.h"

class QV_User;

class QV_Activity {
public:
    std::string id, type;
    Ptr<QV_User> creator;
    TextMap data;                        // depends on the type
    std::int64_t creationTimeStamp = 0;  // seconds since 1970

    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader);
};

struct ActivityFeed {
    struct Reply {
        SoundList<QV_Activity> activities;  // the newest first
        FIELDS(activities)
    };
    UserId user;
    int start = 0, limit = 20;
    FIELDS(user, start, limit)
};
struct GetActivityInbox : ActivityFeed {  // what the user's friends have done
    static constexpr ServiceCall Way{.type = GET, .path = "activity/{mode}/{id}/inbox", .inBackground = true};
};
struct GetActivityOutbox : ActivityFeed {
    static constexpr ServiceCall Way{.type = GET, .path = "activity/{mode}/{id}/outbox", .inBackground = true};
    static constexpr bool IsPublic = true;
    static GetActivityOutbox Of(const std::string& userName) { return {{{"username", userName}, 0, 3}}; }
};
struct GetAppActivity {
    static constexpr ServiceCall Way{.type = GET, .path = "activity", .inBackground = true};
    using Reply = ActivityFeed::Reply;
    int start = 0, limit = 20;
    FIELDS(start, limit)
};
struct PostActivity {
    static constexpr ServiceCall Way{.type = POST, .path = "activity/{mode}/{id}/post", .inBackground = true};
    using Reply = Done;
    UserId user;
    std::string type;
    TextObject extra_data;
    std::string scopes = "all";  // who can see the activity: "all", or some of "app,friends,user"
    FIELDS(user, type, extra_data, scopes)
    static PostActivity Own(const std::string& type, const TextMap& data);
};
