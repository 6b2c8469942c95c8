#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Event.h"

// The player's level, experience and trophies for all to see.
class AsyncProfileScores : public engine::Tracked {
public:
    AsyncProfileScores();
    ~AsyncProfileScores() { ExpireMark(); }

    // Sends what has changed; a profile of this machine only keeps it here.
    void UpdatePlayerProfileScores(const std::string& leagueId, int level, std::int64_t xp, std::int64_t trophies,
                                   const std::string& tag);
    void GetProfileScores(const std::string& userName, const std::string& tag);
};
