#pragma once
#include <string>

#include "engine/base/Event.h"

// Short announcements between players: what others were lucky with, one at a time and each once.
class QVTickerSystem {
public:
    // The next message's text, empty when there is none; fetches more when few are left.
    static void GetTickerMessage(engine::Callback<const std::string&> callback);
    static void PostUserDataToServer(const std::string& userData);  // kept and sent again until it is accepted
    static void RefreshTickerMessagesFromServer();
    static int SavedMessageCount();
};
