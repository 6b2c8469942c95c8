#pragma once
#include <string>

#include "engine/base/Event.h"

struct AsyncMessageManager {
    // The player has signed in, or others see him under a new name.
    static inline Event<const std::string& /*to show*/> AsyncUserNameEvent;
    // The player's profile was linked with a social account, or is no longer linked.
    static inline Event<bool> LinkingSocialAccount;
};
