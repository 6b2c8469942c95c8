#pragma once
#include <optional>

#include "online/backend/ServiceCall.h"
#include "online/records/QV_Types.h"
#include "online/records/ScoreValues.h"

// Changes the numbers that a player shows: level, strength, points in leagues. The record of who is signed in follows.
struct UpdateProfileScores {
    static constexpr ServiceCall Way{POST, "scores/profile/{mode}/{id}/set"};
    struct Reply {
        std::optional<ScoreValues> profile_scores;  // all of them, as they are now
        FIELDS(profile_scores)
    };
    UserId user;
    std::string league_id;
    TextMap scores;  // "+5" and "-5" change a number, "5" replaces it
    FIELDS(user, league_id, scores)
    void Keep(const Reply& now) const;
    static UpdateProfileScores Own(TextMap scores, const std::string& leagueId = "");  // "++5" and "--5" are good, too
};
void SendProfileScores(TextMap scores);     // of who is signed in; nobody waits for the answer
void KeepOwnScores(const Amounts& scores);  // as the service tells them now; others stay
