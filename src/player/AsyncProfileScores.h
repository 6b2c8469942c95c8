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
    // A hero shares the score of 4 stars, and all higher rarities that of 5 stars.
    static std::string GetProfileScoreVarForAvgRarity(eRarity rarity, bool isMale);
};
