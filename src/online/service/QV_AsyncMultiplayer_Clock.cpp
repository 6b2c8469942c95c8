// What the service says of the time, for the game's clock.
#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/net/Http.h"
#include "engine/scene/Time.h"
#include "online/backend/OBException.h"
#include "online/backend/OBTimer.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_Route.h"

using S = QV_AsyncMultiplayer;

void S::GetCurrentTime(Tag tag) {
    if (!QV_ServerLayer::IsEnabled) return;
    if (QV_ServerLayer::WorkOfflineEnabled) return OnTime(0, {.tag = tag});
    // In passing, without the gate: nobody waits for the answer.
    if (QV_ServerLayer::IsAutoSyncTime && tag.find("sync") != std::string::npos)
        OBTimer::GetCurrentTime(QV_Route{QV_Route::Background, "", tag}.Text());
    else if (InitialCheck(tag)) OBTimer::GetCurrentTime(tag);
}

// The other place that knows the time, asked once when the first does not answer.
void S::GetCurrentTime_QV(Tag tag) {
    if (!InitialCheck(tag)) return;
    HttpRequest request = HttpRequest::Get(QV_ServerLayer::CurrentTimeUrl_QV);
    request.deadline = QV_ServerLayer::connect_timeout;
    Http::Send(std::move(request),
               {this, [this, tag = std::string(tag)](const HttpReply& reply) {
                    std::int64_t now = reply.Ok() ? ParseLong(Trim(reply.body)) : 0;
                    if (now > 0) return OnTime(now, {.tag = tag});
                    OnTimeFailed({OBException::ServerError, "Invalid JSON in output", "E_SERVER_ERROR"}, {.tag = tag});
                }});
}

void S::OnTime(std::int64_t seconds, const QV_Route& route) {
    bool first = !IsTimerInitialized;
    GameClock::SetServer(seconds);
    prevDeltaTime_ = prevSyncTime_ = std::max(Time::Unscaled(), 1e-3);
    OnSuccess(route.tag, route.kind == QV_Route::Background);
    IsTimerInitialized = true, mayRetryTime_ = false;
    OnCurrentTimeSuccessEvent(GameClock::Seconds(), route.tag);
    if (first) {
        if (QV_ServerLayer::WorkOfflineEnabled) QV_ServerLayer::IsEnabled = false;
        return OnAsyncSuccessEvent(double(GameClock::Seconds()), route.tag);
    }
    if (isPlayerValid() && player->leagues)
        for (auto& league : player->leagues->leagueList) league->RefreshTimeRemaining();
}

void S::OnTimeFailed(const OBException& error, const QV_Route& route) {
    bool inBackground = route.kind == QV_Route::Background;
    if (!IsTimerInitialized && std::exchange(mayRetryTime_, false)) {
        if (!inBackground) SetRequestCount(requestCount_ - 1);
        return GetCurrentTime_QV(route.tag);
    }
    OnFaliure(error, route.tag, inBackground);
    OnCurrentTimeFailureEvent(error.err_code, error.err_str, route.tag);
    if (!IsTimerInitialized) OnAsyncFailedEvent(error.err_code, error.err_str, route.tag);
}
