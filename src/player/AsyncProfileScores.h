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

    // Sends how strong the player's robots are, so that others find fitting opponents. Also called each time the
    // service has taken a save.
    void SendSquad();
    // The score with the average rating of a player's robots of this rarity and gender. A hero shares the score of 4
    // stars, and all higher rarities that of 5 stars.
    static std::string GetProfileScoreVarForAvgRarity(eRarity rarity, bool isMale);
};
