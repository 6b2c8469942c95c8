#pragma once
#include <vector>

#include "online/backend/OBNotificationMessage.h"
#include "online/backend/ServiceCall.h"
#include "online/records/QV_Types.h"

// Fetches the notices from a player's mailbox. The service delivers each notice only once.
struct GetNotices {
    static constexpr ServiceCall Way{
        .type = GET, .path = "notifications/{mode}/{id}", .answer = "notifications", .inBackground = true};
    struct Reply {
        int count = 0;
        std::vector<OBNotificationMessage> msgs;
        FIELDS(count, msgs)
    };
    UserId user;
    int limit = 0;
    FIELDS(user, limit)
};

// Registers a device that gets notices while the game isn't running.
struct RegisterDevice {
    static constexpr ServiceCall Way{POST, "notifications/push/{mode}/{id}/register"};
    using Reply = Done;
    UserId user;
    std::string device_id, os = "android";
    FIELDS(user, device_id, os)
};
