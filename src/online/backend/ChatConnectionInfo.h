#pragma once
#include <string>
#include <vector>

#include "online/backend/BackendEvent.h"

// Where the chat is, as who the player comes there, and which rooms are his. The password holds for this connection and
// is written nowhere.
struct ChatConnectionInfo {
    std::string server_addr;  // "host" or "host:port"
    std::string username, password, nick;
    std::vector<std::string> channels;  // "#..."
};

namespace Events {
struct Chat {
    static inline Answer<const ChatConnectionInfo&> OnChatJoinSuccess;
    static inline Refusal OnChatJoinFailed;
};
}  // namespace Events
