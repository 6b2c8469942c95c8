#pragma once
#include "core/GameTypes.h"

class Contender;
struct EPISODE_AI_CONFIG;
enum class eRarity : int;

// How hard the AI fights, in whole percent. It follows from the strength of both sides, the player's wins and losses in
// this mode, the difficulty of the map node, and a little chance.
struct AIDifficulty {
    eGameMode mode = eGameMode::NONE;
    int winStreak = 0, losingStreak = 0, adjustedWinLoseCount = 0;  // the player's results in this game mode
    int nodeDifficulty = 0;                                         // eDifficulty; below 0 for a mode without one
    int storyDifficultyIndex = 0;
    int playerLevel = 1;                         // of the account
    float opponentRating = 0, playerRating = 0;  // of each side's first robot, class bonus included
    eRarity opponentRarity{}, playerRarity{};
    int classBonus = 0;  // 1: the player's class beats the opponent's, -1: it is beaten
    // The content sets the opponent's stats itself, whatever the opponent's rank and level.
    bool hasStatOverride = false;

    // Calls Weighted or Classic, as the config says.
    int Compute(const EPISODE_AI_CONFIG& config, float aiSetDiff) const;
    // A difficulty from 1 to 99 that was set for the opponent replaces the computed one. The config's general
    // adjustment is added to both.
    int Weighted(const EPISODE_AI_CONFIG& config, float aiSetDiff) const;
    int Classic(const EPISODE_AI_CONFIG& config, float aiSetDiff) const;
    // For the developers' test fight, which has no win history. Chance can only raise this difficulty.
    int Rated(const EPISODE_AI_CONFIG& config, float aiSetDiff) const;

    void SetRobots(const Contender& player, const Contender& opponent);
};
