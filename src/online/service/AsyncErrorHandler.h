#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

// What any request may find out about the way to the service, for whoever shows it.
struct AsyncErrorHandler {
    MEMBER_ENUM(AsyncErrorTypes, None, Online, Offline, serverError, UserLock, ServerMaintiance)

    static inline Event<AsyncErrorTypes, const std::string& /*what happened*/> OnAsyncNetworkErrorEvent;
    static inline Event<const std::string& /*whose, which one, and when*/> OnRequestFailed;  // for the makers
};
