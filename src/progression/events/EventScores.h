#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

class QV_League;
struct QV_LeaderboardConfig;

// The player's last known score and rank on each leaderboard of an event, for times without the leaderboard.
class ScoresCached {
public:
    struct Place {
        std::string board;
        double score = -1, rank = -1;
        FIELDS(board, score, rank)
        bool IsValid() const { return score != -1 && rank != -1; }
    };
    void CacheScore(const std::string& lb_id, double score, double rank) { scores[lb_id] = {lb_id, score, rank}; }
    Place GetScore(std::string_view lb_id) const;
    bool DidPlayed(std::string_view lb_id) const;
    std::string Pack() const;  // "board;score;rank;#"
    void Load(std::string_view text);

private:
    OrderedMap<std::string, Place> scores;
};

// Watches the player's score on each leaderboard. If a player's own score grows by more than the fights can have given,
// it is set back.
class Scores {
public:
    void OnTaken();
    void Accept(double points);
    // `most`: the most that one fight may give; 0: no limit.
    void Update(const Ptr<QV_League>& league, const QV_LeaderboardConfig& board, double score, double most);
    std::string Pack() const;  // "score;before;valid;0;board;#"
    void Load(std::string_view text);

private:
    struct ScoreData {
        double Score = 0, PrevScore = 0, ValidScore = 0, LBScore = 0;
        std::string LBID;
        // The score was set back since the start of the game; the leaderboard may not show it yet.
        bool isTakenBack = false;
        int fights = 0;  // fights whose points may have arrived since the last update
        double accepted = 0;
        FIELDS_SOME(Score, PrevScore, ValidScore, LBScore, LBID)
    };
    static void RevertScore(const Ptr<QV_League>& league, const QV_LeaderboardConfig& board, ScoreData& score);
    std::vector<ScoreData> scores;
};

// Adds `amount` to the player's score on a league's leaderboard, or sets the score to it if the leaderboard keeps the
// last one. `done` gets whether the service has accepted it. With `isKept`, the call is repeated until the service
// answers. A retry passes the same `callId`, so that the service recognises it.
void PostBoardScore(const Ptr<QV_League>& league, const QV_LeaderboardConfig& board, double amount,
                    Callback<bool> done = {}, bool isKept = false, std::string_view gameType = {},
                    const std::string& callId = "");
