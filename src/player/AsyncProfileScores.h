#pragma once
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

enum class eRarity : int;

// Sends the player's level, experience and strength to the service, where everybody can see them.
class AsyncProfileScores : public engine::Tracked {
public:
    AsyncProfileScores();
    ~AsyncProfileScores() { ExpireMark(); }

    void SendSquad();
    // The name of the public score that holds the average rating of the player's male or female robots of this rarity.
    // HERO shares the score of STAR_4, and the higher rarities share that of STAR_5.
    static std::string GetProfileScoreVarForAvgRarity(eRarity rarity, bool isMale);
};
