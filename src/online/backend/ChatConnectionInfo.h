#pragma once
#include <string>
#include <vector>

#include "online/backend/ServiceCall.h"

// The address of the chat server, the player's account there, and his rooms. The password is only valid while the
// service runs, and is never stored.
struct ChatConnectionInfo {
    struct Account {
        std::string username, password, nick;
        FIELDS(username, password, nick)
    };
    std::string server;  // "host" or "host:port"
    Account auth;
    std::vector<std::string> channels;  // "#..."
    FIELDS(server, auth, channels)
};
struct JoinChat {
    static constexpr ServiceCall Way{
        .type = GET, .path = "chat/user/{mode}/{id}/join", .answer = "connect", .inBackground = true};
    using Reply = ChatConnectionInfo;
    UserId user;
    Repeated sess_id;  // rooms that the player wants to join: their names without "#"
    FIELDS(user, sess_id)
};
