#include "alliance/season/UnconfirmedFight.h"

#include <algorithm>

#include "alliance/AllianceSeason.h"
#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "progression/PlayerProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/ScoreSubmission.h"
#include "progression/events/ScoreWait.h"
#include "progression/events/Seasons.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelNotificationEvents.h"

namespace {

void TellArrival(int points) {
    PanelNotificationTextEvents::AttemptShowText(Localize("k_FIGHT_PROGRESSMSG", points), 4);
}

void OnBoard(EventData& season, const QV_GameScores& board) {
    if (season.mode != eGameMode::ALLIANCE_SEASONS || !PlayerProgressionData::Instance) return;
    auto own = Seasons::OwnBoard(season);
    Seasons::Unconfirmed noted = Seasons::Noted(season);
    if (!own || own->id != board.id || !board.you || noted.points < 1 || board.you->score < noted.expected) return;
    Seasons::Forget(season);
    auto sent = EventManager::Instance->LastSubmission();
    bool isAwaited =
        sent && sent->Event().Get() == &season && sent->Response() == ScoreSubmission::eScoreResponse::None;
    if (!isAwaited) TellArrival(noted.points);
}
const bool listens = (EventData::OnScoreUpdatedEvent.Add(&OnBoard), true);

void SendAgain(const Ptr<EventData>& season, const Ptr<QV_LeaderboardConfig>& own, Callback<bool> answer) {
    Seasons::Unconfirmed noted = Seasons::Noted(*season);
    double missing = std::min(double(noted.points), noted.expected - std::max(0.0, own->you->score));
    PanelConnectingEvents::ShowWaiting();  // blocks input, because a second fight would send the points twice
    ScoreWait::For(EventManager::Instance->SubmitPoints(season, missing, own), [=](bool hasArrived) {
        if (hasArrived) Seasons::Forget(*season), TellArrival(noted.points);
        answer(hasArrived || !GameSwitches::Now().WaitForScoreResponse);
    });
}

}  // namespace

void UnconfirmedFight::Settle(Callback<bool> answer) {
    Ptr<EventData> season = AllianceSeason::Active();
    auto own = season && Seasons::Noted(*season).points > 0 ? Seasons::OwnBoard(*season) : nullptr;
    if (!own) return answer(true);
    PanelConnectingEvents::OnDisplayConnectEvent(Localize("k_CONNECT_STATS"));
    auto answered = [=](const std::string&, bool isThere) {
        PanelConnectingEvents::OnHideConnectEvent();
        if (isThere && Seasons::Noted(*season).points > 0) return SendAgain(season, own, answer);
        const bool mayGo = isThere || !GameSwitches::Now().WaitForScoreResponse;
        if (!mayGo) PanelNotificationTextEvents::AttemptShowText(Localize("k_FIGHT_PROGRESS_ERR"), 4);
        answer(mayGo);
    };
    if (!EventManager::Instance->GetLeaderboards(*season, own->id, answered)) answered(own->id, false);
}
