#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

// Errors that any call to the service can meet. `Online` is no error: it says that there is a network.
struct AsyncErrorHandler {
    MEMBER_ENUM(AsyncErrorTypes, None, Online, Offline, serverError, UserLock, ServerMaintiance)

    static inline Event<AsyncErrorTypes, const std::string& /*what happened*/> OnAsyncNetworkErrorEvent;
    static inline Event<const std::string& /*whose, which one, and when*/> OnRequestFailed;
};
