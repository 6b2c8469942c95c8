#pragma once
#include <string>

#include "engine/base/Event.h"

// Events about the login, for the screens.
struct AsyncMessageManager {
    static inline Event<const std::string& /*to show*/> AsyncUserNameEvent;  // the player has a name now, or a new one
    // The player's profile was linked with a social account, or is no longer linked.
    static inline Event<bool> LinkingSocialAccount;
};
