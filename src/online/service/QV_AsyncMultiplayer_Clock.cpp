#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/net/Http.h"
#include "engine/scene/Time.h"
#include "online/backend/Ask.h"
#include "online/backend/OBException.h"
#include "online/backend/OBManager.h"
#include "online/backend/TimerCalls.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncMultiplayer.h"

using S = QV_AsyncMultiplayer;

void S::GetCurrentTime() {
    if (!QV_ServerLayer::IsEnabled) return;
    if (QV_ServerLayer::WorkOfflineEnabled) return OnTime(0);
    AskService(GetServerTime(), {this, [this, asked = Time::Unscaled()](auto& now) {
                                     now ? OnTime(*now, asked) : OnTimeFailed(now.Error());
                                 }});
}

// Asks a second address for the time if the first one fails. The error names the first address, for developers.
void S::GetCurrentTime_QV(const OBException& first) {
    if (!WatchNetwork()) return TellNetwork(false);
    HttpRequest request = HttpRequest::Get(QV_ServerLayer::CurrentTimeUrl_QV);
    request.deadline = QV_ServerLayer::StartPatience;
    Http::Send(std::move(request), {this, [this, first](const HttpReply& reply) {
                                        std::int64_t now = reply.Ok() ? ParseLong(Trim(reply.body)) : 0;
                                        if (now > 0) return OnTime(now);
                                        OnTimeFailed({OBException::ServerError, "E_SERVER_ERROR",
                                                      "Invalid JSON in output", first.extra_data, first.path});
                                    }});
}

void S::OnTime(std::int64_t seconds, double asked) {
    bool first = !IsTimerInitialized;
    hasSlept_ = false;
    GameClock::SetServer(seconds, asked);
    prevDeltaTime_ = prevSyncTime_ = std::max(Time::Unscaled(), 1e-3);
    IsTimerInitialized = true, mayRetryTime_ = false;
    OnCurrentTimeSuccessEvent();
    if (first) {
        OBManager::instance->connectionSettings = {QV_ServerLayer::retry_count, QV_ServerLayer::connect_timeout};
        if (QV_ServerLayer::WorkOfflineEnabled) QV_ServerLayer::IsEnabled = false;
        return whoStarts_(nullptr);
    }
    if (isPlayerValid() && player->leagues)
        for (auto& league : player->leagues->leagueList) league->RefreshTimeRemaining();
}

void S::OnTimeFailed(const OBException& error) {
    // The program's clock stopped during the sleep, so the game's clock follows the machine's clock now.
    if (std::exchange(hasSlept_, false)) GameClock::SetServer(0);
    bool isAskedAgain = error.err_code == OBException::NoNetwork || error.err_code == OBException::SignedOut;
    if (isAskedAgain || IsTimerInitialized) return;
    if (std::exchange(mayRetryTime_, false)) return GetCurrentTime_QV(error);
    whoStarts_(&error);
}
