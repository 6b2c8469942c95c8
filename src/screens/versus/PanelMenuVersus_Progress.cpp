#include "app/GameManager.h"
#include "config/Localization.h"
#include "engine/base/Log.h"
#include "engine/scene/Loop.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/versus/SponsoredEvent.h"
#include "progression/versus/VersusBout.h"
#include "screens/versus/PanelMenuVersus.h"
#include "ui/events/PanelConnectingEvents.h"

void PanelMenuVersus::LoadLeaderboard(Ptr<EventData> event) {
    if (IsBusy() || !event || leaderboardEvent) return;
    leaderboardEvent = event;
    RestartRoutine("DelayedLoadLeaderboard", DelayedLoadLeaderboard());
}

// The board opens by itself when its answer comes.
Routine PanelMenuVersus::DelayedLoadLeaderboard() {
    PanelConnectingEvents::OnDisplayConnectEvent(Localize("k_CONNECT_MISC"));
    GameManager::Instance->EventManager().GetLeaderboards(*leaderboardEvent,
                                                          leaderboardEvent->Role(EventBoard::Ranked).lb_id);
    for (float waited = 0; leaderboardEvent && waited < 10; waited += 0.1f) co_await RealSeconds(0.1f);
    PanelConnectingEvents::OnHideConnectEvent();
    if (std::exchange(leaderboardEvent, nullptr)) Say("k_POP_ERROR_HEADER", "k_POP_ERROR_MISC");
}

Routine PanelMenuVersus::DelayedVersusProgress() {
    VersusBout& bout = VersusBout::Current();
    if (bout.isFought) {
        bout.isFought = false;  // it is told once
        co_await panelProgress->TallyProgress();
        if (bout.event && bout.event->IsSponsored()) SendSponsoredEvtProgress(*bout.event);
    }
    EndTelling();
}

// A report that gets lost is made good by the next one.
void PanelMenuVersus::SendSponsoredEvtProgress(const EventData& tagEvt) {
    Http::Send(SponsoredEvent::Progress(tagEvt), [](const HttpReply& reply) {
        if (!SponsoredEvent::IsAccepted(reply))
            engine::Log::Warn("Versus", "the sponsor has not got the score: {}", reply.status);
    });
}
