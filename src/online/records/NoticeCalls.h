#pragma once
#include <vector>

#include "online/backend/OBNotificationMessage.h"
#include "online/backend/ServiceCall.h"
#include "online/records/QV_Types.h"

// A player's mailbox. What it holds is delivered once: one notice that can't be read doesn't keep the others from him.
// Only the service writes there: a game that could would speak for it.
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

// A device that hears of notices while the game doesn't run.
struct RegisterDevice {
    static constexpr ServiceCall Way{POST, "notifications/push/{mode}/{id}/register"};
    using Reply = Done;
    UserId user;
    std::string device_id, os = "android";
    FIELDS(user, device_id, os)
};
