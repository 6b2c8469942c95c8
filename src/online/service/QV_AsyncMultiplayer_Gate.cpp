// The gate that every request passes, its exits, the network watch and errors that any request may meet.
#include "config/Localization.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/scene/Time.h"
#include "online/backend/OBException.h"
#include "online/backend/OBManager.h"
#include "online/backend/TimerCalls.h"
#include "online/service/Ask.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_Route.h"
#include "plugins/internet/Online.h"

using S = QV_AsyncMultiplayer;

bool QV_AsyncTopic::InitialCheck(Tag tag, bool ignoreRequestCount) {
    if (!Service().WatchNetwork()) return Service().OnNetworkEvent(false, tag), false;
    if (!ignoreRequestCount) ++S::requestCount_;
    return true;
}

void S::EndRequest() { requestCount_ = std::max(requestCount_ - 1, 0); }

void QV_AsyncTopic::OnSuccess(Tag tag, bool ignoreRequestCount) {
    if (!ignoreRequestCount) S::EndRequest();
    S::OnSuccessEvent(tag);
}
void QV_AsyncTopic::OnFaliure(const OBException& error, Tag tag, bool ignoreRequestCount) {
    if (!ignoreRequestCount) S::EndRequest();
    Log::Debug("Online", "{} failed: {} tag {}", error.path, error.Message(), tag);
    S::OnFailureEvent(error, tag);
}
void QV_AsyncTopic::Forward(Failed& failed, FailureEvent& told) {
    failed.Add(this, [&told](const OBException& error, Tag tag) {
        OnFaliure(error, tag);
        told(error.err_code, error.err_str, tag);
    });
}

// ---- Calls whose answer goes to who asked ----

// The events of connection errors end no request that is counted here.
BaseRequest ServiceGate::Begin(const ServiceCall& way, const std::string& id) {
    BaseRequest request(way.type, way.path, {}, QV_Route{QV_Route::Background}.Text());
    request.id = id, request.retry_count = way.attempts, request.connect_timeout = way.patience;
    return request;
}

void ServiceGate::Send(const BaseRequest& request, bool isWhole, bool isAside, const Ended& ended) {
    auto end = [ended](const Json* reply, const OBException& error) {
        try {
            ended(reply, error);
        } catch (...) {  // a mistake of who asked: the call itself has ended well
            engine::ReportHandlerError();
        }
    };
    auto endLater = [end](const OBException& error) { MainThread::Post([=] { end(nullptr, error); }); };
    if (!isWhole) return endLater({OBException::Nobody, "E_NOBODY", "the path lacks a value"});
    bool isHeard = bool(S::Instance);  // without it, the backend is used alone
    if (isHeard && !S::InitialCheck("", isAside)) return endLater({OBException::NoNetwork, "E_NO_NETWORK", ""});
    request.Execute(
        [=, signIn = S::signIn_](const Json& reply) {
            if (isHeard) S::OnSuccess("", isAside);
            if (signIn == S::signIn_) end(&reply, {});
            else end(nullptr, {OBException::SignedOut, "E_SIGNED_OUT", "the player has signed out"});
        },
        [=](const OBException& error) {
            if (isHeard && !error.IsLost()) S::OnFaliure(error, "", isAside);
            else if (isHeard && !isAside) S::EndRequest();  // it was reported
            end(nullptr, error);
        });
}

OBException ServiceGate::Unreadable(const std::string& path, const std::string& why) {
    Log::Warn("Online", "{}: the answer can't be read: {}", path, why);
    return {OBException::ServerError, "E_SERVER_ERROR", why};
}

// ---- The network ----

bool S::WatchNetwork() {
    bool available = Online();
    if (networkInterval_ > 0 && available != networkStatus_) {
        networkStatus_ = available;
        OnNetworkEvent(available, "");
        if (available && QV_ServerLayer::IsAutoSyncTime) prevSyncTime_ = Time::Unscaled(), GetCurrentTime();
    }
    return available;
}
void S::OnNetworkEvent(bool available, Tag tag) {
    if (available) OnNetworkSuccessEvent(tag);
    else OnNetworkFailureEvent(OBException::NoNetwork, Localize("k_POP_NETWORK_NULL"), tag);
}
void S::StartAutoNetworkCheck(int seconds) {
    if (seconds < 1) return;
    networkInterval_ = seconds;
    networkChecked_ = Time::Unscaled();
    networkStatus_ = Online();
    OnNetworkEvent(networkStatus_, "");
}

// ---- Errors of any request ----

void S::ListenToErrors() {
    using Errors = Events::OBManager;
    Errors::OnNetworkError.Add(this, [this](const OBException& error, Tag tag) {
        QV_Route route = QV_Route::Read(tag);
        ReportError(error, route);
        OnNetworkFailureEvent(error.err_code, error.err_str, route.tag);
    });
    Errors::OnServerError.Add(this,
                              [this](const OBException& error, Tag tag) { OnServerError(error, QV_Route::Read(tag)); });
    // These two are followed by the failure of the request itself, which counts it as answered.
    Errors::OnProfileLockedError.Add(
        this, [](const OBException& error, Tag tag) { OnUserLockedEvent(error.err_msg, QV_Route::Read(tag).tag); });
    Errors::OnServerMaintenanceError.Add(this, [](const OBException& error, Tag tag) {
        OnServerUnderMaintenanceEvent(error.err_msg, QV_Route::Read(tag).tag);
    });
}

void S::ReportError(const OBException& error, const QV_Route& route) {
    OnFaliure(error, route.tag, route.kind == QV_Route::Background);
    for (QV_AsyncTopic* topic : Object().GetAll<QV_AsyncTopic>()) topic->BrokenOff(error, route);
}

void S::OnServerError(const OBException& error, const QV_Route& route) {
    if (error.err_str == "Invalid JSON in output") return;  // the request's own failure follows
    if (error.path == GetServerTime::Way.path) return;      // the clock goes on without it
    if (!IsTimerInitialized && std::exchange(mayRetryTime_, false)) GetCurrentTime_QV();
    auto extra = [&](const char* name) { return error.extra_data ? (*error.extra_data)[name].Text() : ""; };
    std::string line = fmt::format("UserName: {};FiringUrl: {};Tag: {};Status: {};Date: {};", userName, error.path,
                                   route.tag, extra("STATUS"), extra("DATE"));
    Log::Warn("Online", "{}", line);
    ReportError(error, route);
    OnServerErrorEvent(error.err_code, line, route.tag);
}
