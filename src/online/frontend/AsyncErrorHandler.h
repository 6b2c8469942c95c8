#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

// Passes errors of the connection on to whoever shows them.
class AsyncErrorHandler : public engine::Tracked {
public:
    MEMBER_ENUM(AsyncErrorTypes, None, Online, Offline, serverError, UserLock, ServerMaintiance)

    AsyncErrorHandler();
    ~AsyncErrorHandler() { ExpireMark(); }

    static Event<int, const std::string& /*message*/, const std::string& /*tag*/, AsyncErrorTypes>
        OnAsyncNetworkErrorEvent;
    static void SendMessage(int code, const std::string& message, const std::string& tag, AsyncErrorTypes type) {
        OnAsyncNetworkErrorEvent(code, message, tag, type);
    }
};
