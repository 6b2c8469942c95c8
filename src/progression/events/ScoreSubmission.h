#pragma once
#include <cstdint>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class EventData;
struct QV_LeaderboardConfig;

// Sends the result of a fight in a live event to the service. First the score is sent, then the event's leaderboard
// must show it, and then the event's record is saved. A failed attempt can be continued from the step that it has
// reached.
class ScoreSubmission : public engine::Tracked {
public:
    MEMBER_ENUM(eScoreStatus, Submission, Leaderboard, Save)
    MEMBER_ENUM(eScoreResponse, None, Success, NetworkFailure, SubmitFailure, LBFailure, SaveFailure, Mismatch,
                TimedOut)

    // Without points, this only saves the event's record.
    ScoreSubmission(Ptr<EventData> event, double points, Ptr<QV_LeaderboardConfig> board = {});
    ~ScoreSubmission();

    void Retry();
    void Update();
    eScoreStatus Status() const { return status; }
    eScoreResponse Response() const { return response; }  // None: still running
    bool IsTaken() const { return isTaken; }  // the service has accepted the points, even if a later step fails
    const Ptr<EventData>& Event() const { return event; }

private:
    void Submit();
    void OnTaken(double fought);
    void AskForBoard();
    void Save();
    void Begin(eScoreStatus step);
    void OnBoard(bool isKnown);

    Ptr<EventData> event;
    Ptr<QV_LeaderboardConfig> board;
    double points, shouldBeScore = 0;
    eScoreStatus status = eScoreStatus::Submission;
    eScoreResponse response = eScoreResponse::None;
    std::int64_t timestamp = 0;
    bool isRetry = false;  // the service may have the score already
    bool isTaken = false;
};
