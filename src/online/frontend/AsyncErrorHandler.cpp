#include "online/frontend/AsyncErrorHandler.h"

#include "online/service/QV_AsyncMultiplayer.h"

using S = QV_AsyncMultiplayer;

Event<int, const std::string&, const std::string&, AsyncErrorHandler::AsyncErrorTypes>
    AsyncErrorHandler::OnAsyncNetworkErrorEvent;

AsyncErrorHandler::AsyncErrorHandler() {
    using Types = AsyncErrorTypes;
    S::OnNetworkFailureEvent.Add(
        this, [](int code, S::Text text, S::Tag tag) { SendMessage(code, text, tag, Types::Offline); });
    S::OnNetworkSuccessEvent.Add(this, [](S::Tag tag) { SendMessage(-1, "", tag, Types::Online); });
    S::OnServerErrorEvent.Add(
        this, [](int code, S::Text text, S::Tag tag) { SendMessage(code, text, tag, Types::serverError); });
    S::OnUserLockedEvent.Add(this, [](S::Text text, S::Tag tag) { SendMessage(-1, text, tag, Types::UserLock); });
    S::OnServerUnderMaintenanceEvent.Add(
        this, [](S::Text text, S::Tag tag) { SendMessage(-1, text, tag, Types::ServerMaintiance); });
}
