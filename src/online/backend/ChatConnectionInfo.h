#pragma once
#include <string>
#include <vector>

#include "online/backend/ServiceCall.h"

// Where the chat is, as who the player comes there, and which rooms are his. The password holds for this connection and
// is written nowhere.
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
        .type = GET, .path = "chat/user/{mode}/{id}/join", .answer = "connect", .isAside = true};
    using Reply = ChatConnectionInfo;
    UserId user;
    Repeated sess_id;  // rooms that he wants to be in: "#" and such an id
    FIELDS(user, sess_id)
};
