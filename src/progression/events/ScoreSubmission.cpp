#include "progression/events/ScoreSubmission.h"

#include <algorithm>

#include "app/GameManager.h"
#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/service/QV_AsyncBoards.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "plugins/internet/Online.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/EventScores.h"

using Service = QV_AsyncMultiplayer;

static constexpr std::int64_t TimeOut = 120;  // seconds

ScoreSubmission::ScoreSubmission(Ptr<EventData> of, double gained) : event(std::move(of)), points(gained) {
    EventData::OnScoreUpdatedEvent.Add(this, [this](EventData& of, auto&& config, auto&& scores, auto&&) {
        if (&of == event.Get() && board && config && config->id == board->id) OnBoard(*scores);
    });
    for (auto* failure : {&QV_AsyncBoards::OnGetNearByGameScoresFailureEvent, &Service::OnNetworkFailureEvent})
        failure->Add(this, [this](int, const std::string&, const std::string& tag) { OnFailure(tag); });

    auto& boards = event->league->leaderboardConfigs;
    auto found = std::ranges::find_if(boards, [](auto& config) {
        return !config->IsClanBased() &&
               (config->bIsSessionBased || config->bIsLeagueBased || config->bIsProfileScoreBased);
    });
    if (points == 0 || found == boards.end()) {
        Save();
        return;
    }
    board = *found;
    double before = std::max(0.0, event->cachedScores->GetScore(board->id).score);
    shouldBeScore = board->scoreSaveType == QV_Score_Save_Type::Add ? before + points : points;
    Submit();
}

ScoreSubmission::~ScoreSubmission() { ExpireMark(); }

// ---- The steps ----

void ScoreSubmission::Begin(eScoreStatus step) {
    status = step;
    response = eScoreResponse::None;
    timestamp = GameClock::Seconds();
}

void ScoreSubmission::Submit() {
    Begin(eScoreStatus::Submission);
    isRetry = false;
    if (!Online()) return void(response = eScoreResponse::NetworkFailure);
    auto answered = [this](bool isTaken) {
        if (isTaken) Begin(eScoreStatus::Leaderboard);
        else response = eScoreResponse::SubmitFailure;
    };
    GameManager::Instance->EventManager().SendScore(event, *board, points, {this, answered});
}

void ScoreSubmission::AskForBoard() {
    Begin(eScoreStatus::Leaderboard);
    if (!Online()) return void(response = eScoreResponse::NetworkFailure);
    if (GameManager::Instance) GameManager::Instance->EventManager().GetLeaderboards(*event, board->id);
}

void ScoreSubmission::Save() {
    Begin(eScoreStatus::Save);
    if (!Online()) return void(response = eScoreResponse::NetworkFailure);
    event->SaveProgress(true, {this, [this](bool isSaved) {
                                   if (status == eScoreStatus::Save && response == eScoreResponse::None)
                                       response = isSaved ? eScoreResponse::Success : eScoreResponse::SaveFailure;
                               }});
}

// ---- The answers. Every request's tag names the league. ----

bool ScoreSubmission::IsOwn(const std::string& tag) const {
    return response == eScoreResponse::None && tag.find(event->LeagueID()) != tag.npos;
}

void ScoreSubmission::OnBoard(const QV_GameScores& scores) {
    if (status != eScoreStatus::Leaderboard || response != eScoreResponse::None) return;
    bool isThere = scores.you ? scores.you->score >= shouldBeScore : !isRetry;
    if (isThere) Save();
    else if (isRetry) Submit();
    else response = eScoreResponse::Mismatch;
}

void ScoreSubmission::OnFailure(const std::string& tag) {
    if (!IsOwn(tag)) return;
    response = status == eScoreStatus::Submission    ? eScoreResponse::SubmitFailure
               : status == eScoreStatus::Leaderboard ? eScoreResponse::LBFailure
                                                     : eScoreResponse::SaveFailure;
}

void ScoreSubmission::Update() {
    if (response == eScoreResponse::None && GameClock::Seconds() - timestamp > TimeOut)
        response = eScoreResponse::TimedOut;
}

// What was sent and not answered may have arrived: the board says so, and nothing is counted twice.
void ScoreSubmission::Retry() {
    if (response == eScoreResponse::None || response == eScoreResponse::Success) return;
    if (status == eScoreStatus::Save) return Save();
    isRetry = true;
    AskForBoard();
}
