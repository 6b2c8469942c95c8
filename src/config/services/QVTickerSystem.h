#pragma once
#include <string>

#include "engine/base/Event.h"

// Short messages to all players about the luck of others. They are shown one at a time, and each only once.
class QVTickerSystem {
public:
    // Passes the next message to `callback`, or an empty text if there is none.
    static void GetTickerMessage(engine::Callback<const std::string&> callback);
    // Sends a message of this player, together with those that the service hasn't accepted yet. Old ones are dropped.
    static void PostUserDataToServer(const std::string& userData);
    static void RefreshTickerMessagesFromServer();
    static int SavedMessageCount();
};
