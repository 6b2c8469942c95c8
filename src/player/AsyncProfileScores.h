#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

enum class eRarity : int;

// The player's level, experience and strength for all to see.
class AsyncProfileScores : public engine::Tracked {
public:
    AsyncProfileScores();
    ~AsyncProfileScores() { ExpireMark(); }

    // How strong the player's robots are, by which others find him for a fight; goes out after each save.
    void SendSquad();
    // The score that holds the average rating of somebody's robots of that rarity and gender.
    static std::string GetProfileScoreVarForAvgRarity(eRarity rarity, bool isMale);
};
