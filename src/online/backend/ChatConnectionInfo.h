#pragma once
#include <string>
#include <vector>

#include "online/backend/ServiceCall.h"

struct ChatConnectionInfo {
    struct Account {
        std::string username, password, nick;
        FIELDS(username, password, nick)
    };
    std::string server;  // "host" or "host:port"
    Account auth;
    std::vector<std::string> channels;  // names of rooms, with their "#"
    FIELDS(server, auth, channels)
};
struct JoinChat {
    static constexpr ServiceCall Way{
        .type = GET, .path = "chat/user/{mode}/{id}/join", .answer = "connect", .inBackground = true};
    using Reply = ChatConnectionInfo;
    UserId user;
    Repeated sess_id;  // names of rooms that the player wants to join, without their "#"
    FIELDS(user, sess_id)
};
