#include "progression/events/Seasons.h"

#include <algorithm>

#include "config/GameSwitches.h"
#include "core/SaveChanges.h"
#include "core/TextRecord.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_League.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventRecords.h"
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

Ptr<EventData> Next(eGameMode mode) {
    auto coming = Of(mode, QV_LeagueStatus::UpComing);
    auto first = std::ranges::min_element(coming, {}, [](auto& season) { return season->league->startTimeStamp; });
    return first == coming.end() ? Ptr<EventData>() : *first;
}

void Join(eGameMode mode) {
    Ptr<EventData> season = Active(mode);
    if (!season || season->bIsSelected) return;
    EventManager& events = *EventManager::Instance;
    Ptr<EventData> played = events.currentEvent;  // stays the current event, because the season runs beside it
    events.SelectEvent(season);
    events.currentEvent = played;
}

Ptr<QV_LeaderboardConfig> OwnBoard(const EventData& season) {
    auto& boards = season.league->leaderboardConfigs;
    auto own = std::ranges::find(boards, false, [](auto& board) { return board->bIsClanBased; });
    return own == boards.end() ? nullptr : *own;
}

static auto& Notes() { return EventRecords::Instance->ScoreValidation; }
// The key contains the alliance, because the points don't move to another one.
static std::string KeyOf(const EventData& season) {
    return fmt::format("{}|{}|{}", Number(season.mode), season.LeagueID(), QV_SignedIn::ClanId());
}

Unconfirmed Noted(const EventData& season) {
    Unconfirmed noted;
    if (const std::string* text = Notes().Find(KeyOf(season))) TextRecord::Load(*text, noted, "#");
    return noted;
}

static void Note(const EventData& season, const QV_LeaderboardConfig& own, int points) {
    Unconfirmed noted = Noted(season);
    noted.expected = std::max({0.0, noted.expected, season.cachedScores->GetScore(own.id).score}) + points;
    noted.points += points;
    Notes().clear();  // points of an earlier season no longer matter
    Notes()[KeyOf(season)] = TextRecord::Pack(noted, "#");
    SaveChanges::Changed(SaveChanges::PROGRESSION);
}

void Forget(const EventData& season) {
    Notes().erase(KeyOf(season));
    SaveChanges::Changed(SaveChanges::PROGRESSION);
}

void Add(eGameMode mode, int points) {
    Join(mode);
    Ptr<EventData> season = Active(mode);
    if (!season || points < 1) return;
    auto board = season->GetLeaderboard(season->Role(EventBoard::Progress).lb_id), own = OwnBoard(*season);
    if (!board) board = own;  // without milestones, the season still rewards ranks
    bool isAwaited = mode == eGameMode::ALLIANCE_SEASONS && GameSwitches::Now().WaitForScoreResponse;
    if (isAwaited && own) {  // only the leaderboard of players shows whether these points have arrived
        Note(*season, *own, points);
        EventManager::Instance->SubmitPoints(season, points, own);
    } else if (board) {
        EventManager::Instance->SendPoints(season, *board, points);
    }
    season->UpdateProgress(-1, std::max(0.0, season->Score()) + points);
}

}  // namespace Seasons
