#pragma once
#include <string>

#include "engine/base/Event.h"

struct AsyncMessageManager {
    // Raised when the player's displayed name may have changed, for example after a sign-in.
    static inline Event<const std::string& /*to show*/> AsyncUserNameEvent;
    static inline Event<bool> LinkingSocialAccount;
};
