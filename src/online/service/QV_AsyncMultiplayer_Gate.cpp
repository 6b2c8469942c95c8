// The gate that every request passes, its exits, the network watch and errors that any request may meet.
#include "config/Localization.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/scene/Time.h"
#include "online/backend/OBException.h"
#include "online/backend/OBManager.h"
#include "online/backend/OBTimer.h"
#include "online/service/Ask.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_Route.h"
#include "plugins/internet/Online.h"

using S = QV_AsyncMultiplayer;

bool QV_AsyncTopic::InitialCheck(Tag tag, bool ignoreRequestCount) {
    bool ignore = std::exchange(S::IgnoreIndicator, false) || ignoreRequestCount;
    if (!Service().WatchNetwork()) return Service().OnNetworkEvent(false, tag), false;
    if (!ignore) S::SetRequestCount(S::requestCount_ + 1);
    ++S::APICount;
    return true;
}

void S::SetRequestCount(int count) {
    requestCount_ = std::max(count, 0);
    if (DisableIndicatorEvent) return;
    if (requestCount_ == 0) OnStopIndicatorEvent();
    if (requestCount_ == 1) OnStartIndicatorEvent();
}

void QV_AsyncTopic::OnSuccess(Tag tag, bool ignoreRequestCount) {
    if (!ignoreRequestCount) S::SetRequestCount(S::requestCount_ - 1);
    S::OnSuccessEvent(tag);
}
void QV_AsyncTopic::OnFaliure(const OBException& error, Tag tag, bool ignoreRequestCount) {
    if (!ignoreRequestCount) S::SetRequestCount(S::requestCount_ - 1);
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
    request.id = id;
    return request;
}

void ServiceGate::Send(const BaseRequest& request, bool isWhole, const Ended& ended) {
    auto end = [ended](const Json* reply, const OBException& error) {
        try {
            ended(reply, error);
        } catch (...) {  // a mistake of who asked: the call itself has ended well
            engine::ReportHandlerError();
        }
    };
    auto endLater = [end](const OBException& error) { MainThread::Post([=] { end(nullptr, error); }); };
    if (!isWhole) return endLater({OBException::Nobody, "E_NOBODY", "the path lacks a value"});
    bool isCounted = bool(S::Instance);  // without it, the backend is used alone
    if (isCounted && !S::InitialCheck("")) return endLater({OBException::NoNetwork, "E_NO_NETWORK", ""});
    request.Execute(
        [=, signIn = S::signIn_](const Json& reply) {
            if (isCounted) S::OnSuccess("");
            if (signIn == S::signIn_) end(&reply, {});
            else end(nullptr, {OBException::SignedOut, "E_SIGNED_OUT", "the player has signed out"});
        },
        [=](const OBException& error) {
            if (isCounted && error.IsLost()) S::SetRequestCount(S::requestCount_ - 1);  // it was reported
            else if (isCounted) S::OnFaliure(error, "");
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
        if (available && QV_ServerLayer::IsAutoSyncTime) prevSyncTime_ = Time::Unscaled(), GetCurrentTime("sync");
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
    using Events::Timer;
    Timer::OnCurrentTimeRequestSuccess.Add(
        this, [this](std::int64_t now, DateTime, Tag tag) { OnTime(now, QV_Route::Read(tag)); });
    Timer::OnCurrentTimeRequestFailed.Add(
        this, [this](const OBException& error, Tag tag) { OnTimeFailed(error, QV_Route::Read(tag)); });
}

void S::ReportError(const OBException& error, const QV_Route& route) {
    OnFaliure(error, route.tag, route.kind == QV_Route::Background);
    for (QV_AsyncTopic* topic : Object().GetAll<QV_AsyncTopic>()) topic->BrokenOff(error, route);
}

void S::OnServerError(const OBException& error, const QV_Route& route) {
    if (error.err_str == "Invalid JSON in output") return;  // the request's own failure follows
    if (error.path == "timer/current_time") return OnTimeFailed(error, route);
    if (!IsTimerInitialized && std::exchange(mayRetryTime_, false)) GetCurrentTime_QV("");
    auto extra = [&](const char* name) { return error.extra_data ? (*error.extra_data)[name].Text() : ""; };
    std::string line = fmt::format("UserName: {};FiringUrl: {};Tag: {};Status: {};Date: {};", userName, error.path,
                                   route.tag, extra("STATUS"), extra("DATE"));
    Log::Warn("Online", "{}", line);
    ReportError(error, route);
    OnServerErrorEvent(error.err_code, line, route.tag);
}
