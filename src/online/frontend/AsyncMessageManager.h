#pragma once
#include <string>

#include "engine/base/Event.h"

// What screens hear of the login.
struct AsyncMessageManager {
    static inline Event<const std::string& /*to show*/> AsyncUserNameEvent;  // who plays has a name, or another one
    // The profile that is played belongs to an account beside it, or no longer.
    static inline Event<bool> LinkingSocialAccount;
};
