#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

// Errors that any request can meet on its way to the service. `Online` is no error: the network is back.
struct AsyncErrorHandler {
    MEMBER_ENUM(AsyncErrorTypes, None, Online, Offline, serverError, UserLock, ServerMaintiance)

    static inline Event<AsyncErrorTypes, const std::string& /*what happened*/> OnAsyncNetworkErrorEvent;
    static inline Event<const std::string& /*whose, which one, and when*/> OnRequestFailed;
};
