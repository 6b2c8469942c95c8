#pragma once
#include <cstdint>
#include <string>

#include "online/records/QV_Types.h"

class QV_GameScore;
struct LBEntry;
struct OBLeaderboard;
struct QV_ProfileScores;

// One board as one answer brought it.
class QV_GameScores {
public:
    QV_GameScores();
    std::string id;
    Ptr<QV_GameScore> you;
    List<QV_GameScore> global, friends, nearBy;
    std::int64_t totalEntries = -1;
    double totalScore = -1;
    bool bIsClanBased = false;
    std::int64_t timestamp = 0;

    void PopulateYou(const LBEntry& entry, std::int64_t totalEntries, double totalScore);
    void Populate(List<QV_GameScore>& rows, const OBLeaderboard& board);
    void Clear();
};
