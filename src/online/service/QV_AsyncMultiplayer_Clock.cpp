// The game's clock: the service's time, moved on by the program's running time.
#include <cmath>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/net/Http.h"
#include "engine/scene/Time.h"
#include "online/backend/OBException.h"
#include "online/backend/OBManager.h"
#include "online/backend/OBTimer.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "plugins/internet/QVAsyncTimer.h"

using S = QV_AsyncMultiplayer;

// Asked for in passing, without the gate, so that nobody waits for the answer.
static bool IsSync(S::Tag tag) { return QV_ServerLayer::IsAutoSyncTime && tag.find("sync") != std::string::npos; }

std::int64_t S::TimeInSeconds() { return std::int64_t(std::floor(currentTime_)); }
DateTime S::CurrentDateTime() {
    return currentTime_ > 0 ? DateTime::FromUnixMilliseconds(std::int64_t(currentTime_ * 1000)) : DateTime();
}
std::string S::FormattedTime(std::int64_t seconds) { return QVAsyncTimer::FormattedTime(seconds); }

void S::GetCurrentTime(Tag tag) {
    if (!QV_ServerLayer::IsEnabled) return;
    if (QV_ServerLayer::WorkOfflineEnabled) return OnTime(LocalTimeInSeconds(), tag);
    if (IsSync(tag) || InitialCheck(tag)) OBTimer::GetCurrentTime(tag);
}

// The other place that knows the time, asked once when the first does not answer.
void S::GetCurrentTime_QV(Tag tag) {
    if (!InitialCheck(tag)) return;
    HttpRequest request = HttpRequest::Get(QV_ServerLayer::CurrentTimeUrl_QV);
    request.deadline = QV_ServerLayer::connect_timeout;
    Http::Send(std::move(request),
               {this, [this, tag = std::string(tag)](const HttpReply& reply) {
                    std::int64_t now = reply.Ok() ? ParseLong(Trim(reply.body)) : 0;
                    if (now > 0) return OnTime(now, tag);
                    OnTimeFailed({OBException::ServerError, "Invalid JSON in output", "E_SERVER_ERROR"}, tag);
                }});
}

void S::OnTime(std::int64_t seconds, Tag tag) {
    bool first = currentTime_ < 1;
    currentTime_ = OBManager::TimeInSeconds = double(seconds > 0 ? seconds : LocalTimeInSeconds());
    prevDeltaTime_ = prevSyncTime_ = std::max(Time::Unscaled(), 1e-3);
    OnSuccess(tag, IsSync(tag));
    IsTimerInitialized = true, mayRetryTime_ = false;
    OnCurrentTimeSuccessEvent(TimeInSeconds(), CurrentDateTime(), tag);
    if (first) {
        if (QV_ServerLayer::WorkOfflineEnabled) QV_ServerLayer::IsEnabled = false;
        return OnAsyncSuccessEvent(currentTime_, tag);
    }
    if (isPlayerValid() && player->leagues)
        for (auto& league : player->leagues->leagueList) league->RefreshTimeRemaining();
}

void S::OnTimeFailed(const OBException& error, Tag tag) {
    if (!IsTimerInitialized && std::exchange(mayRetryTime_, false)) {
        SetRequestCount(requestCount_ - 1);
        return GetCurrentTime_QV(tag);
    }
    OnFaliure(error, tag, IsSync(tag));
    OnCurrentTimeFailureEvent(error.err_code, error.err_str, tag);
    if (currentTime_ == 0) OnAsyncFailedEvent(error.err_code, error.err_str, tag);
}

void S::AdvanceClock(double seconds) { OBManager::TimeInSeconds = currentTime_ += seconds; }
