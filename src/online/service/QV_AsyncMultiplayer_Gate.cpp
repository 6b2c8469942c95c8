// The gate that every request passes, its exits, the network watch and errors that any request may meet.
#include "config/Localization.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/scene/Time.h"
#include "online/backend/BackendEvents.h"
#include "online/backend/OBException.h"
#include "online/backend/OBManager.h"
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
void S::StopAutoNetworkCheck() { networkInterval_ = 0; }

// ---- Errors of any request ----

void S::WireErrors() {
    using Errors = Events::OBManager;
    Errors::OnNetworkError.Add(this, [this](const OBException& error, Tag tag) {
        ReportError(error, tag);
        OnNetworkFailureEvent(error.err_code, error.err_str, QV_Route::Read(tag).tag);
    });
    Errors::OnServerError.Add(this, [this](const OBException& error, Tag tag) { OnServerError(error, tag); });
    // These two are followed by the failure of the request itself, which counts it as answered.
    Errors::OnProfileLockedError.Add(this, [](const OBException& error, Tag tag) {
        OnUserLockedEvent(error.err_msg, QV_Route::Read(tag).tag);
    });
    Errors::OnServerMaintenanceError.Add(this, [](const OBException& error, Tag tag) {
        OnServerUnderMaintenanceEvent(error.err_msg, QV_Route::Read(tag).tag);
    });
    Events::Timer::OnCurrentTimeRequestSuccess.Add(this,
                                                   [this](std::int64_t now, DateTime, Tag tag) { OnTime(now, tag); });
    Events::Timer::OnCurrentTimeRequestFailed.Add(
        this, [this](const OBException& error, Tag tag) { OnTimeFailed(error, tag); });
}

// Whatever waited for this request must not wait for ever.
void S::ReportError(const OBException& error, Tag tag) {
    QV_Route route = QV_Route::Read(tag);
    if (route.kind == 's') userSearch_ = UserSearch::None, searchedName_.clear();
    if (route.kind == 'p') takesRevenge_ = false;
    bool ofMailbox = !error.changes && error.path.starts_with("notifications/");
    OnFaliure(error, route.tag, ofMailbox && !std::exchange(pollInProgress_, false));
    for (QV_AsyncTopic* topic : Object().GetAll<QV_AsyncTopic>()) topic->BrokenOff(error, route);
    OnRewardFailure(error.err_code, route.tag);
    if (error.changes && error.path.starts_with("storage/")) {
        OnUpdatePlayerSavedDataFailureEvent(error.err_code, error.err_str, route.tag);
        EndSave();
    }
}

void S::OnServerError(const OBException& error, Tag tag) {
    if (error.err_str == "Invalid JSON in output") return;  // the request's own failure follows
    bool ofTime = error.path == "timer/current_time";
    if (!IsTimerInitialized && std::exchange(mayRetryTime_, false)) {
        GetCurrentTime_QV(ofTime ? QV_Route::Read(tag).tag : "");
        if (ofTime) return SetRequestCount(requestCount_ - 1);
    } else if (ofTime) {
        return OnTimeFailed(error, tag);
    }
    auto extra = [&](const char* name) { return error.extra_data ? (*error.extra_data)[name].Text() : ""; };
    std::string line = fmt::format("UserName: {};FiringUrl: {};Tag: {};Status: {};Date: {};", userName, error.path,
                                   QV_Route::Read(tag).tag, extra("STATUS"), extra("DATE"));
    Log::Warn("Online", "{}", line);
    ReportError(error, tag);
    OnServerErrorEvent(error.err_code, line, QV_Route::Read(tag).tag);
}
