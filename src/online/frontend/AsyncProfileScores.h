#pragma once
#include <cstdint>
#include <string>

#include "characters/CharacterTypes.h"
#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

// The player's level, experience, trophies and strength for all to see.
class AsyncProfileScores : public engine::Tracked {
public:
    AsyncProfileScores();
    ~AsyncProfileScores() { ExpireMark(); }

    // Sends what has changed; a profile of this machine only keeps it here.
    void UpdatePlayerProfileScores(const std::string& leagueId, int level, std::int64_t xp, std::int64_t trophies,
                                   const std::string& tag);
    void GetProfileScores(const std::string& userName, const std::string& tag);

    // How strong the player's robots are, by which others find him for a fight; goes out after each save.
    void SendSquad();
    // The score that holds the average rating of somebody's robots of that rarity and gender.
    static std::string GetProfileScoreVarForAvgRarity(eRarity rarity, bool isMale);

private:
    void SendChanged(TextMap scores, const std::string& leagueId, const std::string& tag);
};
