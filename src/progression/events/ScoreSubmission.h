#pragma once
#include <cstdint>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class EventData;
struct QV_LeaderboardConfig;

// Brings what a fight has changed in a live event to the service, and follows it until it is safe there: the score is
// sent, the event's board shows it, and the event's record is saved. Each attempt ends, after two minutes at the
// latest; what has failed can be tried again from there.
class ScoreSubmission : public engine::Tracked {
public:
    MEMBER_ENUM(eScoreStatus, Submission, Leaderboard, Save)
    MEMBER_ENUM(eScoreResponse, None, Success, NetworkFailure, SubmitFailure, LBFailure, SaveFailure, Mismatch,
                TimedOut)

    // Without points only the record is saved. So it is without a board: none given, and the event has none of the
    // player's own.
    ScoreSubmission(Ptr<EventData> event, double points, Ptr<QV_LeaderboardConfig> board = {});
    ~ScoreSubmission();

    void Retry();
    void Update();                                        // each frame
    eScoreStatus Status() const { return status; }        // the step that it has reached
    eScoreResponse Response() const { return response; }  // None: it is under way
    bool IsTaken() const { return isTaken; }              // the service has the points, whatever is missing still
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
