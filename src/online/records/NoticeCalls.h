#pragma once
#include <optional>

#include "online/backend/OBNotificationMessage.h"
#include "online/backend/ServiceCall.h"
#include "online/records/QV_Types.h"

// A player's mailbox. What it holds is delivered once.
struct GetNotices {
    static constexpr ServiceCall Way{
        .type = GET, .path = "notifications/{mode}/{id}", .answer = "notifications", .isAside = true};
    struct Reply {
        int count = 0;
        std::vector<OBNotificationMessage> msgs;
        FIELDS(count, msgs)
    };
    UserId user;
    int limit = 0;
    FIELDS(user, limit)
};
struct PostNotice {
    static constexpr ServiceCall Way{POST, "notifications/{mode}/{id}/post"};
    using Reply = Done;
    struct Custom : TextMap {
        static constexpr std::string_view Prefix = "custom:";
        using OrderedMap::OrderedMap;
    };
    UserId receiver;
    std::string msg, badge, sound;
    int push = -1;                  // the service's number for how his devices hear of it; -1: as he has set it
    std::optional<bool> push_only;  // true: it doesn't stay in his mailbox
    Custom custom;
    FIELDS(receiver, msg, badge, sound, push, push_only, custom)
};

// The devices that hear of notices while the game doesn't run.
struct RegisterDevice {
    static constexpr ServiceCall Way{POST, "notifications/push/{mode}/{id}/register"};
    using Reply = Done;
    UserId user;
    std::string device_id, os = "android";
    FIELDS(user, device_id, os)
};
struct UnregisterDevice {
    static constexpr ServiceCall Way{POST, "notifications/push/{mode}/{id}/unregister"};
    using Reply = Done;
    UserId user;
    std::string os = "android";
    FIELDS(user, os)
};
