// The gate that every request passes, its exits, the network watch and errors that any request may meet.
#include "config/Localization.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/scene/Time.h"
#include "online/backend/OBException.h"
#include "online/backend/OBManager.h"
#include "online/backend/OBTimer.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_Route.h"

using S = QV_AsyncMultiplayer;

bool QV_AsyncTopic::InitialCheck(Tag tag, bool ignoreRequestCount) {
    bool ignore = std::exchange(S::IgnoreIndicator, false) || ignoreRequestCount;
    if (!Service().IsNetworkAvailable()) return Service().OnNetworkEvent(false, tag), false;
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
    if (QV_ServerLayer::IsLoggingEnabled) Log::Info("Online", "{} failed: {} tag {}", error.path, error.Message(), tag);
    S::OnFailureEvent(error, tag);
}
void QV_AsyncTopic::Forward(Failed& failed, FailureEvent& told) {
    failed.Add(this, [&told](const OBException& error, Tag tag) {
        OnFaliure(error, tag);
        told(error.err_code, error.err_str, tag);
    });
}

// ---- The network ----

bool S::IsNetworkAvailable() {
    bool available = OBManager::IsNetworkAvailable();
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
    networkStatus_ = OBManager::IsNetworkAvailable();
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
