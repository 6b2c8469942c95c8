#include "progression/versus/PvPSeasons.h"

#include "app/GameManager.h"
#include "online/records/QV_League.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventScores.h"

namespace PvPSeasons {

Ptr<EventData> Active() {
    if (!GameManager::Instance) return {};
    auto running = GameManager::Instance->EventManager().GetEvents(eGameMode::PVP_SEASONS, QV_LeagueStatus::Started);
    return running.empty() ? Ptr<EventData>() : running.front();
}

void Join() {
    Ptr<EventData> season = Active();
    if (!season || season->bIsSelected) return;
    EventManager& events = GameManager::Instance->EventManager();
    Ptr<EventData> played = events.currentEvent;  // the season runs beside it
    events.SelectEvent(season);
    events.currentEvent = played;
}

// Here at once; the board answers a little later with the place among the others.
void Add(int points) {
    Join();
    Ptr<EventData> season = Active();
    if (!season || points < 1) return;
    auto board = season->GetLeaderboard(season->Role(EventBoard::Progress).lb_id);
    if (board) PostBoardScore(season->league, *board, points, season->LeagueID());
    season->UpdateProgress(-1, std::max(0.0, season->Score()) + points);
}

}  // namespace PvPSeasons
