#include "progression/events/ScoreSubmission.h"

#include <algorithm>
#include <string>

#include "core/GameClock.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_League.h"
#include "platform/internet/Online.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventScores.h"

static constexpr std::int64_t TimeOut = 120;  // seconds

static Ptr<QV_LeaderboardConfig> OwnBoard(const EventData& event) {
    auto& boards = event.league->leaderboardConfigs;
    auto found = std::ranges::find_if(boards, [](auto& config) {
        return !config->bIsClanBased &&
               (config->bIsSessionBased || config->bIsLeagueBased || config->bIsProfileScoreBased);
    });
    return found == boards.end() ? Ptr<QV_LeaderboardConfig>() : *found;
}

ScoreSubmission::ScoreSubmission(Ptr<EventData> of, double gained, Ptr<QV_LeaderboardConfig> on)
    : event(std::move(of)), board(on ? on : OwnBoard(*event)), points(gained) {
    timestamp = GameClock::Seconds();
    if (points == 0 || !board) {
        Save();
        return;
    }
    Submit();
}

ScoreSubmission::~ScoreSubmission() { ExpireMark(); }

void ScoreSubmission::Begin(eScoreStatus step) {
    status = step;
    response = eScoreResponse::None;
}

void ScoreSubmission::Submit() {
    Begin(eScoreStatus::Submission);
    timestamp = GameClock::Seconds();
    const double before = std::max(0.0, event->cachedScores->GetScore(board->id).score);
    shouldBeScore = board->scoreSaveType == QV_Score_Save_Type::Add ? before + points : points;
    isRetry = isTaken = false;
    if (!Online()) return void(response = eScoreResponse::NetworkFailure);
    auto answered = [this](bool hasArrived) {
        isTaken = hasArrived;
        if (!isTaken) return void(response = eScoreResponse::SubmitFailure);
        OnTaken(board->bIsSessionBased ? points : 0);
        AskForBoard();
    };
    PostBoardScore(event->league, *board, points, {this, answered});
}

void ScoreSubmission::OnTaken(double fought) {
    EventManager::Instance->OnScoreTaken(*event, fought);
    for (auto& other : event->league->leaderboardConfigs)
        if (other->id != board->id) EventManager::Instance->GetLeaderboards(*event, other->id);
}

void ScoreSubmission::AskForBoard() {
    Begin(eScoreStatus::Leaderboard);
    if (!Online()) return void(response = eScoreResponse::NetworkFailure);
    auto answered = [this](const std::string&, bool isThere) {
        if (status == eScoreStatus::Leaderboard) OnBoard(isThere);
    };
    if (EventManager::Instance->GetLeaderboards(*event, board->id, {this, answered})) return;
    if (isRetry) Submit();  // a player gets a group, and with it a leaderboard, only by sending points
    else OnBoard(true);
}

void ScoreSubmission::Save() {
    Begin(eScoreStatus::Save);
    if (!Online()) return void(response = eScoreResponse::NetworkFailure);
    event->SaveProgress(true, {this, [this](bool isSaved) {
                                   response = isSaved ? eScoreResponse::Success : eScoreResponse::SaveFailure;
                               }});
}

void ScoreSubmission::OnBoard(bool isKnown) {
    const bool hasLeft = board->IsClanBased() && (board->isDenied || !QV_SignedIn::Clan());
    if (isTaken && hasLeft) return Save();  // the player has left the alliance, so another try couldn't show its place
    if (!isKnown) return void(response = eScoreResponse::LBFailure);
    Ptr<QV_GameScore> you = event->GetLeaderboard(board->id)->you;
    // If the leaderboard keeps the last score and not the sum, a new score may be lower than the one before.
    const bool takesPlace = board->scoreSaveType == QV_Score_Save_Type::Replace;
    const bool isListed = you && (you->DidPlayed() || isRetry);  // a player without a place has an empty row
    // A leaderboard without the player doesn't prove that the score is missing.
    const bool isShown = !isListed ? !isRetry : takesPlace ? you->score == shouldBeScore : you->score >= shouldBeScore;
    if (isShown && !isTaken) OnTaken(0);  // the service's answer was lost
    isTaken |= isShown;                   // the points count as accepted, so that another try doesn't send them twice
    if (isShown) Save();
    else if (isRetry) Submit();
    else response = eScoreResponse::Mismatch;
}

void ScoreSubmission::Update() {
    if (response == eScoreResponse::None && GameClock::Seconds() - timestamp > TimeOut)
        response = eScoreResponse::TimedOut;
}

// Points that were sent without an answer may have arrived. The leaderboard tells, so nothing counts twice.
void ScoreSubmission::Retry() {
    if (response == eScoreResponse::None || response == eScoreResponse::Success) return;
    timestamp = GameClock::Seconds();
    if (status == eScoreStatus::Save) return Save();
    isRetry = !isTaken;
    AskForBoard();
}
