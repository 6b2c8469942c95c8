#pragma once
#include "core/GameTypes.h"

class Contender;
struct EPISODE_AI_CONFIG;
enum class eRarity : int;

// Calculates how hard the AI fights, in whole percent.
struct AIDifficulty {
    eGameMode mode = eGameMode::NONE;
    int winStreak = 0, losingStreak = 0, adjustedWinLoseCount = 0;
    int nodeDifficulty = 0;  // eDifficulty of the map; below 0 if there is none
    int storyDifficultyIndex = 0;
    int playerLevel = 1;
    float opponentRating = 0, playerRating = 0;
    eRarity opponentRarity{}, playerRarity{};
    int classBonus = 0;  // 1: the player's class beats the opponent's, -1: it is beaten
    // The content sets the opponent's health, damage or both, whatever its rank and level.
    bool hasStatOverride = false;

    int Compute(const EPISODE_AI_CONFIG& config, float aiSetDiff) const;
    // An `aiSetDiff` from 1 to 99 replaces the computed difficulty.
    int Weighted(const EPISODE_AI_CONFIG& config, float aiSetDiff) const;
    int Classic(const EPISODE_AI_CONFIG& config, float aiSetDiff) const;
    // For the developers' test fight.
    int Rated(const EPISODE_AI_CONFIG& config, float aiSetDiff) const;

    void SetRobots(const Contender& player, const Contender& opponent);
};
