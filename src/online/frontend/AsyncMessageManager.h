#pragma once
#include <string>

#include "engine/base/Event.h"

struct AsyncMessageManager {
    // The player has signed in, or has a new name.
    static inline Event<const std::string& /*to show*/> AsyncUserNameEvent;
    static inline Event<bool> LinkingSocialAccount;
};
