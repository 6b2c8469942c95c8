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
    // HERO has the same score as STAR_4, and the higher rarities share that of STAR_5.
    static std::string GetProfileScoreVarForAvgRarity(eRarity rarity, bool isMale);
};
