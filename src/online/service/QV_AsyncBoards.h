#pragma once
#include <optional>

#include "online/service/QV_AsyncTopic.h"

class QV_GameScore;
class QV_GameScores;
class QV_League;
struct QV_ProfileScores;
struct LBEntry;
struct OBLeaderboard;

// Leaderboards. The parameters of a call choose one part of a divided board.
class QV_AsyncBoards : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncBoards> Instance;

    void GetGlobalGameScores(Text boardId, int limit, const TextMap& params, Tag tag);
    void GetGameScores(Text boardId, int limit, const TextMap& params, Tag tag);
    void GetGameScores(Text userName, Text boardId, int limit, const TextMap& params, Tag tag);
    void GetMyGameScores(Text boardId, const TextMap& params, Tag tag);
    void GetNearByGameScores(Text boardId, int top, int higher, int lower, const TextMap& params, Tag tag);
    void ResetGameScores(Text boardId, std::optional<double> resetTo, const TextMap& params, Tag tag);

    static inline SuccessEvent<Ptr<QV_GameScores>> OnGetGlobalGameScoresSuccessEvent, OnGetGameScoresSuccessEvent,
        OnGetNearByGameScoresSuccessEvent;
    static inline SuccessEvent<Ptr<QV_GameScore>> OnGetMyGameScoreSuccessEvent;
    static inline SuccessEvent<Text /*board*/, Ptr<QV_League>> OnResetGameScoresSuccessEvent;
    static inline FailureEvent OnGetGlobalGameScoresFailureEvent, OnGetGameScoresFailureEvent,
        OnGetNearByGameScoresFailureEvent, OnGetMyGameScoreFailureEvent, OnResetGameScoresFailureEvent;

    void Created() override;

private:
    void SignedOut() override { gameScores_ = nullptr, gameScore_ = nullptr; }
    Ptr<QV_GameScores> StoreBoard(const OBLeaderboard& board, const LBEntry* own, Tag tag);
    void OnOwnRow(const LBEntry& own, const OBLeaderboard& board, Tag tag);

    Ptr<QV_GameScores> gameScores_;  // the last answers
    Ptr<QV_GameScore> gameScore_;
};
