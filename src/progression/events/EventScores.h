#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

class EventData;
class QV_League;
struct QV_LeaderboardConfig;

// The player's last known place on each board of an event, for when no board is at hand.
class ScoresCached {
public:
    struct Place {
        double score = -1, rank = -1;
        bool IsValid() const { return score != -1 && rank != -1; }
    };
    void CacheScore(const std::string& lb_id, double score, double rank) { scores[lb_id] = {score, rank}; }
    Place GetScore(std::string_view lb_id) const;
    bool DidPlayed(std::string_view lb_id) const;
    std::string Pack() const;  // "board;score;rank;#"
    void Load(std::string_view text);

private:
    OrderedMap<std::string, Place> scores;
};

// Watches the player's score on each board. One that leaps further than a single fight can bring is taken back.
class Scores {
public:
    void OnTaken();              // the service has got the points of a fight
    void Accept(double points);  // on their way, with what boosts add
    void Update(const EventData& event, const std::string& board, double score);
    std::string Pack() const;  // "score;before;valid;;board;#"
    void Load(std::string_view text);

private:
    struct ScoreData {
        double Score = 0, PrevScore = 0, ValidScore = 0, LBScore = 0;
        std::string LBID;
        bool isTakenBack = false;  // in this run: the board may not know it yet
        int fights = 0;            // whose points it may have got since it was read last
        double accepted = 0;
    };
    static void RevertScore(const EventData& event, ScoreData& score);
    std::vector<ScoreData> scores;
};

// Changes the player's score on a board of a league: by so much, or to it where the board keeps the last score. `done`
// hears whether the service has taken it; when `isKept`, it will be, also after a lost connection. `gameType` says what
// has brought the points, when that isn't the mode in which the player is. By `callId` the service knows a repeat.
void PostBoardScore(const Ptr<QV_League>& league, const QV_LeaderboardConfig& board, double amount,
                    Callback<bool> done = {}, bool isKept = false, std::string_view gameType = {},
                    const std::string& callId = "");
