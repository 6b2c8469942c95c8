#pragma once
#include <optional>

#include "online/backend/ServiceCall.h"
#include "online/records/QV_Types.h"
#include "online/records/ScoreValues.h"

// Changes the scores in a player's public profile, such as level, strength and points in leagues.
struct UpdateProfileScores {
    static constexpr ServiceCall Way{POST, "scores/profile/{mode}/{id}/set"};
    struct Reply {
        std::optional<ScoreValues> profile_scores;
        FIELDS(profile_scores)
    };
    UserId user;
    std::string league_id;
    TextMap scores;  // "+5" and "-5" change a score, "5" replaces it
    FIELDS(user, league_id, scores)
    void Keep(const Reply& now) const;
    static UpdateProfileScores Own(TextMap scores, const std::string& leagueId = "");
};
void SendProfileScores(TextMap scores);     // for the signed-in player
void KeepOwnScores(const Amounts& scores);  // updates the player's record; scores that aren't named stay as they are
