#include "progression/events/Seasons.h"

#include <algorithm>

#include "app/GameSwitches.h"
#include "online/records/QV_League.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventScores.h"

namespace Seasons {

static List<EventData> Of(eGameMode mode, QV_LeagueStatus status) {
    return EventManager::Instance ? EventManager::Instance->GetEvents(mode, status) : List<EventData>();
}

Ptr<EventData> Active(eGameMode mode) {
    auto running = Of(mode, QV_LeagueStatus::Started);
    return running.empty() ? Ptr<EventData>() : running.front();
}

Ptr<EventData> Previous(eGameMode mode) {
    auto over = Of(mode, QV_LeagueStatus::Completed);
    auto last = std::ranges::max_element(over, {}, [](auto& season) { return season->league->endTimeStamp; });
    return last == over.end() ? Ptr<EventData>() : *last;
}

void Join(eGameMode mode) {
    Ptr<EventData> season = Active(mode);
    if (!season || season->bIsSelected) return;
    EventManager& events = *EventManager::Instance;
    Ptr<EventData> played = events.currentEvent;  // the season runs beside it
    events.SelectEvent(season);
    events.currentEvent = played;
}

// Here at once; the board answers a little later with the place among the others.
void Add(eGameMode mode, int points) {
    Join(mode);
    Ptr<EventData> season = Active(mode);
    if (!season || points < 1) return;
    auto board = season->GetLeaderboard(season->Role(EventBoard::Progress).lb_id);
    bool isAwaited = mode == eGameMode::ALLIANCE_SEASONS && GameSwitches::Now().WaitForScoreResponse;
    if (isAwaited) EventManager::Instance->SubmitPoints(season, points, board);
    else if (board)
        PostBoardScore(season->league, *board, points,
                       EventManager::Instance->Follow(season, board->bIsSessionBased ? points : 0));
    season->UpdateProgress(-1, std::max(0.0, season->Score()) + points);
}

}  // namespace Seasons
