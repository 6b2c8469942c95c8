#pragma once
#include <cstdint>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class EventData;
struct QV_LeaderboardConfig;

// Sends the result of a fight in a live event to the service, and follows it until it is safe there. First the score is
// sent, then the event's leaderboard must show it, and then the event's record is saved. Each attempt ends after two
// minutes at the latest. A failed one can be continued from the step that it has reached.
class ScoreSubmission : public engine::Tracked {
public:
    MEMBER_ENUM(eScoreStatus, Submission, Leaderboard, Save)
    MEMBER_ENUM(eScoreResponse, None, Success, NetworkFailure, SubmitFailure, LBFailure, SaveFailure, Mismatch,
                TimedOut)

    // Without points, this only saves the event's record. The same happens if `board` is missing and the event has no
    // leaderboard for single players.
    ScoreSubmission(Ptr<EventData> event, double points, Ptr<QV_LeaderboardConfig> board = {});
    ~ScoreSubmission();

    void Retry();
    void Update();                                        // called each frame
    eScoreStatus Status() const { return status; }        // the step that has been reached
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
